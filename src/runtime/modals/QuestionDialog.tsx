import { useEffect, useEffectEvent, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import type { ButtonProps } from '@/design/foundation/buttons/Button'
import { type ModalProps as FrameProps, Modal } from '@/design/foundation/modal/Modal'
import { isInTopDialog } from '@/design/foundation/modal/ModalFrame'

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
  const { title, showCloseButton, no, yes, confirmsOnEnter, onConfirm, children, ...frame } = props
  const { t } = useTranslation()
  const body = useRef<HTMLDivElement>(null)

  const hearKey = useEffectEvent((event: KeyboardEvent) => {
    const { key, repeat, target } = event
    const confirms = key === 'Enter' && confirmsOnEnter && !(target instanceof HTMLButtonElement)
    // A key that is still held from opening the question does not answer it.
    const isHeld = repeat && (key === 'Enter' || key === 'Escape')
    if (!(isHeld || confirms) || !isInTopDialog(body.current)) return
    event.preventDefault()
    event.stopImmediatePropagation()
    if (!isHeld) onConfirm()
  })
  useEffect(() => {
    if (!frame.isOpen) return
    const listener = (event: KeyboardEvent) => hearKey(event)
    // On its way down: the keystroke that opened the question has passed there already.
    window.addEventListener('keydown', listener, true)
    return () => window.removeEventListener('keydown', listener, true)
  }, [frame.isOpen])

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
    >
      <div ref={body}>{children}</div>
    </Modal>
  )
}
