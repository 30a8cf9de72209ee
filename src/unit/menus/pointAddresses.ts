import { getDevices, readUnitDevices } from '../devices/deviceLists'
import type { DeviceRecord } from '../devices/deviceRecord'
import { DeviceKind, StrType } from '../devices/enumerations'
import type { LoginUser } from '../session/user'
import type { UnitRecord } from '../site/unitRecord'
import { getUnitUrl } from '../site/unitUrls'
import type { ConfigurationItem } from './listItem'
import { NetworkNodeType } from './networkPoints'

type PointAddress = Pick<DeviceRecord, 'node' | 'mod' | 'point'>

/** Where the device is now, after its address was changed. Null when that cannot be found out. */
export async function findMiscPointAddress(
  url: string,
  unit: UnitRecord,
  user: LoginUser | null,
  { type, comboindex }: DeviceRecord,
): Promise<PointAddress | null> {
  try {
    const reply = await readUnitDevices(getUnitUrl(url, unit), unit, DeviceKind.MISC, user)
    // A unit gives the index as text, the combo lists as a number. NaN matches no device.
    const index = Number.parseInt(String(comboindex), 10)
    const found = getDevices(reply).find(
      (device) => device.type === type && Number.parseInt(String(device.comboindex), 10) === index,
    )
    return found ? { node: found.node, mod: found.mod, point: found.point } : null
  } catch {
    return null
  }
}

/** The address of the row's point, as the device lists give it. */
export function getPointAddress({ iotype, node, mod, point }: ConfigurationItem): PointAddress {
  if (iotype === NetworkNodeType.NODE_TYPE_CTRL) return { node, mod: '10', point }
  return { node, mod: iotype === NetworkNodeType.NODE_TYPE_RCO ? mod : '0', point }
}

const ALL_POINT_TYPES: readonly (string | undefined)[] = [
  StrType.STR_TYPE_ALL_RO,
  StrType.STR_TYPE_ALL_OI,
  StrType.STR_TYPE_ALL_SI,
  StrType.STR_TYPE_ALL_VO,
]

export function listHasAllPointTypes(devices: readonly DeviceRecord[]): boolean {
  return devices.some(({ type }) => ALL_POINT_TYPES.includes(type))
}

export function isNetworkPointsMenu(menuId: string): boolean {
  return menuId.split('-')[0] === '20071'
}
