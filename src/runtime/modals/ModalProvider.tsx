import {
  type ComponentType,
  createContext,
  type PropsWithChildren,
  type ReactElement,
  use,
  useMemo,
  useState,
} from 'react'
import { LazyPart } from '../routing/LazyPart'

/** What every dialog is given. It closes itself by calling `onClose`. */
export interface ModalProps {
  isOpen: boolean
  onClose: () => void
}

export interface ModalEntry {
  key: string
  Modal: ComponentType<ModalProps>
  props: object
  onClose: () => void
}

export const ModalContext = createContext({
  showModalComponent: (_entry: ModalEntry) => {},
  hideModalComponent: (_key: string) => {},
  isAnyModalOpen: false,
})

/** A plain object, since that lists number-like keys in rising order: the order of drawing. */
type Dialogs = Record<string, ReactElement<ModalProps>>

const DialogsContext = createContext<Dialogs>({})

/** Holds the open dialogs; a `ModalOutlet` further down draws them. */
export function ModalProvider({ children }: PropsWithChildren) {
  const [dialogs, setDialogs] = useState<Dialogs>({})
  const [operations] = useState(() => ({
    showModalComponent({ key, Modal, props, onClose }: ModalEntry) {
      setDialogs((open) => ({ ...open, [key]: <Modal isOpen onClose={onClose} {...props} /> }))
    },
    hideModalComponent(key: string) {
      setDialogs((open) => {
        const { [key]: hidden, ...others } = open
        return hidden ? others : open
      })
    },
  }))
  const isAnyModalOpen = Object.keys(dialogs).length > 0
  const value = useMemo(() => ({ ...operations, isAnyModalOpen }), [operations, isAnyModalOpen])

  return (
    <ModalContext value={value}>
      <DialogsContext value={dialogs}>{children}</DialogsContext>
    </ModalContext>
  )
}

/**
 * Where the dialogs are drawn. It is apart from the provider because the alarm store must know
 * whether a dialog is open, while dialogs must be able to use the alarm store.
 */
export function ModalOutlet() {
  return Object.entries(use(DialogsContext)).map(([key, dialog]) => (
    <LazyPart key={key} onFailure={dialog.props.onClose}>
      {dialog}
    </LazyPart>
  ))
}

export function useIsAnyModalOpen() {
  return use(ModalContext).isAnyModalOpen
}
