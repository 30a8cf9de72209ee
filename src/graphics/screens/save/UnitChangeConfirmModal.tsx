import { useTranslation } from 'react-i18next'
import { Modal } from '@/design/foundation/modal/Modal'
import { P } from '@/design/foundation/styling/primitives'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { useSecurityLevel } from '../../core/files/useSecurityLevel'
import { SecurityLevelWarning } from '../frame/SecurityLevelWarning'
import { useNarrowDialog } from './UnitWorkDialog'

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

  function confirm() {
    onClose()
    onConfirm()
  }

  return (
    <Modal
      {...{ isOpen, onClose }}
      testId="graphic-confirm-modal"
      shouldCloseOnOverlayClick={false}
      style={useNarrowDialog()}
      header={<Modal.Header title={t('t214')} showCloseButton={false} />}
      actionButtons={[
        { children: t('t299'), variant: 'secondary', onClick: onClose },
        { children: t('t298'), variant: 'primary', onClick: confirm },
      ]}
    >
      {restartsUnit && <RestartWarning />}
      <P textAlign="center" my={0} wordWrap="break-word">
        {question}
      </P>
    </Modal>
  )
}

function RestartWarning() {
  return <SecurityLevelWarning currentSecurityLevel={useSecurityLevel()} />
}
