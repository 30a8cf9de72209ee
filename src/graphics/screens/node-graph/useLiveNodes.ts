import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { isDeepEqual } from '@/lib/equality'
import type { GraphNodeData } from '@/unit/graphics/model/graphNode'
import type { Rule } from '@/unit/graphics/model/Rules'
import { type PointPlace, toLiveNodeData } from '@/unit/graphics/nodes/liveNodes'
import type { useGraphicValues } from '../../core/useGraphicValues'
import type { CanvasNode } from './canvasNodes'

/**
 * The nodes with what their rules and points say now. A poll never writes into the edited list, so
 * it cannot disturb a drag; a node that has not changed keeps its identity, and is not drawn again.
 */
export function useLiveNodes(
  nodes: readonly CanvasNode[],
  ruleOf: (node: CanvasNode) => Rule | undefined,
  { parametersData, answeredIds, loadingDataErrors }: ReturnType<typeof useGraphicValues>,
  places: readonly PointPlace[] | undefined,
): CanvasNode[] {
  const { t } = useTranslation()
  const stateById = useMemo(() => byId(parametersData), [parametersData])
  const placeById = useMemo(() => byId(places ?? []), [places])
  const [drawn] = useState(() => ({
    data: new WeakMap<GraphNodeData, GraphNodeData>(),
    nodes: new WeakMap<CanvasNode, CanvasNode>(),
  }))

  return nodes.map((node) => {
    if (node.data.isBackgroundImage) return node
    const rule = ruleOf(node)
    const id = rule?.dataSource.sourceId ?? ''
    const isAwaited = !answeredIds.has(id) && !loadingDataErrors
    const news = { rule, state: stateById.get(id), place: placeById.get(id), isAwaited }

    const former = drawn.data.get(node.data) ?? node.data
    const fresh = toLiveNodeData(former, news, t)
    const data = isDeepEqual(fresh, former) ? former : fresh
    const known = drawn.nodes.get(node)
    const live = known?.data === data ? known : { ...node, data, selectable: !data.isNewlyAdded }
    drawn.data.set(node.data, data)
    drawn.nodes.set(node, live)
    return live
  })
}

function byId<Entry extends { id?: string }>(entries: readonly Entry[]) {
  return new Map(entries.map((entry) => [entry.id, entry]))
}
