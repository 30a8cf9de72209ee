import { buildDeviceKey } from '../devices/deviceIds'
import type { DeviceRecord } from '../devices/deviceRecord'
import { ConfigurationMenuId } from './menuIds'

/**
 * The device that a menu's lists are bound to: of those chosen before (the latest first) the first
 * that the menu offers, else the menu's first.
 */
export function chooseDevice(
  menuId: string,
  offered: readonly DeviceRecord[],
  chosenBefore: readonly DeviceRecord[],
): DeviceRecord | undefined {
  const [again] = chosenBefore.flatMap((chosen) => findAgain(offered, chosen) ?? [])
  const suctionIndex = isSuctionMenu(menuId) ? Number(chosenBefore[0]?.comboindex) - 1 : Number.NaN
  return again ?? offered[suctionIndex] ?? offered[0]
}

/** These menus start at their first device on every tab. */
export function forgetsDevice(menuId: string): boolean {
  return [ConfigurationMenuId.CONDENSER, ConfigurationMenuId.MISC].some((id) => menuId.includes(id))
}

/** Records hold live values, so they are compared by their place alone. */
export function isSameDevice(a: DeviceRecord, b: DeviceRecord | undefined): boolean {
  if (!b || buildDeviceKey(a) !== buildDeviceKey(b)) return false
  // Points that have no address yet differ only in their position.
  return Object.is(Number(a.comboindex), Number(b.comboindex))
}

export function findAgain(offered: readonly DeviceRecord[], chosen: DeviceRecord) {
  const { host, type, comboindex } = chosen
  const key = buildDeviceKey(chosen)
  return (
    offered.find((device) => isSameDevice(device, chosen)) ??
    offered.find((device) => buildDeviceKey(device) === key) ??
    // A point whose address was just changed has a new key, and its old position.
    offered.find(
      (device) =>
        device.host === host &&
        device.type === type &&
        Number(device.comboindex) === Number(comboindex),
    )
  )
}

function isSuctionMenu(menuId: string): boolean {
  return (
    menuId.includes(ConfigurationMenuId.REFRIG_SUCTION) &&
    menuId !== ConfigurationMenuId.COMPRESSOR_SENSITIVITY
  )
}
