import { useTranslation } from 'react-i18next'
import type { ButtonProps } from '@/design/foundation/buttons/Button'
import { useKeyPress } from '@/design/foundation/hooks/useKeyPress'
import { type ModalProps as FrameProps, Modal } from '@/design/foundation/modal/Modal'

export interface QuestionDialogProps extends Omit<FrameProps, 'header' | 'actionButtons'> {
  title: string
  showCloseButton?: boolean
  /** What is not as usual about the two buttons, which are "Cancel" and "OK". */
  no?: ButtonProps
  yes?: ButtonProps
  /** Enter confirms wherever the focus is, except on a button. */
  confirmsOnEnter?: boolean
  onConfirm: () => void
}

/** A question to be answered with yes or no. Its owner closes it, on either answer. */
export function QuestionDialog(props: QuestionDialogProps) {
  const { title, showCloseButton, no, yes, confirmsOnEnter, onConfirm, ...frame } = props
  const { t } = useTranslation()

  useKeyPress(frame.isOpen ? ['Enter', 'Escape'] : [], (event) => {
    const { key, repeat, target } = event
    if (key === 'Escape' && !repeat) return
    event.stopImmediatePropagation()
    // A key that is still held from opening the question does not answer it.
    if (repeat) return
    if (target instanceof HTMLButtonElement) target.click()
    else if (confirmsOnEnter) onConfirm()
  })

  return (
    <Modal
      style={{ content: { width: 400 } }}
      {...frame}
      header={
        <Modal.Header
          {...{ title, showCloseButton }}
          testId={frame.testId && `${frame.testId}-header`}
        />
      }
      actionButtons={[
        { children: t('t45'), variant: 'secondary', onClick: frame.onClose, ...no },
        { children: t('t44'), variant: 'primary', onClick: onConfirm, ...yes },
      ]}
    />
  )
}
