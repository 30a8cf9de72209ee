import { useTranslation } from 'react-i18next'
import { QuestionDialog } from '../modals/QuestionDialog'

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
    <QuestionDialog
      isOpen
      testId="leave-guard-modal"
      title={t('t4130')}
      yes={{ children: goOnText, variant: 'strong' }}
      onConfirm={onGoOn}
      onClose={onStay}
    >
      {text}
    </QuestionDialog>
  )
}
