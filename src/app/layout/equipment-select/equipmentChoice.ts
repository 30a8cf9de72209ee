import type { DeviceNode } from '@/unit/devices/deviceRecord'
import { DeviceGroupType } from '@/unit/devices/enumerations'

/** What the selector knows of a device. Values are left out, so that polls do not change it. */
export interface EquipmentRow extends Pick<DeviceNode, 'id' | 'name' | 'deviceType'> {
  /** The names from the top of the tree down to the device. */
  fullName: string
  /** A heading of the tree, without a page of its own. */
  isGroupOnly: boolean
  items: EquipmentRow[]
}

export function toEquipmentRows(nodes: readonly DeviceNode[], parentName = ''): EquipmentRow[] {
  return nodes.map(({ id, name = '', deviceType, groupType, items = [] }) => {
    const fullName = parentName ? `${parentName} / ${name}` : name
    const isGroupOnly = groupType === DeviceGroupType.GROUP_ONLY
    return { id, name, deviceType, fullName, isGroupOnly, items: toEquipmentRows(items, fullName) }
  })
}

/** An id that is not in the list is tried again with "1" as its last part but one. */
export function findRouteDevice<Row extends { id: string }>(
  rows: readonly Row[],
  equipmentId: string,
): { row: Row | undefined; isFallback: boolean } {
  const id = equipmentId.slice(equipmentId.indexOf('_') + 1)
  const exact = rows.find((row) => row.id === id)
  if (exact) return { row: exact, isFallback: false }

  const fallbackId = id.replace(/[^-]*(?=-[^-]*$)/, '1')
  return { row: rows.find((row) => row.id === fallbackId), isFallback: true }
}

/** The chosen row; for a heading, the next device in the direction of travel, around the ends. */
export function skipGroupOnlyRows<Row extends { isGroupOnly: boolean }>(
  rows: readonly Row[],
  current: number,
  chosen: number,
): Row | undefined {
  const last = rows.length - 1
  const hasWrapped = Math.abs(chosen - current) === last
  const isForward = hasWrapped ? chosen < current : chosen > current
  const others = [...rows.slice(chosen + 1), ...rows.slice(0, chosen)]
  const candidates = [rows[chosen], ...(isForward ? others : others.reverse())]
  return candidates.find((row) => row && !row.isGroupOnly)
}
