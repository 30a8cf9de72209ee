import { type ReactNode, useEffect, useEffectEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { Modal } from '@/design/foundation/modal/Modal'
import { P } from '@/design/foundation/styling/primitives'
import { useKeepRow } from './useKeepRow'

interface ConfirmDialogProps {
  isOpen: boolean
  title?: string
  children: ReactNode
  onConfirm: () => void
  onClose: () => void
  isConfirmDisabled?: boolean
  /** Enter confirms wherever the focus is, except on a button. */
  confirmsOnEnter?: boolean
  testId?: string
}

/** The double click that opens the question must not answer it. */
const onFirstClick = (answer: () => void) => (event: { detail: number }) => {
  if (event.detail < 2) answer()
}

/** A row's question before a write. Its owner closes it, on either answer. */
export function ConfirmDialog(props: ConfirmDialogProps) {
  const { isOpen, onConfirm, onClose, isConfirmDisabled, confirmsOnEnter } = props
  const { t } = useTranslation()
  useKeepRow(isOpen)

  const handleKey = useEffectEvent((event: KeyboardEvent) => {
    if (event.key !== 'Enter' && event.key !== 'Escape') return
    const isOnButton = event.target instanceof HTMLButtonElement
    if (event.key === 'Enter' && !event.repeat && (isOnButton || !confirmsOnEnter)) return
    event.preventDefault()
    event.stopPropagation()
    // A key that is still held from opening the dialog does not answer it.
    if (event.repeat) return
    if (event.key === 'Escape') onClose()
    else onConfirm()
  })
  useEffect(() => {
    if (!isOpen) return
    const listener = (event: KeyboardEvent) => handleKey(event)
    // On its way down: the keystroke that opened the dialog has passed there already.
    document.addEventListener('keydown', listener, true)
    return () => document.removeEventListener('keydown', listener, true)
  }, [isOpen])

  return (
    <Modal
      {...{ isOpen, onClose }}
      testId={props.testId}
      // The second half of a double click would land there.
      shouldCloseOnOverlayClick={false}
      style={{ content: { width: 400 } }}
      header={<Modal.Header title={props.title ?? t('t214')} />}
      actionButtons={[
        { variant: 'secondary', children: t('t45'), onClick: onFirstClick(onClose) },
        {
          variant: 'primary',
          children: t('t44'),
          disabled: isConfirmDisabled,
          onClick: onFirstClick(onConfirm),
        },
      ]}
    >
      <P m={0} textAlign="center">
        {props.children}
      </P>
    </Modal>
  )
}
