import { foldCompressorParameters } from './details'
import { buildDeviceId, buildDeviceKey } from './deviceIds'
import type { DeviceNode, DeviceRecord } from './deviceRecord'
import type { DeviceTypeName } from './deviceTypes'
import { ComboCode, DeviceGroupType, NodeType, SType, StrType } from './enumerations'
import { hasType, isRackGroup, isSuctionDevice } from './predicates'

/** Racks and packs, holding their condensers and suction groups, which hold their cases. */
export function groupRefrigDevices(
  deviceType: DeviceTypeName,
  devices: readonly DeviceRecord[],
): DeviceNode[] {
  return buildSuctionGroupTree(deviceType, devices, groupSuctionDevices(deviceType, devices))
}

/**
 * The suction groups with their cases, and the other devices that stand between them.
 *
 * No field ties a case to its group. The unit lists a rack, then its condenser, then each suction
 * group followed by its cases, so only the order tells, and each group's walk goes on where the
 * last one stopped.
 */
export function groupSuctionDevices(
  deviceType: DeviceTypeName,
  devices: readonly DeviceRecord[],
): DeviceNode[] {
  const toNode = (device: DeviceRecord, groupType: DeviceGroupType): DeviceNode => ({
    ...device,
    id: buildDeviceKey(device),
    groupType,
    deviceType,
  })
  const scanned: DeviceNode[] = []
  let position = 1

  for (const [groupIndex, group] of devices.entries()) {
    if (!isSuctionDevice(group)) continue
    const items: DeviceNode[] = []

    for (let index = position, device = devices[index]; device; device = devices[++index]) {
      const isRackRecord = device.combo === ComboCode.COMBO_RACK
      if (isRackRecord && index < groupIndex) {
        // The rack before this one has no suction group: what was gathered is its own.
        scanned.push(...items.splice(0))
      } else if (isRackRecord || (isSuctionDevice(device) && !isSameGroup(device, group))) {
        position = index + 1
        break
      } else if (device.host === group.host && canBeMember(device)) {
        if (device.arg2) items.push(toNode(device, DeviceGroupType.DEVICE_ONLY))
        else scanned.push(toNode(device, DeviceGroupType.GROUP_DEVICE))
      }
    }
    scanned.push({
      ...toNode(foldCompressorParameters(group), DeviceGroupType.GROUP_DEVICE),
      items,
    })
  }
  return scanned
}

/** Puts the result of `groupSuctionDevices` under the racks. A group without a rack is a root. */
export function buildSuctionGroupTree(
  deviceType: DeviceTypeName,
  devices: readonly DeviceRecord[],
  scanned: readonly DeviceNode[],
): DeviceNode[] {
  const racks = devices.filter(isRackGroup)
  const isLoneSuctionGroup = (device: DeviceRecord) =>
    isSuctionDevice(device) && !racks.some((rack) => belongsTo(device, rack))

  return devices
    .filter((device) => (isRackGroup(device) || isLoneSuctionGroup(device)) && canBeRoot(device))
    .map((root) => ({
      ...root,
      id: buildDeviceId(root),
      groupType: DeviceGroupType.GROUP_DEVICE,
      deviceType,
      items: scanned
        .filter((node) => node.host === root.host && belongsTo(node, root))
        .map((node) => ({ ...node, items: node.items ?? [] })),
    }))
}

export function findParentRack<Rack extends DeviceRecord>(
  device: DeviceRecord,
  racks: readonly Rack[],
): Rack | undefined {
  return racks.find((rack) => rack.host === device.host && belongsTo(device, rack))
}

function belongsTo(device: DeviceRecord, parent: DeviceRecord): boolean {
  if (device.host === parent.host && device.arg2 === parent.arg1 && device.unit === parent.unit) {
    return true
  }
  return !device.arg2 && device.stype !== SType.S_TYPE_EVAP && device.arg1 === parent.arg1
}

function isSameGroup(a: DeviceRecord, b: DeviceRecord): boolean {
  return a.name === b.name && a.arg1 === b.arg1 && a.type === b.type && a.host === b.host
}

const hasRackType = hasType(StrType.STR_TYPE_PACK, StrType.STR_TYPE_RACK)

function canBeMember(device: DeviceRecord): boolean {
  return !hasRackType(device) && !isSuctionDevice(device)
}

function canBeRoot({ stype, nodetype }: DeviceRecord): boolean {
  switch (stype) {
    case SType.S_TYPE_RACK:
    case SType.S_TYPE_MULTISUCTION_PACK:
    case SType.S_TYPE_NOCOMP_SUCTION:
      return true
    case SType.S_TYPE_PACK:
    case SType.S_TYPE_NOCOMP_PACK:
      return nodetype === NodeType.NODETYPE_NA
    default:
      return false
  }
}
