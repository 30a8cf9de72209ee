/*
 * Turns the `combo` of a menu into the devices to choose from. `fetchDevicesByCombo` picks the
 * device kind, reads that list from the unit and passes it through the selection that
 * `COMBO_LISTS` holds for the combo. Two combos take their own way in reading: the lighting one is
 * narrowed beforehand, and the generic one joins several lists. A combo without a row in the table
 * ends with an empty list, so a new one needs its row there.
 */
import type { LoginUser } from '../session/user'
import type { UnitRecord } from '../site/unitRecord'
import { getDevices, readUnitDevices } from './deviceLists'
import type { DeviceRecord } from './deviceRecord'
import { ComboCode, DeviceKind, NodeType, SType, StrType } from './enumerations'
import {
  type DeviceTest,
  hasType,
  isCondenser,
  isRackGroup,
  isSuctionDevice,
  isWbxDevice,
} from './predicates'

// A configuration menu names with its `combo` the devices that its selector offers.

/** Whether the menu has devices that must be read from the unit. */
export function hasComboList(combo: string | null | undefined, stype?: string | null): boolean {
  if (!combo || combo === ComboCode.COMBO_UNITS) return false
  // `COMBO_NONE` counts only with an `stype` from `PLANT_FUNCTIONS`: true with `S_TYPE_HPCO`,
  // false with null. Any other combo gives true, even one that `COMBO_LISTS` lacks.
  return combo !== ComboCode.COMBO_NONE || PLANT_FUNCTIONS.has(stype)
}

export async function fetchDevicesByCombo([url, unit, combo, stype, user]: readonly [
  url: string,
  unit: UnitRecord,
  combo: string,
  stype: string | null | undefined,
  user: LoginUser | null,
]): Promise<DeviceRecord[]> {
  const read = async (kind: DeviceKind) => getDevices(await readUnitDevices(url, unit, kind, user))
  const readWbxDevices = async () => (await read(DeviceKind.LIGHTS)).filter(isWbxDevice)

  // Narrowing comes before numbering, so `comboindex` counts only the devices that pass
  // `isWbxDevice`.
  if (combo === ComboCode.COMBO_WBX) return filterDevicesByCombo(combo, await readWbxDevices())
  if (combo === ComboCode.COMBO_GENERIC) {
    const kinds = [DeviceKind.REFRIG, DeviceKind.HVAC, DeviceKind.MISC]
    // The four lists are read side by side but joined in fixed order: refrigeration, HVAC,
    // miscellaneous, lighting. If one read fails, the whole call fails, so a partial list is never
    // given.
    const lists = await Promise.all([...kinds.map(read), readWbxDevices()])
    return filterDevicesByCombo(combo, lists.flat())
  }
  const plantFunction = combo === ComboCode.COMBO_NONE ? PLANT_FUNCTIONS.get(stype) : undefined
  return filterDevicesByCombo(combo, await read(plantFunction ?? comboToDeviceKind(combo)))
}

export function comboToDeviceKind(combo: string): DeviceKind {
  // An unknown combo is read as refrigeration, though `filterDevicesByCombo` then keeps nothing of
  // it.
  return COMBO_LISTS.get(combo)?.kind ?? DeviceKind.REFRIG
}

function filterDevicesByCombo(combo: string, devices: DeviceRecord[]): DeviceRecord[] {
  return COMBO_LISTS.get(combo)?.select?.(devices) ?? []
}

/**
 * A selection may filter, number or replace the devices that it gets.
 */
type Selection = (devices: DeviceRecord[]) => DeviceRecord[]

const PLANT_FUNCTIONS = new Map<string | null | undefined, DeviceKind>([
  [SType.S_TYPE_HPCO, DeviceKind.HPCO],
  [SType.S_TYPE_RECE, DeviceKind.RECE],
  [SType.S_TYPE_HEAR, DeviceKind.HEAR],
  [SType.S_TYPE_HTWA, DeviceKind.HTWA],
])

/**
 * This and `cases` must stand before `COMBO_LISTS`, which uses their values as soon as the module
 * loads. The function declarations further down can be used there regardless of their place.
 */
const all: Selection = (devices) => devices
/**
 * Shared by `COMBO_CIRCUIT` and `COMBO_EVAPS`, so a change here affects both.
 */
const cases = where(hasType(StrType.STR_TYPE_EVAP, StrType.STR_TYPE_EVAPIO))

/** Which device list a combo is read from, and what it keeps of it: without `select`, nothing. */
const COMBO_LISTS = new Map<string, { kind: DeviceKind; select?: Selection }>([
  [ComboCode.COMBO_COND, { kind: DeviceKind.REFRIG, select: where(isUsedCondenser) }],
  [ComboCode.COMBO_RACK, { kind: DeviceKind.REFRIG, select: where(isRackButNoPack) }],
  [ComboCode.COMBO_RACKONLY, { kind: DeviceKind.REFRIG, select: where(isPlainRack) }],
  [ComboCode.COMBO_SUCTION, { kind: DeviceKind.REFRIG, select: where(isSuctionDevice) }],
  [ComboCode.COMBO_SUCTALL, { kind: DeviceKind.REFRIG, select: where(isSuctionDevice) }],
  [ComboCode.COMBO_MULTI_SUCTION, { kind: DeviceKind.REFRIG, select: where(isRackGroup) }],
  [ComboCode.COMBO_CIRCUIT, { kind: DeviceKind.REFRIG, select: cases }],
  [ComboCode.COMBO_EVAPS, { kind: DeviceKind.REFRIG, select: cases }],
  [ComboCode.COMBO_DRIVES, { kind: DeviceKind.REFRIG, select: numbered(StrType.STR_TYPE_DRIVE) }],
  [ComboCode.COMBO_SENS, { kind: DeviceKind.REFRIG, select: listSensitivityLevels }],
  [ComboCode.COMBO_VITALIS, { kind: DeviceKind.VITALIS, select: where(isVitalis) }],
  [ComboCode.COMBO_HVAC, { kind: DeviceKind.HVAC, select: numbered(StrType.STR_TYPE_HVAC) }],
  [ComboCode.COMBO_LIGHTS, { kind: DeviceKind.LIGHTS, select: numberZones }],
  [ComboCode.COMBO_WBX, { kind: DeviceKind.LIGHTS, select: numbered(StrType.STR_TYPE_LIGHTING) }],
  [ComboCode.COMBO_PANELS, { kind: DeviceKind.PANEL, select: numbered(StrType.STR_TYPE_PANEL) }],
  [ComboCode.COMBO_SCHEDS, { kind: DeviceKind.SCHED, select: numbered(StrType.STR_TYPE_SCHED) }],
  [ComboCode.COMBO_ENERGY, { kind: DeviceKind.METER, select: numbered(StrType.STR_TYPE_METER) }],
  [ComboCode.COMBO_WQT, { kind: DeviceKind.WQT, select: numbered(StrType.STR_TYPE_WQT) }],
  [ComboCode.COMBO_GENERIC, { kind: DeviceKind.GENERIC, select: where(isGenericDevice) }],
  [ComboCode.COMBO_LEAK, { kind: DeviceKind.LEAK, select: numbered(StrType.STR_TYPE_LEAK) }],
  [
    ComboCode.COMBO_OVERRIDES,
    { kind: DeviceKind.OVERRIDES, select: numbered(StrType.STR_TYPE_OVERRIDE) },
  ],
  [ComboCode.COMBO_FANS, { kind: DeviceKind.FANS, select: numbered(StrType.STR_TYPE_ECFAN) }],
  [ComboCode.COMBO_CALCS, { kind: DeviceKind.CALC, select: numbered(StrType.STR_TYPE_CALPT) }],
  [ComboCode.COMBO_MIS_OI, { kind: DeviceKind.MISC, select: numbered(StrType.STR_TYPE_OI) }],
  [ComboCode.COMBO_MIS_RO, { kind: DeviceKind.MISC, select: numbered(StrType.STR_TYPE_RO) }],
  [ComboCode.COMBO_MIS_SI, { kind: DeviceKind.MISC, select: numbered(StrType.STR_TYPE_SI) }],
  [ComboCode.COMBO_MIS_VO, { kind: DeviceKind.MISC, select: numbered(StrType.STR_TYPE_VO) }],
  [ComboCode.COMBO_IO_TYPES, { kind: DeviceKind.MISC }],
  [ComboCode.COMBO_MISC, { kind: DeviceKind.MISC }],
  [ComboCode.COMBO_OI, { kind: DeviceKind.OI, select: all }],
  [ComboCode.COMBO_RO, { kind: DeviceKind.RO, select: all }],
  [ComboCode.COMBO_SI, { kind: DeviceKind.SI, select: all }],
  [ComboCode.COMBO_VO, { kind: DeviceKind.VO, select: all }],
])

function where(holds: DeviceTest): Selection {
  // Keeps order and the records themselves, and adds no `comboindex`.
  return (devices) => devices.filter(holds)
}

/**
 * Numbers after filtering, from 0, so the index is the place among devices of this type and not in
 * the unit's list: evaporator, drive, evaporator, drive gives the drives 0 and 1. The records are
 * copied, and the ones read stay unchanged.
 */
function numbered(type: StrType): Selection {
  return (devices) =>
    devices.filter(hasType(type)).map((device, comboindex) => ({ ...device, comboindex }))
}

function numberZones(devices: DeviceRecord[]): DeviceRecord[] {
  const zones = numbered(StrType.STR_TYPE_ZONE)(devices)
  // A zone carries its number twice, under the general name and under one of its own.
  return zones.map((zone) => ({ ...zone, comboindex_light: zone.comboindex }))
}

/** The levels are no devices of the unit, but its menus address them as if they were. */
function listSensitivityLevels(): DeviceRecord[] {
  // Ignores the devices read and makes ten entries, from "Level 1" with `arg1` '1' to "Level 10"
  // with '10'. Only these two fields tell them apart, as the address is the same in all.
  return Array.from({ length: 10 }, (_, index) => ({
    name: `Level ${index + 1}`,
    arg1: String(index + 1),
    arg2: '1',
    combo: ComboCode.COMBO_SENS,
    nodetype: NodeType.NODETYPE_NA,
    node: '0',
    bpidx: '1',
  }))
}

function isUsedCondenser(device: DeviceRecord): boolean {
  // Only an explicit '0' rules a condenser out. One without the field counts as used.
  return isCondenser(device) && device.combo === ComboCode.COMBO_COND && device.condenser !== '0'
}

function isRackButNoPack(device: DeviceRecord): boolean {
  // `COMBO_MULTI_SUCTION` uses `isRackGroup` alone and so keeps the packs that are dropped here.
  return isRackGroup(device) && device.stype !== SType.S_TYPE_PACK
}

function isPlainRack({ type, combo }: DeviceRecord): boolean {
  return type === StrType.STR_TYPE_RACK && combo === ComboCode.COMBO_RACK
}

function isVitalis({ type, combo }: DeviceRecord): boolean {
  return type === StrType.STR_TYPE_VITALIS && combo === ComboCode.COMBO_VITALIS
}

/**
 * Being a constant below `COMBO_LISTS`, this may be used only inside a function that runs later.
 * Naming it directly in the table would throw while the module loads.
 */
const hasGenericType = hasType(
  StrType.STR_TYPE_PACK,
  StrType.STR_TYPE_EVAP,
  StrType.STR_TYPE_DRIVEPACK,
  StrType.STR_TYPE_DRIVE,
  StrType.STR_TYPE_LEAK,
  StrType.STR_TYPE_ECFAN,
  StrType.STR_TYPE_LIGHTING,
)

function isGenericDevice(device: DeviceRecord): boolean {
  // HVAC is left out of `hasGenericType` because its type alone is not enough: the node type must
  // be generic too.
  const isGenericHvac =
    device.type === StrType.STR_TYPE_HVAC && device.nodetype === NodeType.NODETYPE_GN
  // The suction test applies to both branches: a pack with `suction` '1' is dropped, one with '0'
  // or without the field stays.
  return (hasGenericType(device) || isGenericHvac) && device.suction !== '1'
}
