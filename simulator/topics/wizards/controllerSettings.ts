// What the copy wizard can read and change in a controller. Each is a row that keeps its own value.
import { byNumber, type GroupRow, type ParameterRow } from '@/catalogue/rows'
import type { Device } from '../../plant/layOutDevices'
import { deviceIdOf, MODELS } from '../../plant/models'
import { catalogueTable } from '../../plant/parameterList'
import type { Unit } from '../../state'
import { setpointRows } from '../menus/deviceRows'
import { KINDS } from '../menus/kinds'
import { float, integer, type Row, select } from '../menus/rows'
import { requireOnline } from './network'

/**
 * An alarm's level is the index in this list, so the order carries meaning: 0 is off, and 2 is
 * "Normal".
 */
export const LEVELS = ['Disabled', 'Log only', 'Normal', 'Severe', 'Critical']
const INTERVALS = ['Off', '30 s', '2 min', '10 min', '1 h']
const OFF_ON = ['Off', 'On']
const FILLERS_IN_A_GROUP = 50

/** By their level when delivered. */
// biome-ignore format: a table reads best with one row to a line
const ALARMS: Record<string, number> = {
  'High temperature': 4, 'Low temperature': 3, 'Controller offline': 4, 'Door open too long': 2,
  'Defrost time exceeded': 2, 'S3 sensor error': 3, 'S4 sensor error': 3, 'Main switch off': 1,
  'Fan fault': 2, 'Clock not set': 0, 'Manual control': 1, 'Digital input': 0,
}

const HVAC_PARAMETERS: Record<string, Row<number>[]> = {
  Temperature: [
    float('Neutral zone', 1.5, { min: 0.5, max: 5, units: 'K' }),
    integer('Night offset', 4, { max: 10, units: 'K' }),
  ],
  Fan: [
    select('Fan mode', ['Auto', 'Continuous']),
    integer('Fan run-on', 90, { max: 600, units: 's' }),
  ],
}

/**
 * Read from the catalogue on first use and then shared by all units. The rows are templates:
 * keptIn copies them, so no controller's value ends up in here.
 */
let caseParameters: Record<string, Row<number>[]> | undefined

/** By the name of their group. */
export function parametersOf(unit: Unit, controller: Device): Record<string, Row[]> {
  const isCase = controller.role === 'case'
  caseParameters ??= readCaseParameters()
  const groups = Object.entries(isCase ? caseParameters : HVAC_PARAMETERS)
  const setpoint = setpointRows(unit, controller, isCase ? { name: 'Cutout' } : {})
  // Setpoint rows count towards the wanted number of parameters, so the fillers make up just the
  // rest.
  const count = setpoint.length + groups.flatMap(([, rows]) => rows).length
  // The setpoint rows go in front of the first group and are used as they come, while the other
  // rows get a value of their own through keptIn.
  return Object.fromEntries(
    [...groups, ...fillers(count, controller.record.parameterCount)].map(([name, rows], place) => [
      name,
      [...(place === 0 ? setpoint : []), ...rows.map((row) => keptIn(controller, row))],
    ]),
  )
}

/**
 * Rows are built anew on each call, with the controller's present level. The delivered level is
 * passed along because a changed row no longer shows it.
 */
export function alarmsOf(controller: Device) {
  return Object.entries(ALARMS).map(([name, value]) => ({
    level: keptIn(controller, select(name, LEVELS, { value, optionsBy: 'listgroup' })),
    action: keptIn(controller, integer(`${name} action`, 1, { max: 8 })),
    deliveredLevel: value,
  }))
}

/**
 * A logged point starts at interval 2, "2 min", and others at "Off". The HACCP flag starts as on
 * for the first point alone.
 */
export function pointsOf(controller: Device) {
  return controller.model.parameters.map(({ name, logged }, place) => ({
    name,
    interval: keptIn(controller, select(`Log: ${name}`, INTERVALS, { value: logged ? 2 : 0 })),
    haccp: keptIn(controller, select(`${name} HACCP`, OFF_ON, { value: Number(place === 0) })),
  }))
}

/**
 * Settings are stored, copied and filed by row name, which is why the names carry additions such
 * as "Log: " or " HACCP" that keep the rows of one point apart.
 */
export function settingsOf(unit: Unit, controller: Device): Row[] {
  return [
    ...Object.values(parametersOf(unit, controller)).flat(),
    ...alarmsOf(controller).flatMap(({ level, action }) => [level, action]),
    ...pointsOf(controller).flatMap(({ interval, haccp }) => [interval, haccp]),
  ]
}

/** Those that the controller does not have are passed over. */
export function applySettings(unit: Unit, controller: Device, values: Record<string, unknown>) {
  for (const row of settingsOf(unit, controller)) {
    const value = values[row.name]
    // Values that are not numbers are passed over, so "4" as text changes nothing. Equal values
    // are skipped too, which leaves the record without needless entries.
    if (typeof value === 'number' && value !== row.value) row.onWrite?.(value)
  }
}

export function valuesOf(rows: Row[]) {
  return Object.fromEntries(rows.map(({ name, value }) => [name, value]))
}

export function shownSettings(unit: Unit, controller: Device) {
  return Object.fromEntries(settingsOf(unit, controller).map((row) => [row.name, shown(row)]))
}

export function shown(row: Row) {
  return KINDS[row.kind].show(row).value
}

/**
 * Binds a template to one controller: a value stored in its record wins over the preset, even when
 * it is 0. The row is a snapshot, so a write shows up in rows built afterwards, not in this one.
 */
function keptIn(controller: Device, row: Row<number>): Row<number> {
  const { record } = controller
  return {
    ...row,
    value: record.settings?.[row.name] ?? row.value,
    onWrite(value) {
      // Checked at the time of the write, since the controller may have gone offline after the row
      // was built.
      requireOnline(controller)
      // Stored under the name the template had here, so callers may show the row under another
      // name without changing where it is kept.
      record.settings = { ...record.settings, [row.name]: value }
    },
  }
}

/** The catalogue has the tables of the usual case controller, and the others are built alike. */
function readCaseParameters() {
  const { ordernum, liveRows = {} } = MODELS.case
  const settings = byNumber(catalogueTable<ParameterRow>(deviceIdOf(MODELS.case))).filter(
    ({ type, vid }) => type === 'W' && !liveRows[vid],
  )
  const rowOf = ({ name, default: preset, min, max }: ParameterRow) => {
    // A preset below the minimum is raised to it: preset 0 with minimum 1 gives 1.
    const value = Math.max(preset, min)
    // A range of exactly 0 to 1 is taken as a switch and shown as Off or On.
    return min === 0 && max === 1
      ? select(name, OFF_ON, { value })
      : integer(name, value, { min, max })
  }
  return Object.fromEntries(
    catalogueTable<GroupRow>(`${ordernum}_groups`).flatMap(({ name, hidden }, place) => {
      // Parameters refer to their group by its place in the table, hidden groups included, so
      // hidden ones may not be filtered out before this.
      const rows = settings.filter(({ group }) => group === place).map(rowOf)
      return hidden || rows.length === 0 ? [] : [[name, rows]]
    }),
  )
}

/**
 * With 30 parameters present and 1000 wanted, this makes 970 rows from "Parameter 31" on, in 19
 * groups of 50 and one of 20. When none are wanted, or fewer than there are, the length is not
 * positive and no group results.
 */
function fillers(count: number, wanted = 0) {
  const rows = Array.from({ length: wanted - count }, (_, place) =>
    integer(`Parameter ${count + place + 1}`, 5),
  )
  const groups: [string, Row<number>[]][] = []
  while (rows.length > 0) {
    // The splice takes the rows out of the list, which is what ends the loop.
    groups.push([`Extras ${groups.length + 1}`, rows.splice(0, FILLERS_IN_A_GROUP)])
  }
  return groups
}
