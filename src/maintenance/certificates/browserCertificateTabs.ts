import { createContext, use } from 'react'
import type { ButtonProps } from '@/design/foundation/buttons/Button'

export interface BrowserCertificateTabs {
  activeTab: number
  /** What each tab wants of the dialog's action button. */
  buttonPropsByTab: Partial<Record<number, ButtonProps>>
  /** Stores them for the active tab. */
  setButtonProps: (props: ButtonProps) => void
  setActiveTab: (tab: number) => void
}

export const BrowserCertificateTabsContext = createContext<BrowserCertificateTabs>({
  activeTab: 0,
  buttonPropsByTab: {},
  setButtonProps: () => {},
  setActiveTab: () => {},
})

export function useBrowserCertificateTabs() {
  return use(BrowserCertificateTabsContext)
}
