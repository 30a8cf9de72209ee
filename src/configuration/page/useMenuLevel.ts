import { useLayoutEffect, useState } from 'react'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { useRedirect } from '@/runtime/routing/useRedirect'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { buildDeviceKey } from '@/unit/devices/deviceIds'
import { deviceContextOf, fetchConfigurationList, type ListKey } from '@/unit/menus/listPage'
import { ConfigurationMenuId, ConfigureType } from '@/unit/menus/menuIds'
import { pathHasMenu, toMenuPath } from '@/unit/menus/menuPath'
import { findMenuItem, findSecondLevelItem, findSubTabInstead } from '@/unit/menus/menuTree'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { useConfiguration } from '../state/ConfigurationProvider'
import { useMenuTree } from '../state/MenuTreeProvider'
import { type MenuDevice, useMenuDevice } from './useMenuDevice'

/**
 * One step of the path: its device, group and page, and what the unit answers for them. The tabs of
 * that answer go into the tree; its groups and pages are for the toolbar.
 */
export function useMenuLevel(unit: UnitRecord, level: number, above: MenuDevice) {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const { route, cachedDevices } = useConfiguration()
  const { tree, path, learnMenu } = useMenuTree()

  const menuId = path[level] ?? ''
  const isDeepest = level === path.length - 1
  const tab = findMenuItem(tree, path.slice(0, level + 1))
  const secondLevelItem = findSecondLevelItem(tree, path)
  const { device, setDevice, isPending, ...devices } = useMenuDevice(unit, menuId, tab, above)
  const [place, setPlace] = usePlace(`${menuId} ${device && buildDeviceKey(device)}`)

  const isWbx = pathHasMenu(toMenuPath(route, path), ConfigurationMenuId.WBX)
  const formerType = isWbx ? ConfigureType.WBX : secondLevelItem?.configuretype
  const context = {
    useparent: '0',
    isconfigure: '1',
    ...deviceContextOf(device),
    ...place,
    combo: tab?.combo || device?.combo || '0',
    configuretype: tab?.configuretype,
    old_cfgtype: level > 0 ? formerType : undefined,
  }
  const isRead = !isPending && (level === 0 || Boolean(formerType))
  const { data, error, isRefreshing, refresh } = usePoll(
    isRead && ['menu level', url, unit, menuId, user, cachedDevices, false, context],
    ([, ...key]) => readLevel(key),
  )

  // The selectors stay while the answer for the choice made in them is on its way.
  const [lastReply, setLastReply] = useState(data)
  if (data && data !== lastReply) setLastReply(data)
  const reply = data ?? (lastReply?.menuId === menuId ? lastReply : undefined)
  if (data && place.page !== '0' && Number(place.page) >= Number(data.multipage)) {
    setPlace({ page: '0' })
  }

  useLayoutEffect(() => {
    if (data) learnMenu(data.menuId, data)
  }, [data, learnMenu])

  const subTab = data && isDeepest && findSubTabInstead(data.subtabs, menuId, tab?.label)
  const subTabPath = subTab && toMenuPath(route, [...path.slice(0, level), subTab.id])
  useRedirect(subTabPath || undefined, { device })

  return {
    menuId,
    isDeepest,
    tab,
    secondLevelItem,
    device,
    setDevice,
    isPending,
    devices,
    place,
    setPlace,
    reply,
    isLoading: isPending || (isRead && !data && (!error || isRefreshing)),
    hasFailed: !data && Boolean(error) && !isRefreshing,
    readAgain: refresh,
  }
}

/** The rows are left out: the list reads its own, and their values would make every answer new. */
async function readLevel(key: ListKey) {
  const [, , menuId] = key
  const { list: _, ...reply } = await fetchConfigurationList(key)
  return { menuId, ...reply }
}

const FIRST_PLACE = { group: '0', subgroup: '0', page: '0' }

/** Group, sub-group and page. They start anew with each `scope`. */
function usePlace(scope: string) {
  const [held, setHeld] = useState({ scope, place: FIRST_PLACE })
  if (held.scope !== scope) setHeld({ scope, place: FIRST_PLACE })
  const setPlace = (change: Partial<typeof FIRST_PLACE>) =>
    setHeld((last) => ({ ...last, place: { ...last.place, ...change } }))
  return [held.scope === scope ? held.place : FIRST_PLACE, setPlace] as const
}
