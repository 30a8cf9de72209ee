import { useCallback, useSyncExternalStore } from 'react'
import type { GraphCanvas } from './GraphCanvas'

/** Live values wait while this is true, so that no redraw disturbs a drag. */
export function useIsMouseDown(canvas: GraphCanvas | null) {
  const subscribe = useCallback(
    (onChange: () => void) => canvas?.watch('mouseButton', onChange) ?? (() => {}),
    [canvas],
  )
  return useSyncExternalStore(subscribe, () => canvas?.isMouseDown ?? false)
}
