/*
 * Ties the parameter tree to the canvas: a point dragged from the tree becomes a label, and the
 * label a rule.
 */
import { useCallback } from 'react'
import type { DroppedPoint } from '@/unit/graphics/points/pointRules'
import type { GraphCanvas } from '../../core/canvas/GraphCanvas'
import type { PointTree } from '../../core/nodes/useParameterTree'
import { type AttachDrag, ParameterTreePanel } from '../editing/ParameterTreePanel'

interface CanvasParameterPanelProps {
  graph: GraphCanvas | null
  tree: PointTree
  closePanel: () => void
  /** Must keep its identity: a new one ends a drag that is under way. */
  createRule: (point: DroppedPoint, cellId: string) => void
}

export function CanvasParameterPanel({ graph, createRule, ...panel }: CanvasParameterPanelProps) {
  const attachDrag = useCallback<AttachDrag>(
    (container, point) =>
      graph?.createRule({
        container,
        value: point.name ?? '',
        // The canvas makes the label first, because the rule needs the label's id to be bound to
        // it. While graph is null, no drag is attached.
        createRule: (label) => createRule(point, label.id ?? ''),
      }),
    [graph, createRule],
  )
  return <ParameterTreePanel {...panel} attachDrag={attachDrag} />
}
