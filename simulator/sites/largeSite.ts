/*
 * Builds big sites as plain records, to be started elsewhere. Names are numbered and the choices
 * come from `chance` with a seed, so the same seed gives the same devices and the same alarms on
 * them; only the alarm times move, being counted back from now. Devices and alarms are tied
 * together by name alone, so the case names are collected from the finished racks and handed on to
 * schedules and alarms.
 */
import { chance } from '../plant/chance'
import { clockOf, defrostsAt, EVERY_DAY } from '../plant/schedules'
import type { AlarmRecord, ScheduleRecord, SiteRecord, UnitRecord } from '../records'
import { HACCP_SOFTWARE, minutesAgo, numbered } from './shorthand'

const ALARMS_ON_A_UNIT = 125
/**
 * Spread over an alarm that is already called "High temperature", which is why the first kind
 * needs no name of its own.
 */
const ALARM_KINDS: Partial<AlarmRecord>[] = [
  { setting: 8, value: 9.4 },
  { name: 'Low temperature', setting: -3, value: -3.8, level: 'Severe', actionNumber: 2 },
  { name: 'Defrost time exceeded', level: 'Normal', actionNumber: 3 },
  { name: 'S4 sensor error', level: 'Severe', actionNumber: 2 },
]

/** For measuring: 4 units, 1,000 devices, 500 active alarms. Still, unless `live` is laid over it. */
export function largeSite(seed = 1): SiteRecord {
  // Keeps the units of different whole seeds apart: seed 1 gives its units 4 to 7, seed 2 gives 8
  // to 11.
  const unit = (name: string, place: number) => largeUnit(name, seed * 4 + place)
  return {
    storeName: 'Northfield Hypermarket',
    seed,
    units: [unit('North', 0), unit('East', 1), unit('South', 2), unit('West', 3)],
  }
}

/** For measuring: 60 small units, all alike. */
export function manyUnitSite(): SiteRecord {
  const unit = (place: number): UnitRecord => ({
    name: `Hall ${place + 1}`,
    security: 'migration',
    hvac: numbered('RTU', 2),
    sensors: numbered('Room sensor', 2),
  })
  const others = Array.from({ length: 59 }, (_, index) => unit(index + 1))
  // The first unit is written out because `units` must be a list with at least one member, which
  // `Array.from` alone does not prove to the type checker.
  return { storeName: 'Northfield Trade Fair', units: [unit(0), ...others] }
}

/** For measuring: one unit whose refrigeration list has 10,000 rows. */
export function longListSite(): SiteRecord {
  // Each rack brings 100 rows: itself, its condenser, its suction group and 97 cases. A hundred
  // racks make the 10,000.
  const racks = numbered('Rack', 100).map(({ name }) => ({
    name,
    condenser: { name: `${name} condenser` },
    suctionGroups: [{ name: `${name} suction`, cases: numbered(`${name} case`, 97) }],
  }))
  return { units: [{ name: 'Warehouse', security: 'migration', racks }] }
}

/** Gives the first unit's cases so many cleared alarms more, one every ten minutes up to now. */
export function withClearedAlarms(site: SiteRecord, count: number): SiteRecord {
  const [first, ...others] = site.units
  const groups = (first.racks ?? []).flatMap((rack) => rack.suctionGroups ?? [])
  const cases = groups.flatMap((group) => group.cases ?? [])
  // Kinds and cases are dealt out in turn, starting over at the end of each list. Without cases
  // the index is NaN and the device stays undefined, which makes it an alarm of the unit itself.
  // The oldest comes first: a count of 3 gives 30, 20 and 10 minutes ago.
  const cleared = Array.from(
    { length: count },
    (_, index): AlarmRecord => ({
      name: 'High temperature',
      ...ALARM_KINDS[index % ALARM_KINDS.length],
      device: cases[index % cases.length]?.name,
      state: 'cleared',
      occurredAt: minutesAgo((count - index) * 10),
    }),
  )
  // Copies the site and its first unit, so the record passed in keeps its own alarms.
  return {
    ...site,
    units: [{ ...first, alarms: [...(first.alarms ?? []), ...cleared] }, ...others],
  }
}

/** The lights have 35 periods: with a suction group's 23 names in each row, they fill pages. */
function largeSchedules(cases: string[]): ScheduleRecord[] {
  // Seven days with five periods each make the 35. A period lasts 170 minutes, as from 06:00 to
  // 08:50, leaving ten minutes dark before the next. `days` keeps one letter in its place and
  // blanks the others: Monday becomes "-M-----".
  const periods = [...EVERY_DAY].flatMap((day) =>
    [6, 9, 12, 15, 18].map((hour) => ({
      on: clockOf(hour * 60),
      off: clockOf(hour * 60 + 170),
      days: EVERY_DAY.replace(/./g, (letter) => (letter === day ? letter : '-')),
    })),
  )
  // Four starts a day, which `defrostStartsOf` spreads into 28 a week for each case.
  const defrosts = defrostsAt('01:30', '07:30', '13:30', '19:30')
  return [
    { name: 'Aisle lights', usage: 'Case Lights', cases, periods },
    { name: 'Defrost', usage: 'Defrost', cases, periods: defrosts },
  ]
}

/** 250 devices, 184 of them cases, and over 1,000 logged points. */
function largeUnit(name: string, seed: number): UnitRecord {
  const racks = ['A', 'B', 'C', 'D'].map((letter) => ({
    name: `${name} rack ${letter}`,
    condenser: { name: `${name} condenser ${letter}` },
    suctionGroups: [1, 2].map((group) => ({
      name: `${name} suction ${letter}${group}`,
      cases: numbered(`${name} ${letter}${group} case`, 23),
    })),
  }))
  const cases = racks.flatMap((rack) => rack.suctionGroups.flatMap((group) => group.cases))
  // The same seed and step pick the same item again. Alarms use even steps for the kind and odd
  // ones for the case, so the two draws differ: alarm 3 takes steps 6 and 7.
  const pick = <Item>(items: Item[], step: number) =>
    items[Math.floor(chance(seed, step) * items.length)]

  // The 250 are 4 racks, 4 condensers, 8 suction groups, 184 cases, 6 air units, 3 zones with 12
  // lights, and 29 single devices from meters to variable outputs. Changing one of these numbers
  // also changes the totals promised for the large site. The alarms lie 11 minutes apart, from
  // 1,375 minutes ago up to 11.
  return {
    name,
    software: HACCP_SOFTWARE,
    security: 'migration',
    racks,
    schedules: largeSchedules(cases.map((record) => record.name)),
    hvac: numbered(`${name} RTU`, 6),
    lightingZones: numbered(`${name} zone`, 3).map((zone) => ({
      ...zone,
      lights: numbered(`${zone.name} row`, 4),
    })),
    meters: numbered(`${name} meter`, 3),
    sensors: numbered(`${name} room sensor`, 10),
    inputs: numbered(`${name} door`, 7),
    relays: numbered(`${name} relay`, 7),
    variableOutputs: numbered(`${name} fan`, 2),
    alarms: Array.from({ length: ALARMS_ON_A_UNIT }, (_, index) => ({
      name: 'High temperature',
      ...pick(ALARM_KINDS, 2 * index),
      device: pick(cases, 2 * index + 1)?.name,
      occurredAt: minutesAgo((ALARMS_ON_A_UNIT - index) * 11),
    })),
  }
}
