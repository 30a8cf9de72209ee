import { useMemo } from 'react'
import type { GraphCanvas } from '../canvas/GraphCanvas'

type Zoomable = Pick<GraphCanvas, 'zoomFactor'> & Record<'zoomIn' | 'zoomOut', () => unknown>

// In tenths, which add up without a remainder.
const STEP = 2
const LEAST_TO_ZOOM_OUT = 4

/** Counts the steps of the zoom buttons, so that they cannot shrink the drawing to nothing. */
export function useZoomFactor(canvas: Zoomable | null | undefined, trigger?: unknown) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new trigger starts the count anew
  return useMemo(() => {
    let tenths = Math.round((canvas?.zoomFactor ?? 0) * 10)
    return {
      zoomIn() {
        tenths += STEP
        canvas?.zoomIn()
      },
      zoomOut() {
        if (tenths < LEAST_TO_ZOOM_OUT) return
        tenths -= STEP
        canvas?.zoomOut()
      },
    }
  }, [canvas, trigger])
}
