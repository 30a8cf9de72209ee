import { createContext, use, useEffect } from 'react'

/** Tells the row that it is in use, until the function given back is called. */
export const KeepRowContext = createContext<(() => () => void) | undefined>(undefined)

/** While `isInUse`, the list keeps the row also when it is scrolled out of view. */
export function useKeepRow(isInUse: boolean) {
  const keepRow = use(KeepRowContext)
  useEffect(() => (isInUse ? keepRow?.() : undefined), [isInUse, keepRow])
}
