import { type ComponentType, type ReactNode, use, useCallback, useId } from 'react'
import { type ModalProps as FrameProps, Modal } from '@/design/foundation/modal/Modal'
import type { ModalHeaderProps } from '@/design/foundation/modal/ModalHeader'
import { ModalContext, type ModalEntry, type OwnProps } from './ModalProvider'
import { useCloseOnBack } from './useCloseOnBack'

export interface BusyDialogProps extends Omit<FrameProps, 'isOpen' | 'header' | 'onClose'> {
  title: ReactNode
  description?: ReactNode
  headerStyles?: ModalHeaderProps['styles']
  /** Only while this is given do Escape, Back and a close button end the dialog. */
  onDismiss?: () => void
}

/** The frame of work that must not be broken off: no Escape, overlay click or close button. */
export function BusyDialog({
  title,
  description,
  headerStyles,
  onDismiss,
  ...frame
}: BusyDialogProps) {
  useCloseOnBack(onDismiss)
  return (
    <Modal
      {...frame}
      isOpen
      onClose={onDismiss}
      shouldCloseOnOverlayClick={false}
      header={
        <Modal.Header
          {...{ title, description }}
          styles={headerStyles}
          testId={frame.testId && `${frame.testId}-header`}
          showCloseButton={Boolean(onDismiss)}
        />
      }
    />
  )
}

/**
 * Opens a dialog that outlives the calling screen. It stays until it calls its `onClose`, the opener
 * closes it, or the login ends. Opening it again replaces its properties and keeps its state.
 */
export function useBusyDialog<Props extends object>(Dialog: ComponentType<Props>) {
  const { showModalComponent, hideModalComponent } = use(ModalContext)
  const key = useId()
  const close = useCallback(() => hideModalComponent(key), [key, hideModalComponent])
  const open = useCallback(
    (props: OwnProps<Props>) => {
      const Modal = Dialog as ModalEntry['Modal']
      showModalComponent({ key, Modal, props, onClose: close, endsWithLogin: true })
    },
    [key, Dialog, close, showModalComponent],
  )
  return [open, close] as const
}
