import { type RefObject, useCallback, useEffect, useEffectEvent, useState } from 'react'
import type { GraphCanvas } from './GraphCanvas'

interface GraphCanvasOptions {
  xml?: string
  /** Both hold for a new canvas; later the screen calls `lockGraph` or `setGrid`. */
  lock?: boolean
  grid?: boolean
}

/** A new canvas for each drawing. `error` tells that the drawing could not be shown: it must not be saved over. */
export function useGraphCanvas(
  containerRef: RefObject<HTMLElement | null>,
  { xml = '', lock = true, grid = true }: GraphCanvasOptions = {},
) {
  const [graph, setGraph] = useState<GraphCanvas | null>(null)
  const [error, setError] = useState<unknown>()

  const show = useCallback((canvas: GraphCanvas, text: string) => {
    try {
      setError(canvas.setContent(text, { isFitted: true }).applyGraph().drawError)
    } catch (cause) {
      setError(cause)
    }
  }, [])
  const getSettings = useEffectEvent(() => ({ lock, grid }))

  useEffect(() => {
    const container = containerRef.current
    if (!container) return
    let canvas: GraphCanvas | undefined
    let isLeft = false
    // The diagram library is large, and the screens of the node graph share code with this one's.
    import('./GraphCanvas')
      .then(({ GraphCanvas }) => {
        if (isLeft) return
        canvas = Object.assign(new GraphCanvas(container), getSettings())
        show(canvas, xml)
        setGraph(canvas)
      })
      .catch(setError)
    return () => {
      isLeft = true
      canvas?.destroy()
      setGraph(null)
    }
  }, [containerRef, xml, show])

  return {
    graph,
    error,
    lock,
    grid,
    draw: useCallback(() => void graph?.draw(), [graph]),
    setXml: useCallback((text: string) => void (graph && show(graph, text)), [graph, show]),
    setGrid: useCallback((isOn: boolean) => void graph?.gridGraph(isOn), [graph]),
  }
}
