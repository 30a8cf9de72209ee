/*
 * Fetches a controller's settings from the unit and saves them in the browser, with progress,
 * result or failure shown in one small dialog. Opening it starts the command; success saves the
 * file and sets `isDone`, which changes the text. The buttons stay usable meanwhile, so the answer
 * can arrive after the wizard has gone.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { CircularProgressCheck } from '@/design/components/progress/CircularProgressCheck'
import { Alert } from '@/design/foundation/feedback/Alert'
import { Modal } from '@/design/foundation/modal/Modal'
import { saveFile } from '@/lib/saveFile'
import { describeFailure } from '@/runtime/hooks/useNotices'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { type CopyTable, requireOwnSource } from '@/unit/copy-settings/copyTable'
import {
  SETTINGS_FILE_EXTENSION,
  saveControllerSettingsFile,
} from '@/unit/copy-settings/settingsFile'
import { getUnitUrl } from '@/unit/site/unitUrls'
import { DialogMessage, SMALL_DIALOG } from '../../window/DialogMessage'
import { useWizardSignal } from '../../window/useWizardSignal'
import { useOnOpen } from '../useStepRead'

interface SaveFileDialogProps extends ModalProps {
  table: CopyTable
  bpidx: number
  /** Leaves the wizard. */
  onExit: () => void
}

/** Reads the source controller's settings when it opens, and hands them over as a file. */
export function SaveFileDialog({ isOpen, onClose, table, bpidx, onExit }: SaveFileDialogProps) {
  const { t } = useTranslation()
  const getSignal = useWizardSignal()
  const [isDone, setDone] = useState(false)
  async function readFile() {
    // Awaited first, so that a rejection here ends the command before any settings are read.
    await requireOwnSource(table)
    return saveControllerSettingsFile(getUnitUrl(table.loginUrl, table.unit), table.user, bpidx)
  }
  // The dialog shows `error` itself, so the general notice is turned off; otherwise the failure
  // would be reported twice.
  const { run, error } = useUserCommand(readFile, {
    failureNotice: false,
    onSuccess({ fileContent, fileName }) {
      // Once the wizard's signal is aborted, a late answer is dropped and no file is saved.
      if (getSignal().aborted) return
      // The extension is added here, so `fileName` has to come without one.
      saveFile(new Blob([fileContent], { type: 'text/plain' }), fileName + SETTINGS_FILE_EXTENSION)
      setDone(true)
    },
  })
  useOnOpen(run)

  return (
    <Modal
      {...{ isOpen, onClose }}
      testId="refrigCopy-saveFile-modal"
      style={SMALL_DIALOG}
      header={<Modal.Header title={t('t4812')} showCloseButton={false} />}
      actionButtons={[
        {
          children: t('t3382'),
          variant: 'secondary',
          testId: 'refrig-copy-exit-quickSetup-button',
          onClick: onExit,
        },
        {
          children: t('t812'),
          variant: 'primary',
          testId: 'refrig-copy-saveFile-continue-button',
          onClick: onClose,
        },
      ]}
    >
      {error ? (
        <Alert type="error" message={`${t('t4813')} ${describeFailure(error, t)}`} />
      ) : (
        <DialogMessage role="status">
          <CircularProgressCheck isInProgress={!isDone} isDone={isDone} />
          <div>{t(isDone ? 't3450' : 't3452')}</div>
          {isDone && <div>{t('t3451')}</div>}
        </DialogMessage>
      )}
    </Modal>
  )
}
