import { useEffect, useRef, useState } from 'react'
import { useGraphCanvas } from '../../core/canvas/useGraphCanvas'
import { refitInPeace } from '../../core/refitInPeace'
import { useZoomFactor } from '../../core/viewer/useZoomFactor'

export type Diagram = ReturnType<typeof useDiagram>

/** A panel that opens or closes takes more. A warning must leave the user's zoom alone. */
const TALLEST_WARNING_PX = 100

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

  useEffect(() => {
    if (!graph) return
    let callOff = () => {}
    const fit = () => {
      const { container, fittedSize } = graph
      const isOtherWidth = container.clientWidth !== fittedSize.width
      const isOtherHeight =
        Math.abs(container.clientHeight - fittedSize.height) > TALLEST_WARNING_PX
      if (isOtherWidth || isOtherHeight) graph.applyGraph()
    }
    const observer = new ResizeObserver(() => {
      callOff()
      callOff = refitInPeace(fit)
    })
    observer.observe(graph.container)
    return () => {
      callOff()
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
