import { useEffect, useRef, useState } from 'react'
import { useLocation, useMatch, useNavigate } from 'react-router'
import { flattenItems } from '@/lib/trees'
import { routes } from '@/runtime/routing/routes'
import { isStillOpen } from '@/runtime/routing/useRedirect'
import {
  ScheduleTreeId,
  type ScheduleTreeNode,
  ScheduleViewType,
} from '@/unit/schedules/vocabulary'
import type { ScheduleTree } from './useScheduleTree'

const { CALENDAR_VIEW, TABLE_VIEW } = ScheduleViewType

export type ScheduleLocation = ReturnType<typeof useScheduleLocation>

/**
 * The item and the view, as the address holds them. An item's id means something only on its own
 * unit, which the address does not name: so each step of the browser's history notes the unit, and
 * the page, each unit, and a step that was made on another unit open on the store hours.
 */
export function useScheduleLocation({ url, nodes }: ScheduleTree) {
  const navigate = useNavigate()
  const location = useLocation()
  const { equipmentId, tabview = CALENDAR_VIEW } =
    useMatch(routes.pages.schedules.showPath)?.params ?? {}
  const [opening] = useState(location)
  const { url: notedUrl, showsTree = false }: { url?: string; showsTree?: boolean } =
    location.state ?? {}

  const isOtherUnit = notedUrl !== undefined && notedUrl !== url
  // A group was opened while it was empty, and its members have come since.
  const isGroup = Boolean(findItem(equipmentId, nodes)?.items?.length)
  const mustLand = location === opening || !equipmentId || isOtherUnit || isGroup
  const itemId = mustLand ? ScheduleTreeId.STORE_HOURS : equipmentId
  const view = tabview === CALENDAR_VIEW || isOtherUnit ? CALENDAR_VIEW : TABLE_VIEW

  // The router draws a new address when it finds the time, and the user may click again before.
  const latest = useRef({ itemId, view })
  useEffect(() => {
    if (!isStillOpen(location)) return
    latest.current = { itemId, view }
    if (!mustLand && location.state?.url) return
    void navigate(toPath({ itemId, view }), { replace: true, state: { ...location.state, url } })
  }, [mustLand, itemId, view, url, location, navigate])

  return {
    itemId,
    /** Absent when the address names an item that the tree does not have. */
    item: findItem(itemId, nodes),
    view,
    /** On a screen with room for one pane only. */
    showsTree,
    showTree: () => void navigate(toPath(latest.current), { state: { url, showsTree: true } }),
    /** Keeps what the change does not name. */
    show(change: Partial<typeof latest.current>) {
      const { current } = latest
      const next = { ...current, ...change }
      if (next.itemId === current.itemId && next.view === current.view && !showsTree) return
      latest.current = next
      void navigate(toPath(next), { state: { url } })
    },
  }
}

function findItem(id: string | undefined, nodes: readonly ScheduleTreeNode[]) {
  // The stand-in for the first zone gives way to the zone itself once the list has been read.
  const ids = id === ScheduleTreeId.FIRST_ZONE ? [id, 'Lighting-ZONE-1'] : [id]
  // The last, because HVAC unit 0 has the id of its group.
  return flattenItems(nodes).findLast((node) => ids.includes(node.id))
}

function toPath({ itemId, view }: { itemId: string; view: ScheduleViewType }) {
  return routes.pages.schedules.show(encodeURIComponent(itemId), view)
}
