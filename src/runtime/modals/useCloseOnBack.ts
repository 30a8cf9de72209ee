import { useEffect, useEffectEvent, useRef } from 'react'
import { NavigationType, useLocation, useNavigationType } from 'react-router'

/**
 * Calls `close` when Back, or a typed address, leads to another page. For a dialog that its page does
 * not take along: it would stay while the pages behind it change.
 */
export function useCloseOnBack(close: (() => void) | undefined) {
  const { pathname } = useLocation()
  const isBack = useNavigationType() === NavigationType.Pop
  const shownPath = useRef(pathname)

  const follow = useEffectEvent((pathname: string) => {
    if (isBack && pathname !== shownPath.current) close?.()
    shownPath.current = pathname
  })
  useEffect(() => follow(pathname), [pathname])
}
