import { useEffect, useRef, useState } from 'react'
import { useGraphCanvas } from '../../core/canvas/useGraphCanvas'
import { useZoomFactor } from '../../core/viewer/useZoomFactor'

export type Diagram = ReturnType<typeof useDiagram>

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
    const observer = new ResizeObserver(() => {
      if (graph.container.clientWidth !== graph.fittedWidth) graph.applyGraph()
    })
    observer.observe(graph.container)
    return () => observer.disconnect()
  }, [graph])

  return {
    containerRef,
    graph: error ? null : graph,
    hasError: Boolean(error),
    zoomHandler: (isZoomIn: boolean) => (isZoomIn ? zoom.zoomIn() : zoom.zoomOut()),
    onClickToFit: () => void graph?.applyGraph(),
  }
}
