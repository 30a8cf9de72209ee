import { createContext, createRef } from 'react'

/** Given by `HistoryLayout` to the buttons that open and close its panel. */
export const LeftPanelContext = createContext({
  isOpen: true,
  isSmallScreen: false,
  togglePanel(_isOpen: boolean) {},
  /** There is one in the panel and one beside it, never both. */
  toggleButton: createRef<HTMLButtonElement>(),
})
