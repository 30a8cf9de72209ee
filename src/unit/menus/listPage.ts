import { type OneOrMany, toArray } from '@/lib/lists'
import { toCommandIndex } from '../devices/deviceAddress'
import { readUnitDevices } from '../devices/deviceLists'
import type { DeviceRecord } from '../devices/deviceRecord'
import { DeviceKind } from '../devices/enumerations'
import type { LoginUser } from '../session/user'
import type { UnitRecord } from '../site/unitRecord'
import type { XmlRecord, XmlValue } from '../wire/parseXml'
import { textOf } from '../wire/reply'
import {
  type ConfigurationItem,
  type ListOption,
  toConfigurationItem,
  toListOptions,
} from './listItem'
import { type ListContext, normalizeRefrigArgs, readUnitList } from './lists'
import { type ConfigurationMenuItem, splitMenuId, toMenuItems } from './menuItem'

/** What a unit answers for a menu entry: the menus below it, and one page of its rows. */
export interface ConfigurationListPage {
  tabs: ConfigurationMenuItem[]
  subtabs: ConfigurationMenuItem[]
  list: ConfigurationItem[]
  /** The number of pages; "0" for a list that is not cut into pages. */
  multipage: string
  groupnames: string[]
  subgroupnames: string[]
}

/** The options of the rows that offer a kind of device, by device type and unit. */
export type DeviceListCache = Map<string, ListOption[]>

export type ListKey = readonly [
  url: string,
  unit: UnitRecord,
  menuId: string,
  user: LoginUser | null,
  cachedDevices?: DeviceListCache,
  isPoll?: boolean,
  /** `online` is not sent, but handed on to the rows. */
  context?: ListContext & { online?: number },
]

export async function fetchConfigurationList(key: ListKey): Promise<ConfigurationListPage> {
  const [url, unit, menuId, user, cachedDevices = new Map(), isPoll, given = {}] = key
  const { tableAddress, tableIndex } = splitMenuId(menuId)
  const { arg1, arg2, combo } = normalizeRefrigArgs(menuId, {
    arg1: given.arg1?.toString(),
    arg2: given.arg2?.toString(),
    combo: given.combo?.toString(),
  })
  const context = { ...given, arg1, arg2, combo }
  const reply: PageReply = await readUnitList(
    url,
    unit,
    tableAddress,
    tableIndex,
    user,
    context,
    isPoll,
  )

  const rows = toArray(reply.items?.l).map(toConfigurationItem)
  const cacheKey = (deviceType: string | undefined) => `${deviceType}/${unit.unit_addr}`
  const unread = deviceTypesOffered(rows).filter((type) => !cachedDevices.has(cacheKey(type)))
  await Promise.all(
    unread.map(async (type) => {
      cachedDevices.set(cacheKey(type), await readDeviceTypeOptions(type, key))
    }),
  )

  const pageOptions = toListOptions(toArray(reply.listgroup?.listdata))
  const { online, arg3 } = given
  // The first address is the one asked for; the last one is that of the table which it opens.
  const opened = toArray(reply.tableaddress).at(-1)
  return {
    tabs: toMenuItems(reply.items?.tabitem, textOf(opened)),
    subtabs: toMenuItems(reply.tabs?.items?.tabitem, textOf(reply.tabs?.tableaddress)),
    list: rows.map((row) => ({
      ...row,
      ...(online !== undefined && { online }),
      arg1,
      arg2,
      arg3: arg3?.toString(),
      listdata: row.listdata ?? cachedDevices.get(cacheKey(row.devicetype)) ?? pageOptions,
    })),
    multipage: textOf(reply.multipage) || '0',
    groupnames: toNames(reply.groupnames),
    subgroupnames: toNames(reply.subgroupnames),
  }
}

/** The rows as they are now or, when they cannot be read, as they were. */
export function fetchConfigurationListItems(
  key: ListKey,
  previousPage?: ConfigurationListPage,
): Promise<ConfigurationItem[]> {
  return fetchConfigurationList(key).then(
    ({ list }) => list,
    () => previousPage?.list ?? [],
  )
}

/** The part of a list's context that names its device. */
export function deviceContextOf(device: DeviceRecord | null | undefined) {
  const { stype, nodetype, node, arg1, arg2, arg3, bpidx, online } = device ?? {}
  return {
    bpidx: toCommandIndex(bpidx) ?? 0,
    stype,
    nodetype,
    node,
    arg1,
    arg2,
    arg3,
    online: online ? Number(online) : undefined,
  }
}

interface GroupNames {
  groupname?: OneOrMany<XmlValue>
}

interface PageReply {
  tableaddress?: OneOrMany<XmlValue>
  multipage?: XmlValue
  items?: { tabitem?: OneOrMany<XmlRecord>; l?: OneOrMany<XmlRecord> }
  tabs?: { tableaddress?: XmlValue; items?: { tabitem?: OneOrMany<XmlRecord> } }
  groupnames?: GroupNames
  subgroupnames?: GroupNames
  listgroup?: { listdata?: OneOrMany<XmlValue> }
}

/** The kinds of the device types 1 to 9. */
const DEVICE_TYPE_KINDS = [
  DeviceKind.T_EVAP,
  DeviceKind.T_RACK,
  DeviceKind.T_HVAC,
  DeviceKind.T_METER,
  DeviceKind.T_DRIVE,
  DeviceKind.T_FANS,
  DeviceKind.T_LIGHT,
  DeviceKind.T_LEAK,
  DeviceKind.T_CORE,
]

async function readDeviceTypeOptions(deviceType: string, [url, unit, , user]: ListKey) {
  const kind = DEVICE_TYPE_KINDS[Number(deviceType) - 1]
  if (kind === undefined) return []
  const { dt } = await readUnitDevices(url, unit, kind, user)
  return toListOptions(toArray(dt?.ld))
}

/** The types 250 to 255 are no devices: their rows take the options of the page. */
function deviceTypesOffered(rows: readonly ConfigurationItem[]): string[] {
  const types = rows.flatMap(({ devicetype, listdata }) =>
    devicetype && !listdata && !/^25[0-5]$/.test(devicetype) ? devicetype : [],
  )
  return [...new Set(types)]
}

/** A name is chosen by its position, so an empty one keeps its place. */
function toNames(names: GroupNames | undefined): string[] {
  return toArray(names?.groupname).map((name) => textOf(name) ?? '')
}
