// The schedules of the supermarket.
import { defrostsAt } from '../plant/schedules'
import type { HolidayRecord, Period, UnitRecord } from '../records'
import { addToSupermarket } from '../sites/shares'

/**
 * Switches off earlier on the clock than it switches on, so the period runs past midnight.
 */
const OVERNIGHT: Period = { on: '22:00', off: '06:00' }

const HOLIDAYS: HolidayRecord[] = [
  { name: 'Christmas Eve', start: '24/12', open: '08:00', close: '14:00' },
  { name: 'Christmas', start: '25/12', end: '26/12', open: '10:00', close: '12:00' },
  { name: "New Year's Day", start: '01/01', open: '12:00', close: '18:00' },
]

/**
 * The day texts have seven places from Sunday to Saturday, with a dash for a day left out: -MTWRFA
 * is all but Sunday. A zone not named here gets undefined periods and is answered as having none.
 */
const ZONE_PERIODS: Record<string, Period[]> = {
  'Sales floor': [
    { on: '-00:30', off: '+00:30', days: '-MTWRFA' },
    { on: '-00:15', off: '+00:15', days: 'S------' },
  ],
  Outside: [OVERNIGHT],
}

// Runs when the module is loaded, which is why a bare import of it is enough to give the
// supermarket its schedules.
addToSupermarket(({ units }) => {
  for (const unit of units) {
    // All units share this one array, so a change made in place for one would show in the others.
    unit.holidays = HOLIDAYS
    scheduleCases(unit)
    for (const zone of unit.lightingZones ?? []) zone.periods = ZONE_PERIODS[zone.name]
    for (const hvac of unit.hvac ?? []) {
      // Dehumidification stays undefined for every HVAC unit but one, and that absence is what the
      // answers report as None.
      hvac.setbacks = {
        cooling: [OVERNIGHT],
        heatReclaim: [{ on: '+00:30', off: '-01:00' }],
        auxiliaryHeat: [
          { on: '21:30', off: '05:00', days: '-MTWRF-' },
          { on: '21:00', off: '05:30', days: 'S-----A' },
        ],
        dehumidification: hvac.name === 'Bakery RTU' ? [{ on: '20:00', off: '03:30' }] : undefined,
      }
    }
  }
})

/** No defrost lies in the hour before the moment at which a still plant stands. */
function scheduleCases(unit: UnitRecord) {
  const all = [...(unit.racks ?? []), ...(unit.packs ?? [])]
    .flatMap((rack) => rack.suctionGroups ?? [])
    .flatMap((group) => group.cases ?? [])
  // A unit without cases gets no schedules list at all.
  if (all.length === 0) return
  // Cases without a model carry two defrosts a day themselves. The next step leaves them out of
  // the names, so the lists drawn from those names do not give them a second set.
  for (const record of all) if (record.withoutModel) record.ownDefrosts = ['02:00', '14:00']

  const names = all.filter(({ withoutModel }) => !withoutModel).map(({ name }) => name)
  const named = (pattern: RegExp) => names.filter((name) => pattern.test(name))
  const meat = named(/meat|poultry|fish|deli/i)
  const frozen = named(/frozen|freezer|ice cream/i)
  // Whatever is neither meat nor frozen counts as chilled, so each remaining case ends up in at
  // least one defrost group. A case with a new kind of name falls in here.
  const chilled = names.filter((name) => ![...meat, ...frozen].includes(name))
  // The space matters: Freezer room is left out, while a name that merely ends in the letters
  // "room" stays.
  const shopFloor = names.filter((name) => !name.endsWith(' room'))
  // biome-ignore format: a table reads best with one row to a line
  unit.schedules = [
    { name: 'Shop floor lights', usage: 'Case Lights', cases: shopFloor, periods: [{ on: '06:00', off: '22:00' }] },
    { name: 'Dairy night setback', usage: 'Night Setback', cases: named(/^Dairy/), periods: [OVERNIGHT] },
    { name: 'Deli Sunday', usage: 'Shutdown', cases: ['Deli counter'], periods: [{ on: '00:00', off: '23:59', days: 'S------' }] },
    { name: 'Defrost B', usage: 'Defrost', cases: meat, periods: defrostsAt('03:00', '09:00', '15:00', '21:00') },
    { name: 'Defrost A', usage: 'Defrost', cases: chilled, periods: defrostsAt('01:30', '07:30', '13:30', '19:30') },
    { name: 'Defrost C', usage: 'Defrost', cases: frozen, periods: defrostsAt('04:30', '10:30', '16:30', '22:30') },
  ]
}
