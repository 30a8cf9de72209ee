import { useSyncExternalStore } from 'react'
import { useTheme } from '../theme/ThemeProvider'
import { breakpointForWidth } from './breakpointForWidth'

/** Follows the window at once, and redraws only when the size class changes. */
export function useWindowBreakpoint() {
  const theme = useTheme()
  return useSyncExternalStore(onWindowResize, () => breakpointForWidth(innerWidth, theme))
}

function onWindowResize(notify: () => void) {
  addEventListener('resize', notify)
  return () => removeEventListener('resize', notify)
}
