import type { DeviceRecord } from './deviceRecord'

/** Identifies a device within its site. Keys stand in page addresses and in stored views. */
export type DeviceKey = string

export function buildDeviceKey(device: DeviceRecord): DeviceKey {
  const { host, nodetype, node, stype, bpidx, mod, point, arg1, arg2, arg3 } = device
  const position = arg1 ? [arg1, arg2 || 0, (arg2 && arg3) || 0] : []
  return [host, nodetype, node, stype || 0, bpidx || 0, mod, point, ...position].join('-')
}

/** Identifies a rack or pack within its site. */
export function buildDeviceId({ host, rack_id, arg1, arg2, arg3 }: DeviceRecord): string {
  return (rack_id ? [host, rack_id] : [host, arg1, arg2, arg3]).join('-')
}

/** The `equipmentId` of the equipment pages. */
export function buildEquipmentId(deviceId: string, deviceType: string): string {
  return `${deviceType}_${deviceId}`
}

export function parseEquipmentId(equipmentId = ''): {
  deviceType: string
  deviceId: string | undefined
} {
  const [deviceType = '', deviceId] = equipmentId.split('_')
  return { deviceType, deviceId }
}
