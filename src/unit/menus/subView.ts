import type { DeviceRecord } from '../devices/deviceRecord'
import type { LoginUser } from '../session/user'
import type { ReadList } from './itemChanges'
import { type ConfigurationItem, toInteger } from './listItem'
import { type DeviceListCache, deviceContextOf, fetchConfigurationList } from './listPage'
import { isNetworkPointsMenu, listHasAllPointTypes } from './pointAddresses'

// Some rows, such as a calculation, stand for a whole table of their own.

/** All that a page of such a table is read for, and that a write to one of its rows names. */
export interface SubViewTarget extends Omit<ReadList, 'items' | 'combo'> {
  parent: ConfigurationItem
  /** For the read alone: a write names the combo of its device. */
  tabCombo?: string
}

export type SubViewKey = readonly [
  url: string,
  user: LoginUser | null,
  cachedDevices: DeviceListCache,
  target: SubViewTarget,
]

export async function fetchSubViewList([url, user, cachedDevices, target]: SubViewKey) {
  const { unit, menuId } = target
  const context = contextOf(target)
  const page = await fetchConfigurationList([url, unit, menuId, user, cachedDevices, true, context])
  const { list: items, multipage, groupnames, subgroupnames } = page
  return { target, items, multipage, groupnames, subgroupnames }
}

/** The device that the row stands for, among those of a tab of its table. */
export function findSubViewDevice<Device extends DeviceRecord>(
  row: ConfigurationItem,
  devices: readonly Device[],
  menuId: string,
): Device | undefined {
  const countsFromOne = isNetworkPointsMenu(menuId) && listHasAllPointTypes(devices)
  const wanted = toInteger(row.combo) - Number(countsFromOne)
  return devices.find(({ comboindex }) => toInteger(String(comboindex)) === wanted)
}

function contextOf(target: SubViewTarget) {
  const { parent, device, useparent, group, subgroup, page, tabCombo, configuretype } = target
  const { bpidx, stype = '', nodetype, node, arg1, arg2, arg3 } = deviceContextOf(device)
  return {
    ...{ useparent, bpidx, stype, group, subgroup, page, configuretype },
    isconfigure: '0',
    nodetype: nodetype || '0',
    node: node || '0',
    combo: tabCombo,
    arg1: arg1 || parent.combo || parent.iVal || '0',
    arg2: arg2 || '0',
    arg3: arg3 || '0',
    old_cfgtype: configuretype,
    listtabname: parent.ltn,
    pnum: parent.pnum,
    parentpnum: parent.pnum,
    listindex: parent.li,
    parentlistindex: parent.li,
    bnum: parent.bnum,
    parentbnum: parent.bnum,
    parentgroup: parent.group,
    calptindex: parent.cpi,
    listgroup: parent.group,
    listcombo: parent.combo,
  }
}
