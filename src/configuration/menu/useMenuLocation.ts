import { useState } from 'react'
import { useLocation } from 'react-router'
import { useRedirect } from '@/runtime/routing/useRedirect'
import type { DeviceRecord } from '@/unit/devices/deviceRecord'
import { ConfigurationMenuId } from '@/unit/menus/menuIds'
import { getPathMenuIds, toMenuPath } from '@/unit/menus/menuPath'
import {
  descend,
  findMenuItem,
  getMenuItems,
  getRootEntryId,
  toRootEntryPath,
} from '@/unit/menus/menuTree'
import { useConfiguration } from '../state/ConfigurationProvider'
import { useMenuTree } from '../state/MenuTreeProvider'

export interface MenuLocationState {
  /** The user has asked for the menu itself, so no entry is chosen in their place. */
  usedBackButton?: boolean
  /** The same, said by a link from another screen. */
  custom?: boolean
  /** The device that the menu of this location opens with. */
  device?: DeviceRecord
}

/**
 * Leads the location on to a list: to the first entry when it names none, and down through the first
 * tabs. No step leaves a trace in the history. Gives the root entry that was shown last.
 */
export function useMenuLocation(): string | undefined {
  const { route, rootMenuId } = useConfiguration()
  const { tree, path } = useMenuTree()
  const location = useLocation()
  const state: MenuLocationState | null = location.state

  const named = getPathMenuIds(route, location.pathname)
  const entryId = getRootEntryId(tree, named)
  const isEntryKnown = entryId !== undefined && findMenuItem(tree, [entryId]) !== undefined
  const [lastEntryId, setLastEntryId] = useState<string>()
  if (isEntryKnown && entryId !== lastEntryId) setLastEntryId(entryId)

  // The alarm status stays on its page when its tab is clicked again.
  const pinnedId = rootMenuId === ConfigurationMenuId.STATUS_ALARMS ? lastEntryId : undefined
  const startId = pinnedId ?? getMenuItems(tree, rootMenuId)[0]?.id
  const isChosen = isEntryKnown || state?.usedBackButton || state?.custom
  const wanted = isChosen || !startId ? path : descend(tree, toRootEntryPath(tree, startId))
  useRedirect(wanted.join() === named.join() ? undefined : toMenuPath(route, wanted), state)

  return lastEntryId
}
