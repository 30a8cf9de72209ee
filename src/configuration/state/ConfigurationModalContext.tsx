import {
  createContext,
  type Dispatch,
  type PropsWithChildren,
  type SetStateAction,
  use,
  useEffect,
  useState,
} from 'react'

const OpenModalsContext = createContext<string[] | null>(null)
const SetOpenModalsContext = createContext<Dispatch<SetStateAction<string[]>> | null>(null)

/** Holds the stack of the rows' open dialogs. The list behind them stands still meanwhile. */
export function ConfigurationModalContext({ children }: PropsWithChildren) {
  const [openModals, setOpenModals] = useState<string[]>([])
  return (
    <SetOpenModalsContext value={setOpenModals}>
      <OpenModalsContext value={openModals}>{children}</OpenModalsContext>
    </SetOpenModalsContext>
  )
}

export function useConfigurationModals() {
  const openModals = use(OpenModalsContext)
  if (!openModals) throw new Error(OUTSIDE_PROVIDER)
  return { openModals }
}

/** Keeps a dialog on the stack while it is open, and no longer than its row lives. */
export function useOpenModalEntry(id: string, isOpen: boolean) {
  const setOpenModals = use(SetOpenModalsContext)
  if (!setOpenModals) throw new Error(OUTSIDE_PROVIDER)

  useEffect(() => {
    if (!isOpen) return
    setOpenModals((ids) => [...ids, id])
    // One entry only: a dialog above this one may have the same id.
    return () => setOpenModals((ids) => ids.filter((_, at) => at !== ids.lastIndexOf(id)))
  }, [id, isOpen, setOpenModals])
}

const OUTSIDE_PROVIDER = 'useConfigurationModals must be used within a ConfigurationModalContext'
