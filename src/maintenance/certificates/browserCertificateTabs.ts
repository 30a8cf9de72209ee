import { createContext, use, useEffectEvent, useLayoutEffect, useRef } from 'react'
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

/** Gives the dialog's action button to the calling tab. */
export function useActionButton(text: string, isRunning: boolean, act: () => unknown) {
  const { setButtonProps } = useBrowserCertificateTabs()
  const latestAct = useRef(act)
  useLayoutEffect(() => {
    latestAct.current = act
  })
  const store = useEffectEvent(setButtonProps)
  useLayoutEffect(() => {
    const onClick = () => latestAct.current()
    store({ variant: 'primary', children: text, disabled: isRunning, onClick })
  }, [text, isRunning])
}
