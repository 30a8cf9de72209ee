/*
 * Lays out a modal with a glyph in its header and turns a list of button descriptions into its
 * action buttons. While busy, the modal gets no close handler. A button's own properties are
 * spread after the shared defaults, so a caller can override height, padding or focus handling.
 */
import type { ReactNode } from 'react'
import type { ButtonProps } from '@/design/foundation/buttons/Button'
import { Spinner } from '@/design/foundation/feedback/Spinner'
import { Modal } from '@/design/foundation/modal/Modal'
import { SpinnerSize } from '@/design/foundation/theme/spinnerSize'
import type { ModalProps } from './ModalProvider'

interface ActionDialogProps extends ModalProps {
  glyph: string
  title: string
  description?: string
  width: number
  /** While a command runs, the dialog cannot be closed. */
  isBusy: boolean
  /**
   * `isWorking` is taken off before the rest is passed on, and puts a spinner in front; a button's
   * own `frontComponent` would replace it.
   */
  buttons: (ButtonProps & { isWorking?: boolean })[]
  testId: string
  children: ReactNode
}

/** The frame of a dialog whose buttons start a command. On a phone it fills the page. */
export function ActionDialog(props: ActionDialogProps) {
  const { isOpen, onClose, glyph, title, description, width, isBusy, buttons, testId } = props
  return (
    <Modal
      {...{ isOpen, testId }}
      onClose={isBusy ? undefined : onClose}
      fillsPhone
      style={{ content: { width } }}
      styles={{ contentContainer: { maxHeight: ['none', 650] } }}
      header={<Modal.Header {...{ title, description }} icon={{ glyph, size: 32 }} />}
      actionButtons={buttons.map(({ isWorking, ...button }) => ({
        keepsFocus: true,
        frontComponent: isWorking && BUTTON_SPINNER,
        height: 44,
        py: 0,
        ...button,
      }))}
    >
      {props.children}
    </Modal>
  )
}

export const BUTTON_SPINNER = (
  <Spinner size={SpinnerSize.xSmall} styles={{ root: { display: 'flex', height: '100%' } }} />
)
