import { useEffect, useRef, useState } from 'react'
import { useDimensions } from '@/design/foundation/hooks/useDimensions'
import { useGraphCanvas } from '../../core/canvas/useGraphCanvas'
import { refitInPeace } from '../../core/refitInPeace'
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
  const { width, height } = useDimensions({ ref: containerRef })
  // biome-ignore lint/correctness/useExhaustiveDependencies: the sizes say when to look
  useEffect(() => refitInPeace(() => graph?.fitting.followSize()), [graph, width, height])

  return {
    isEditMode,
    containerRef,
    graph: error ? null : graph,
    hasError: Boolean(error),
    zoomHandler: (isZoomIn: boolean) => (isZoomIn ? zoom.zoomIn() : zoom.zoomOut()),
    onClickToFit: () => void graph?.applyGraph(),
  }
}
