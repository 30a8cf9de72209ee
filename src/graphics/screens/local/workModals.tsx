// The dialogs of a row. Each starts its work when it opens.
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { describeFailure, useNotices } from '@/runtime/hooks/useNotices'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import {
  deleteLocalView,
  duplicateLocalView,
  exportLocalView,
  type LocalFileAccess,
} from '@/unit/graphics/files/localFiles'
import { restartForGraphics } from '@/unit/graphics/files/restart'
import { getInitialUnit } from '@/unit/site/storedUnits'
import { UnitWorkDialog } from '../save/UnitWorkDialog'
import { FAILURE_NOTICE } from '../save/useGraphicFileSave'

interface WorkModalProps extends ModalProps {
  file: string
  access: LocalFileAccess
  /** Called on closing, after a failure too: a command without an answer may have been carried out. */
  onUnitChanged?: () => void
}

/**
 * Describes one kind of work as data, so that WorkModal can run each kind through the same steps.
 */
interface Work {
  /**
   * Only success or failure counts; the resolved value is not used.
   */
  operation: (file: string, access: LocalFileAccess) => Promise<unknown>
  /** Message keys. Work that has a text for it ends with a restart. */
  texts: { title: string; description: string; working: string; restart?: string; done: string }
}

const DELETE: Work = {
  operation: deleteLocalView,
  texts: {
    title: 't3539',
    description: 't3540',
    working: 't3541',
    restart: 't3542',
    done: 't3543',
  },
}
const DUPLICATE: Work = {
  // The arrow function asks for the unit when the work starts, not when this module loads.
  operation: (file, access) => duplicateLocalView(file, access, getInitialUnit()),
  texts: {
    title: 't3544',
    description: 't3545',
    working: 't3546',
    restart: 't3547',
    done: 't3548',
  },
}
/**
 * Has no restart text, so WorkModal goes from the finished operation straight to the done state.
 */
const EXPORT: Work = {
  operation: exportLocalView,
  texts: { title: 't3549', description: 't3550', working: 't3551', done: 't3552' },
}

/**
 * The work is spread after the props, so its operation and texts win over props of the same name.
 */
export const LocalViewDeleteModal = (props: WorkModalProps) => <WorkModal {...props} {...DELETE} />
export const LocalViewDuplicateModal = (props: WorkModalProps) => (
  <WorkModal {...props} {...DUPLICATE} />
)
export const LocalViewExportModal = (props: WorkModalProps) => <WorkModal {...props} {...EXPORT} />

/**
 * Runs the operation, then the restart if there is a text for it, and then shows the done state. A
 * failed operation closes the dialog and leaves a notice. A failed restart keeps the dialog open
 * in the failed state, because by then the operation itself has been carried out.
 */
function WorkModal(props: WorkModalProps & Work) {
  const { file, access, onClose, onUnitChanged, operation, texts } = props
  const { t } = useTranslation()
  const { showError } = useNotices()
  const [step, setStep] = useState({
    state: 'working' as 'working' | 'done' | 'failed',
    text: t(texts.working),
  })

  // The way out both for the user and after a failed operation, so onUnitChanged is called in
  // either case where it was given.
  function close() {
    onUnitChanged?.()
    onClose()
  }

  const finish = () => setStep({ state: 'done', text: t(texts.done) })
  const restart = useUserCommand(restartForGraphics, {
    failureNotice: false,
    onSuccess: finish,
    // Starts with the done text, since the operation did succeed, and adds why the restart did
    // not.
    onFailure: (error) =>
      setStep({ state: 'failed', text: `${t(texts.done)} ${describeFailure(error, t)}` }),
  })
  const { run } = useUserCommand(() => operation(file, access), {
    failureNotice: false,
    onSuccess() {
      // For an export this is the end; the other two go on to the restart and reach finish through
      // its onSuccess.
      if (!texts.restart) return finish()
      setStep({ state: 'working', text: t(texts.restart) })
      void restart.run(access)
    },
    onFailure(error) {
      // The reason goes into a notice because the dialog, which could have shown it, closes right
      // after.
      showError(describeFailure(error, t), FAILURE_NOTICE)
      close()
    },
  })
  // The operation starts again whenever run changes its identity, so run has to stay the same
  // between renders. void drops its promise, as an effect may return nothing but a cleanup
  // function.
  useEffect(() => void run(), [run])

  return (
    <UnitWorkDialog
      {...step}
      testId="local-view-work-modal"
      title={t(texts.title)}
      description={t(texts.description)}
      onDone={close}
    />
  )
}
