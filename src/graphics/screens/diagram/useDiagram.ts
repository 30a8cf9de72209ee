import { useEffect, useRef, useState } from 'react'
import { useGraphCanvas } from '../../core/canvas/useGraphCanvas'
import { useZoomFactor } from '../../core/viewer/useZoomFactor'

export type Diagram = ReturnType<typeof useDiagram>

/** Longer than a double click, whose first half opens the panel and must not move the label. */
const REFIT_PAUSE_MS = 400

/** The canvas of one screen. It keeps the drawing that it got first: a save must not reset it. */
export function useDiagram(drawing: string, isEditMode: boolean) {
  const [xml] = useState(drawing)
  const containerRef = useRef<HTMLDivElement>(null)
  const { graph, error } = useGraphCanvas(containerRef, {
    xml,
    lock: !isEditMode,
    grid: isEditMode,
  })
  const zoom = useZoomFactor(graph)

  // A panel that opens or closes changes the width. A warning above changes only the height, and
  // must leave the user's zoom alone.
  useEffect(() => {
    if (!graph) return
    let timer: number | undefined
    const fit = () => {
      if (graph.container.clientWidth === graph.fittedWidth) graph.refitGraph()
      else graph.applyGraph()
    }
    const observer = new ResizeObserver(() => {
      clearTimeout(timer)
      timer = window.setTimeout(fit, REFIT_PAUSE_MS)
    })
    observer.observe(graph.container)
    return () => {
      clearTimeout(timer)
      observer.disconnect()
    }
  }, [graph])

  return {
    isEditMode,
    containerRef,
    graph: error ? null : graph,
    hasError: Boolean(error),
    zoomHandler: (isZoomIn: boolean) => (isZoomIn ? zoom.zoomIn() : zoom.zoomOut()),
    onClickToFit: () => void graph?.applyGraph(),
  }
}
