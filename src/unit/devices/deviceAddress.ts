import { isSameAddress, type UnitRecord } from '../site/unitRecord'
import type { DeviceRecord } from './deviceRecord'

/** The attributes by which a command names a device. */
export function addressOf(device: DeviceRecord) {
  const { arg1, arg2, arg3, node, nodetype, stype, mod, point } = device
  const bpidx = toCommandIndex(device.bpidx) ?? 0
  return { arg1, arg2, arg3, bpidx, node, nodetype, stype, mod, point }
}

/** Records count `bpidx` from 1, commands from 0. Nothing for a device that has no index. */
export function toCommandIndex(bpidx: string | undefined): number | undefined {
  const index = Number.parseInt(bpidx ?? '', 10)
  return index > 0 ? index - 1 : undefined
}

export function findUnitByHost(
  units: readonly UnitRecord[] | null | undefined,
  device: Pick<DeviceRecord, 'host'> | null | undefined,
): UnitRecord | undefined {
  return units?.find((unit) => isSameAddress(unit.unit_addr, device?.host))
}
