/*
 * Ties the equipment kinds that the screens offer to the numeric kinds used in reads and to the
 * counters in a unit's record. `DEVICE_TYPES` is looked up by name and gives the label, the read
 * kind and the counters; `COUNTERS_BY_KIND` is looked up by read kind and covers more kinds. Both
 * lead to `countsAny`, which decides whether a unit has such devices.
 */
import type { DeviceCounter, UnitRecord } from '../site/unitRecord'
import { DeviceKind } from './enumerations'

/** The kinds of equipment that the screens offer, in the order in which they show them. */
export const DEVICE_TYPE_NAMES = ['refrig', 'hvac', 'lights', 'meter', 'misc'] as const

/**
 * Derived from the list, so a new name there makes the compiler ask for its entry in
 * `DEVICE_TYPES`.
 */
export type DeviceTypeName = (typeof DEVICE_TYPE_NAMES)[number]

export function isDeviceTypeName(name: unknown): name is DeviceTypeName {
  return DEVICE_TYPE_NAMES.some((known) => known === name)
}

/**
 * A missing or unknown name gets the label of "misc", whereas `toDeviceGroup` answers undefined
 * for it.
 */
export function getDeviceTypeLabelKey(name: string | undefined): string {
  return DEVICE_TYPES[isDeviceTypeName(name) ? name : 'misc'].labelKey
}

/**
 * The first overload spares callers with a checked name the test for undefined.
 */
export function toDeviceGroup(name: DeviceTypeName): DeviceKind
export function toDeviceGroup(name: string | undefined): DeviceKind | undefined
export function toDeviceGroup(name: string | undefined) {
  return isDeviceTypeName(name) ? DEVICE_TYPES[name].kind : undefined
}

/**
 * Filters the constant list and not the units, so the order is fixed and a kind found on several
 * units comes once.
 */
export function getDeviceTypesPresent(units: readonly UnitRecord[]): DeviceTypeName[] {
  return DEVICE_TYPE_NAMES.filter((name) =>
    units.some((unit) => countsAny(unit, DEVICE_TYPES[name].counters)),
  )
}

/** The units worth asking for a kind. For a kind that no unit counts, that is all of them. */
export function filterUnitsWithDevices(
  units: readonly UnitRecord[],
  kind: DeviceKind,
): UnitRecord[] {
  // Kinds such as `PANEL` have no entry, and the missing list lets every unit through.
  const counters = COUNTERS_BY_KIND[kind]
  return units.filter((unit) => !counters || countsAny(unit, counters))
}

/**
 * Shared by both tables, so that the offer of "misc" and the choice of units to ask rest on the
 * same counters.
 */
const MISC_COUNTERS: DeviceCounter[] = [
  'rail',
  'miscro',
  'miscsi',
  'miscoi',
  'miscvo',
  'leaks',
  'ovrs',
  'ecfans',
  'monitoring',
  'drives',
]

const DEVICE_TYPES: Record<
  DeviceTypeName,
  { kind: DeviceKind; labelKey: string; counters: DeviceCounter[] }
> = {
  refrig: { kind: DeviceKind.REFRIG, labelKey: 't150', counters: ['refrig'] },
  hvac: { kind: DeviceKind.HVAC, labelKey: 't87', counters: ['hvac'] },
  lights: { kind: DeviceKind.LIGHTS, labelKey: 't109', counters: ['lights'] },
  meter: { kind: DeviceKind.METER, labelKey: 't374', counters: ['meters'] },
  misc: {
    kind: DeviceKind.MISC,
    labelKey: 't212',
    counters: MISC_COUNTERS,
  },
}

/**
 * Suction groups have no counter of their own here and go by that of refrigeration.
 */
const COUNTERS_BY_KIND: Partial<Record<DeviceKind, DeviceCounter[]>> = {
  [DeviceKind.REFRIG]: ['refrig'],
  [DeviceKind.SUCTION]: ['refrig'],
  [DeviceKind.HVAC]: ['hvac'],
  [DeviceKind.LIGHTS]: ['lights'],
  [DeviceKind.MISC]: MISC_COUNTERS,
  [DeviceKind.OI]: ['oi'],
  [DeviceKind.RO]: ['ro'],
  [DeviceKind.SI]: ['si'],
  [DeviceKind.VO]: ['vo'],
  [DeviceKind.SCHED]: ['scheds'],
  [DeviceKind.WQT]: ['wqts'],
  [DeviceKind.CALC]: ['calcs'],
  [DeviceKind.LEAK]: ['leaks'],
  [DeviceKind.METER]: ['meters'],
  [DeviceKind.DRIVE]: ['drives'],
  [DeviceKind.OVERRIDES]: ['ovrs'],
  [DeviceKind.FANS]: ['ecfans'],
}

/**
 * One positive counter is enough. A missing counter or a text such as "n/a" parses to NaN, which
 * is not above 0 and so counts as none.
 */
function countsAny(unit: UnitRecord, counters: readonly DeviceCounter[]): boolean {
  return counters.some((counter) => Number.parseInt(unit[counter] ?? '', 10) > 0)
}
