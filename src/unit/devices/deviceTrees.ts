/*
 * Builds the device tree of one equipment kind from a flat list of records. Each record is first
 * copied and given its parameters, then the kind decides the grouping: refrigeration has its own
 * module, lights go under zones, miscellaneous points under fixed groups, and the rest stay a flat
 * list. Leaves are made by `toDeviceOnlyGroups`, also inside the light and miscellaneous groups.
 * The two filters near the end work on devices or finished groups and drop points without an I/O
 * address.
 */
import { groupBy } from '@/lib/lists'
import { getDeviceParameters } from './details'
import { buildDeviceKey } from './deviceIds'
import type { DeviceNode, DeviceRecord } from './deviceRecord'
import type { DeviceTypeName } from './deviceTypes'
import { DeviceGroupType, UNASSIGNED_IO_ADDRESS } from './enumerations'
import {
  isEnergyMeter,
  isLightingDevice,
  isLightingZone,
  isOiPoint,
  isRoPoint,
  isSiPoint,
  isVoPoint,
  isWbxDevice,
} from './predicates'
import { groupRefrigDevices } from './refrigerationTree'

/** Turns the flat list that the units answer into the tree that the screens show. */
export function groupDevicesByType(
  deviceType: DeviceTypeName,
  records: readonly DeviceRecord[],
): DeviceNode[] {
  // The copy keeps the caller's records unchanged. Parameters are added before the grouping, so
  // every branch hands them on with the spread record.
  const devices = records.map((device) => ({ ...device, parameters: getDeviceParameters(device) }))
  switch (deviceType) {
    case 'refrig':
      return groupRefrigDevices(deviceType, devices)
    case 'lights':
      return groupLightingDevices(deviceType, devices)
    case 'meter':
      return toDeviceOnlyGroups(deviceType, devices.filter(isEnergyMeter))
    // The same predicate, negated, splits "misc" from "meter", so no record can appear under both.
    case 'misc':
      return groupMiscDevices(
        deviceType,
        devices.filter((device) => !isEnergyMeter(device)),
      )
    default:
      return toDeviceOnlyGroups(deviceType, devices)
  }
}

/**
 * `buildId` lets lights have shorter ids than the full device key.
 */
export function toDeviceOnlyGroups(
  deviceType: DeviceTypeName,
  devices: readonly DeviceRecord[],
  buildId = buildDeviceKey,
): DeviceNode[] {
  return devices.map((device) => ({
    ...device,
    id: buildId(device),
    groupType: DeviceGroupType.DEVICE_ONLY,
    deviceType,
    items: [],
  }))
}

/** The zones with their lights; where there are zones, a light of none is not shown. */
export function groupLightingDevices(
  deviceType: DeviceTypeName,
  devices: readonly DeviceRecord[],
): DeviceNode[] {
  const zones = devices.filter(isLightingZone)
  const lights = toDeviceOnlyGroups(deviceType, devices.filter(isLightingDevice), buildLightId)
  if (zones.length === 0) return lights

  const lightsByZone = groupBy(lights, getZoneKey)
  // A WBX device can share host and number with a real zone. It gets no lights, or they would be
  // listed twice, and the node type at the end of the id keeps the two apart, such as "0-1-255"
  // and "0-1-16".
  return zones.map((zone) => ({
    ...zone,
    id: `${getZoneKey(zone)}-${zone.nodetype}`,
    groupType: DeviceGroupType.GROUP_DEVICE,
    deviceType,
    items: isWbxDevice(zone) ? [] : (lightsByZone.get(getZoneKey(zone)) ?? []),
  }))
}

/** One group for each kind of I/O point that occurs, and a last one for all other devices. */
export function groupMiscDevices(
  deviceType: DeviceTypeName,
  devices: readonly DeviceRecord[],
): DeviceNode[] {
  // The first matching entry wins, so a device lands in one group even if several predicates hold
  // for it.
  const members = groupBy(devices, (device) => MISC_GROUPS.find(({ holds }) => holds(device))?.id)
  // Going through the constant and not the map keeps the groups in their fixed order, whatever
  // order the devices came in.
  return MISC_GROUPS.filter(({ id }) => members.has(id)).map(({ id, name, nameKey }) => ({
    id,
    name,
    nameKey,
    groupType: DeviceGroupType.GROUP_ONLY,
    deviceType,
    items: toDeviceOnlyGroups(deviceType, members.get(id) ?? []),
  }))
}

/** Leaves out the points that have been given no I/O address. */
export function filterAddressedDevices<Device extends Pick<DeviceRecord, 'addr'>>(
  devices: readonly Device[] | null | undefined,
): Device[] {
  // A device with no `addr` at all is kept; a missing list gives an empty one.
  return (devices ?? []).filter(({ addr }) => addr !== UNASSIGNED_IO_ADDRESS)
}

/**
 * Filters one level down. A group stays even when its last item goes, and the items of its items
 * are not looked at.
 */
export function removeInvalidGroupItems(groups: readonly DeviceNode[]): DeviceNode[] {
  return groups.map((group) =>
    group.items ? { ...group, items: filterAddressedDevices(group.items) } : group,
  )
}

/**
 * "other" accepts everything and so must stay last; any entry after it would remain empty.
 */
const MISC_GROUPS = [
  { id: 'relays', name: 'Relays', nameKey: 't3166', holds: isRoPoint },
  { id: 'sensors', name: 'Sensors', nameKey: 't3165', holds: isSiPoint },
  { id: 'inputs', name: 'Inputs', nameKey: 't3167', holds: isOiPoint },
  { id: 'variable-outputs', name: 'Variable outputs', nameKey: 't3168', holds: isVoPoint },
  { id: 'other', name: 'Other', nameKey: 't144', holds: () => true },
]

/**
 * The host is part of the key because units number their zones independently. The dash keeps host
 * "1" with zone "11" apart from host "11" with zone "1".
 */
function getZoneKey({ host, arg1 }: DeviceRecord): string {
  return [host, arg1].join('-')
}

function buildLightId(light: DeviceRecord): string {
  return light.arg2 ? `${getZoneKey(light)}-${light.arg2}` : getZoneKey(light)
}
