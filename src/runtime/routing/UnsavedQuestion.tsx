import { useTranslation } from 'react-i18next'
import { Modal } from '@/design/foundation/modal/Modal'

interface UnsavedQuestionProps {
  text: string
  /** What the button that gives the changes up says. */
  goOnText: string
  onStay: () => void
  onGoOn: () => void
}

export function UnsavedQuestion({ text, goOnText, onStay, onGoOn }: UnsavedQuestionProps) {
  const { t } = useTranslation()
  return (
    <Modal
      isOpen
      testId="leave-guard-modal"
      onClose={onStay}
      style={{ content: { width: 400, maxWidth: '100%' } }}
      styles={{ actionsContainer: { pt: 0, pb: 3 } }}
      header={<Modal.Header title={t('t4130')} />}
      actionButtons={[
        { children: t('t45'), variant: 'secondary', onClick: onStay },
        { children: goOnText, variant: 'strong', onClick: onGoOn },
      ]}
    >
      {text}
    </Modal>
  )
}
