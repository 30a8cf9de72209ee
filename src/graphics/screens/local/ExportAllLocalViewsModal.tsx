/*
 * Asks before exporting the given local files, then shows the progress and finally that it is
 * done. The command's `isRunning` and the local `isDone` together choose the text, the buttons and
 * the content.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { WorkProgress } from '@/design/components/progress/WorkProgress'
import { Modal } from '@/design/foundation/modal/Modal'
import { P } from '@/design/foundation/styling/primitives'
import { describeFailure, useNotices } from '@/runtime/hooks/useNotices'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { exportAllLocalViews, type LocalFileAccess } from '@/unit/graphics/files/localFiles'
import { NARROW_DIALOG } from '../save/UnitWorkDialog'
import { FAILURE_NOTICE } from '../save/useGraphicFileSave'

interface ExportAllProps extends ModalProps {
  files: readonly string[]
  access: LocalFileAccess
}

/** An export that has begun goes on when the dialog is closed. */
export function ExportAllLocalViewsModal({ isOpen, onClose, files, access }: ExportAllProps) {
  const { t } = useTranslation()
  const { showError } = useNotices()
  const [isDone, setDone] = useState(false)
  // The command's own failure notice is switched off because `onFailure` shows one that names the
  // innermost cause.
  const { run, isRunning } = useUserCommand(() => exportAllLocalViews(files, access), {
    failureNotice: false,
    onSuccess: () => setDone(true),
    onFailure: (error) =>
      showError(`${t('t4973')} ${describeFailure(firstCauseOf(error), t)}`, FAILURE_NOTICE),
  })
  // After a failure both are false, so the question and the start button come back and the export
  // can be tried again. After a success `isDone` stays true, and only the closing button is left.
  const hasStarted = isRunning || isDone
  const close = { keepsFocus: true, disabled: isRunning, onClick: onClose }

  return (
    <Modal
      {...{ isOpen, onClose }}
      testId="local-export-all-modal"
      shouldCloseOnOverlayClick={false}
      fillsPhone
      style={NARROW_DIALOG}
      header={<Modal.Header title={t('t2214')} />}
      actionButtons={[
        {
          ...close,
          children: t(isDone ? 't44' : 't45'),
          variant: isDone ? 'primary' : 'secondary',
        },
        ...(hasStarted
          ? []
          : [{ children: t('t2214'), variant: 'primary' as const, onClick: () => run() }]),
      ]}
    >
      {hasStarted ? (
        <WorkProgress isWorking={isRunning} text={t(isDone ? 't3558' : 't3557')} />
      ) : (
        <P textAlign="center">{t('t3556')}</P>
      )}
    </Modal>
  )
}

/**
 * Follows `cause` to its end: for A caused by B caused by C it gives C. An error without a cause
 * is returned itself, and so is a value that is not an `Error`.
 */
function firstCauseOf(error: unknown): unknown {
  return error instanceof Error && error.cause ? firstCauseOf(error.cause) : error
}
