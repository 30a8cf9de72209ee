import {
  type ComponentType,
  createContext,
  type PropsWithChildren,
  type ReactElement,
  use,
  useMemo,
  useState,
} from 'react'
import { LazyDialog } from '../routing/LazyPart'
import { AuthStateContext } from '../session/AuthProvider'

/** What every dialog is given. It closes itself by calling `onClose`. */
export interface ModalProps {
  isOpen: boolean
  onClose: () => void
}

/** What the opener of a dialog has to give it. */
export type OwnProps<Props> = Omit<Props, keyof ModalProps> & Partial<ModalProps>

export interface ModalEntry {
  key: string
  Modal: ComponentType<ModalProps>
  props: object
  onClose: () => void
  /** For a dialog that no screen takes along when it goes. */
  endsWithLogin?: boolean
}

export const ModalContext = createContext({
  showModalComponent: (_entry: ModalEntry) => {},
  hideModalComponent: (_key: string) => {},
  isAnyModalOpen: false,
})

/** A plain object, since that lists number-like keys in rising order: the order of drawing. */
type Dialogs = Record<string, { element: ReactElement<ModalProps>; endsWithLogin?: boolean }>

const DialogsContext = createContext<Dialogs>({})

/** Holds the open dialogs; a `ModalOutlet` further down draws them. */
export function ModalProvider({ children }: PropsWithChildren) {
  const [dialogs, setDialogs] = useState<Dialogs>({})
  const [operations] = useState(() => ({
    showModalComponent({ key, Modal, props, onClose, endsWithLogin }: ModalEntry) {
      const element = <Modal isOpen onClose={onClose} {...props} />
      setDialogs((open) => ({ ...open, [key]: { element, endsWithLogin } }))
    },
    hideModalComponent(key: string) {
      setDialogs((open) => {
        const { [key]: hidden, ...others } = open
        return hidden ? others : open
      })
    },
  }))

  // Not in an effect: the login page's outlet would first mount the dialog anew, and so its work.
  const isLoggedOut = use(AuthStateContext)?.user === null
  const entries = Object.entries(dialogs)
  if (isLoggedOut && entries.some(([, dialog]) => dialog.endsWithLogin)) {
    setDialogs(Object.fromEntries(entries.filter(([, dialog]) => !dialog.endsWithLogin)))
  }

  const isAnyModalOpen = entries.length > 0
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
  return Object.entries(use(DialogsContext)).map(([key, { element }]) => (
    <LazyDialog key={key} onFailure={element.props.onClose}>
      {element}
    </LazyDialog>
  ))
}

export function useIsAnyModalOpen() {
  return use(ModalContext).isAnyModalOpen
}
