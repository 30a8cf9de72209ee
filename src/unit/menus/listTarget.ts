import type { DeviceNode, DeviceRecord } from '../devices/deviceRecord'
import { ComboCode, NodeType } from '../devices/enumerations'
import type { LoginUser } from '../session/user'
import type { UnitRecord } from '../site/unitRecord'
import type { ReadList } from './itemChanges'
import {
  type DeviceListCache,
  deviceContextOf,
  fetchConfigurationList,
  fetchConfigurationListItems,
  type ListKey,
} from './listPage'
import { ConfigurationMenuId, ConfigureType } from './menuIds'
import type { ConfigurationMenuItem } from './menuItem'
import { pathHasMenu } from './menuPath'

/** What a screen has chosen for its list. */
export interface ListChoice {
  unit: UnitRecord
  /** The table address, "-" and the tab's index. */
  menuId: string
  tab?: ConfigurationMenuItem
  /** "1" in the configuration menus, "0" on a device's page. */
  isconfigure?: string
  /** The second entry of the path, whose `configuretype` the unit wants to be told again. */
  secondLevelMenuItems?: ConfigurationMenuItem
  device?: ListDevice
  deviceGroup?: string
  deviceSubgroup?: string
  page: string
}

type ListDevice = DeviceRecord & Partial<Pick<DeviceNode, 'deviceType'>>

/** All that a page of rows is read for, and that a write to one of them names. */
export interface ListTarget extends Omit<ReadList, 'items'> {
  device?: ListDevice
  page: string
  combo: string
  isconfigure: string
  old_cfgtype: string
  /** On a device's page: the combo with which the rows to show are read. */
  rowsCombo?: string
}

export interface TargetList extends ListTarget, Pick<ReadList, 'items'> {
  multipage: string
}

export type TargetKey = readonly [
  url: string,
  user: LoginUser | null,
  cachedDevices: DeviceListCache,
  target: ListTarget,
]

export const FIRST_FOOD_GROUP = '1'

export async function fetchTargetList([url, user, cachedDevices, target]: TargetKey) {
  const { unit, menuId, combo, rowsCombo = combo } = target
  // Also the first read is marked as a poll: a list left open must let the session end.
  const keyWith = (combo: string): ListKey => {
    return [url, unit, menuId, user, cachedDevices, true, { ...contextOf(target), combo }]
  }
  const page = await fetchConfigurationList(keyWith(combo))
  const items =
    rowsCombo === combo ? page.list : await fetchConfigurationListItems(keyWith(rowsCombo), page)
  return { ...target, items, multipage: page.multipage } satisfies TargetList
}

export function toListTarget(
  choice: ListChoice,
  pathname: string,
  foodGroup = FIRST_FOOD_GROUP,
): ListTarget {
  const { unit, menuId, tab, device, page, isconfigure = '0' } = choice
  const isWbx = pathHasMenu(pathname, ConfigurationMenuId.WBX)
  const combo = isWbx ? ComboCode.COMBO_WBX : tab?.combo || device?.combo || ComboCode.COMBO_NONE
  return {
    unit,
    menuId,
    auditLabel: tab?.label,
    device: device && { ...withoutReadings(device), online: device.online },
    group: choice.deviceGroup || '0',
    subgroup: choice.deviceSubgroup || '0',
    page,
    combo,
    configuretype: tab?.configuretype ?? '0',
    arg1Override: combo === ComboCode.COMBO_CPT ? foodGroup : undefined,
    isconfigure,
    old_cfgtype: isWbx ? ConfigureType.WBX : (choice.secondLevelMenuItems?.configuretype ?? '0'),
  }
}

/** Equal for the reads of one list, also when its device has gone offline between them. */
export function identifyList(target: ListTarget): string {
  const { unit, menuId, device, group, subgroup, page, combo, configuretype, arg1Override } = target
  const owner = [unit.unit_addr, device && withoutReadings(device), arg1Override]
  return JSON.stringify([menuId, owner, group, subgroup, page, combo, configuretype])
}

/** What says which device it is. A new temperature or name must not make it another one. */
export function withoutReadings(device: ListDevice): ListDevice {
  const { host, deviceType, type, stype, combo, comboindex } = device
  const { nodetype, node, mod, point, iotype, bpidx, arg1, arg2, arg3 } = device
  const address = { nodetype, node, mod, point, iotype, bpidx, arg1, arg2, arg3 }
  return { host, deviceType, type, stype, combo, comboindex, ...address }
}

function contextOf(target: ListTarget) {
  const { isconfigure, group, subgroup, page, configuretype, old_cfgtype, combo } = target
  const foodGroup = { nodetype: NodeType.NODETYPE_NA, arg1: target.arg1Override }
  return {
    useparent: '0',
    ...{ isconfigure, group, subgroup, page, configuretype, old_cfgtype },
    ...deviceContextOf(target.device),
    ...(combo === ComboCode.COMBO_CPT && foodGroup),
  }
}
