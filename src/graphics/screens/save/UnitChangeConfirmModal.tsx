/*
 * Puts a yes-or-no question to the user and runs the caller's action on yes, with a security level
 * warning above the question if the unit restarts. A click beside the dialog does not close it.
 */
import { useTranslation } from 'react-i18next'
import { P } from '@/design/foundation/styling/primitives'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { QuestionDialog } from '@/runtime/modals/QuestionDialog'
import { useSecurityLevel } from '../../core/files/useSecurityLevel'
import { SecurityLevelWarning } from '../frame/SecurityLevelWarning'

interface UnitChangeConfirmModalProps extends ModalProps {
  question: string
  restartsUnit: boolean
  /** Called after `onClose`. */
  onConfirm: () => void
}

/** The question before a graphic file of the unit is written or deleted. */
export function UnitChangeConfirmModal(props: UnitChangeConfirmModalProps) {
  const { isOpen, onClose, question, restartsUnit, onConfirm } = props
  const { t } = useTranslation()

  // Closing comes first, so an `onConfirm` that opens another dialog does so after this one was
  // told to close.
  function confirm() {
    onClose()
    onConfirm()
  }

  return (
    <QuestionDialog
      {...{ isOpen, onClose }}
      testId="graphic-confirm-modal"
      title={t('t214')}
      showCloseButton={false}
      no={{ children: t('t299') }}
      yes={{ children: t('t298') }}
      onConfirm={confirm}
      shouldCloseOnOverlayClick={false}
    >
      {restartsUnit && <RestartWarning />}
      <P textAlign="center" my={0} wordWrap="break-word">
        {question}
      </P>
    </QuestionDialog>
  )
}

/**
 * A component of its own, so that the hook runs only when the warning is shown; hooks must not be
 * called conditionally.
 */
function RestartWarning() {
  return <SecurityLevelWarning currentSecurityLevel={useSecurityLevel()} />
}
