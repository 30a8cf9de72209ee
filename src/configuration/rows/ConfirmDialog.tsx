/*
 * Puts a question in a modal dialog that a click beside it does not close. Props pass straight
 * through to QuestionDialog, except that isConfirmDisabled becomes the state of its yes button.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { P } from '@/design/foundation/styling/primitives'
import { QuestionDialog } from '@/runtime/modals/QuestionDialog'
import { useKeepRow } from './useKeepRow'

interface ConfirmDialogProps {
  isOpen: boolean
  children: ReactNode
  onConfirm: () => void
  onClose: () => void
  isConfirmDisabled?: boolean
  confirmsOnEnter?: boolean
  testId?: string
}

/** A row's question before a write. */
export function ConfirmDialog({ children, isConfirmDisabled, ...question }: ConfirmDialogProps) {
  const { t } = useTranslation()
  // Called while closed, too, as hooks must run in every render; the flag tells it when the
  // question is open.
  useKeepRow(question.isOpen)
  return (
    <QuestionDialog
      {...question}
      title={t('t214')}
      yes={{ disabled: isConfirmDisabled }}
      shouldCloseOnOverlayClick={false}
    >
      <P m={0} textAlign="center">
        {children}
      </P>
    </QuestionDialog>
  )
}
