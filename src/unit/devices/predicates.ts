import type { DeviceRecord } from './deviceRecord'
import { ComboCode, NodeType, SType, StrType } from './enumerations'

export const isCondenser = hasType(StrType.STR_TYPE_COND)
export const isHpControl = hasType(StrType.STR_TYPE_HPCO)
export const isReceiverControl = hasType(StrType.STR_TYPE_RECE)
export const isHeatReclaim = hasType(StrType.STR_TYPE_HEAR)
export const isTapWater = hasType(StrType.STR_TYPE_HTWA)
export const isDrive = hasType(StrType.STR_TYPE_DRIVE)
export const isLighting = hasType(StrType.STR_TYPE_LIGHTING)

export const isPack = isRackOf(StrType.STR_TYPE_PACK, SType.S_TYPE_PACK)
export const isRack = isRackOf(StrType.STR_TYPE_RACK, SType.S_TYPE_RACK)
export const isNoCompRack = isRackOf(StrType.STR_TYPE_NOCOMP, SType.S_TYPE_RACK)

export const isOiPoint = isPointOf(
  NodeType.NODETYPE_OI,
  StrType.STR_TYPE_OI,
  StrType.STR_TYPE_ALL_OI,
)
export const isRoPoint = isPointOf(
  NodeType.NODETYPE_RO,
  StrType.STR_TYPE_RO,
  StrType.STR_TYPE_RO_RH,
  StrType.STR_TYPE_ALL_RO,
)
export const isSiPoint = isPointOf(
  NodeType.NODETYPE_SI,
  StrType.STR_TYPE_SI,
  StrType.STR_TYPE_SI_RH,
  StrType.STR_TYPE_ALL_SI,
)
export const isVoPoint = isPointOf(
  NodeType.NODETYPE_VO,
  StrType.STR_TYPE_VO,
  StrType.STR_TYPE_ALL_VO,
)

export const isMiscIoType = hasType(
  StrType.STR_TYPE_MISC,
  StrType.STR_TYPE_LEAK,
  StrType.STR_TYPE_OI,
  StrType.STR_TYPE_RO,
  StrType.STR_TYPE_SI,
  StrType.STR_TYPE_VO,
  StrType.STR_TYPE_ALL_OI,
  StrType.STR_TYPE_ALL_RO,
  StrType.STR_TYPE_ALL_SI,
  StrType.STR_TYPE_ALL_VO,
)

/** A suction group. It has the `type` of its rack or pack; only `combo` tells them apart. */
export function isSuctionDevice(device: DeviceRecord): boolean {
  return hasSuctionType(device) && SUCTION_COMBOS.has(device.combo)
}

/** A rack or pack as a whole, not one of its suction groups. */
export function isRackGroup(device: DeviceRecord): boolean {
  return (isPack(device) || isRack(device) || isNoCompRack(device)) && !isSuctionDevice(device)
}

export const isRackPack = isRackGroup

export function hasSuctionItems({ items = [] }: { items?: readonly DeviceRecord[] }): boolean {
  return items.some(isSuctionDevice)
}

export function isSuctionWithDevices(
  device: DeviceRecord & { items?: readonly DeviceRecord[] },
): boolean {
  return isSuctionDevice(device) && hasSuctionItems(device)
}

export function isWbxDevice(device: DeviceRecord): boolean {
  return device.combo === ComboCode.COMBO_WBX
}

export function isLightingDevice(device: DeviceRecord): boolean {
  return isLighting(device) && Boolean(device.arg1 || device.arg2) && !isWbxDevice(device)
}

export function isLightingZone(device: DeviceRecord): boolean {
  const isZone = device.type === StrType.STR_TYPE_ZONE && device.nodetype === NodeType.NODETYPE_NA
  return isZone || isWbxDevice(device)
}

export function isEnergyMeter({ type, combo }: DeviceRecord): boolean {
  return type === StrType.STR_TYPE_METER && combo === ComboCode.COMBO_ENERGY
}

/** Driven by the unit's own inputs and outputs: it has no controller, and so no parameters. */
export function isIoOnlyDevice({ type, device_id }: DeviceRecord): boolean {
  return (type === StrType.STR_TYPE_EVAPIO || type === StrType.STR_TYPE_ECFAN) && !device_id
}

export type DeviceTest = (device: DeviceRecord) => boolean

export function hasType(...types: StrType[]): DeviceTest {
  const wanted = new Set<string | undefined>(types)
  return ({ type }) => wanted.has(type)
}

const hasSuctionType = hasType(
  StrType.STR_TYPE_PACK,
  StrType.STR_TYPE_RACK,
  StrType.STR_TYPE_NOCOMPSUCT,
)

const SUCTION_COMBOS = new Set<string | undefined>([
  ComboCode.COMBO_SUCTION,
  ComboCode.COMBO_SUCTALL,
  ComboCode.COMBO_MULTI_SUCTION,
  ComboCode.COMBO_SUCTION_RACK,
])

function isRackOf(type: StrType, stype: SType): DeviceTest {
  return (device) =>
    device.type === type && (device.stype === stype || device.combo === ComboCode.COMBO_RACK)
}

function isPointOf(nodetype: NodeType, ...types: StrType[]): DeviceTest {
  const hasPointType = hasType(...types)
  return (device) => device.nodetype === nodetype || hasPointType(device)
}
