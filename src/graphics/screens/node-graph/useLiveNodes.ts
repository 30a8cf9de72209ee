/*
 * Merges the edited nodes with the latest values, alarms and places, and returns a list for
 * drawing without touching the edited one. Each label goes from its rule to a source id, from
 * there to its news, and then through two caches that hand back the former objects where nothing
 * differs.
 */
import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { isDeepEqual } from '@/lib/equality'
import type { GraphNodeData } from '@/unit/graphics/model/graphNode'
import type { Rule } from '@/unit/graphics/model/Rules'
import { type PointPlace, toLiveNodeData } from '@/unit/graphics/nodes/liveNodes'
import type { GraphicValues } from '../../core/useGraphicValues'
import { ALARM_Z_INDEX, type CanvasNode, STALE_NODE_CLASS } from './canvasNodes'

/**
 * The nodes with what their rules and points say now. A poll never writes into the edited list, so
 * it cannot disturb a drag; a node that has not changed keeps its identity, and is not drawn again.
 */
export function useLiveNodes(
  nodes: readonly CanvasNode[],
  ruleOf: (node: CanvasNode) => Rule | undefined,
  { parametersData, alarms, answeredIds, staleIds }: GraphicValues,
  places: readonly PointPlace[] | undefined,
  /** Another one whenever a rule was changed in place. */
  ruleEdits: number,
): CanvasNode[] {
  const { t } = useTranslation()
  const stateById = useMemo(() => byId(parametersData), [parametersData])
  const placeById = useMemo(() => byId(places ?? []), [places])
  // Held in state for one lifetime and filled while rendering. The first map is keyed by `data`,
  // so a dragged node, a new object with the same `data`, still finds its last live data. Weak
  // keys let entries go with their nodes.
  const [drawn] = useState(() => ({
    data: new WeakMap<GraphNodeData, { causes: unknown[]; data: GraphNodeData }>(),
    nodes: new WeakMap<CanvasNode, CanvasNode>(),
  }))

  return nodes.map((node) => {
    if (node.data.isBackgroundImage) return node
    const rule = ruleOf(node)
    const id = rule?.dataSource.sourceId ?? ''
    const isAwaited = !answeredIds.has(id)
    const [state, alarm, place] = [stateById.get(id), alarms.get(id), placeById.get(id)]
    const news = { rule, state, alarm, place, isAwaited }

    // Compared one by one by identity, so the order must stay fixed. `ruleEdits` is needed because
    // a rule changed in place is still the same object.
    const causes = [...Object.values(news), ruleEdits, t]
    const last = drawn.data.get(node.data)
    const former = last?.data ?? node.data
    const isUntouched = last?.causes.every((cause, index) => cause === causes[index])
    const fresh = isUntouched ? former : toLiveNodeData(former, news, t)
    // New causes can still lead to equal content; the former object is then kept.
    const data = isDeepEqual(fresh, former) ? former : fresh
    const known = drawn.nodes.get(node)
    const className = state && staleIds.has(id) ? STALE_NODE_CLASS : undefined
    const zIndex = data.alarm && !data.configurable ? ALARM_Z_INDEX : node.zIndex
    // `zIndex` and `selectable` need no comparison, as they follow from `data` and from `node`,
    // which is the key here.
    const isSame = known?.data === data && known.className === className
    const look = { data, className, zIndex, selectable: !data.isNewlyAdded }
    const live = isSame ? known : { ...node, ...look }
    drawn.data.set(node.data, { causes, data })
    drawn.nodes.set(node, live)
    return live
  })
}

function byId<Entry extends { id?: string }>(entries: readonly Entry[]) {
  return new Map(entries.map((entry) => [entry.id, entry]))
}
