import { format } from 'date-fns/format'
import { UnitTimeFormat } from '@/unit/site/preferences'
import { type Unit, unitClock } from './state'

/** Bar, Celsius, lux, DD/MM/YY, 24 hours. */
const DEFAULT_DISPLAY = {
  pressureunits: '2',
  tempunits: '4',
  lightunits: '25',
  dateformat: '2',
  timeformat: UnitTimeFormat.iso,
}

const DATE_PATTERNS: Record<string, string> = { 0: 'MM/dd/yy', 1: 'MM/dd/yyyy', 2: 'dd/MM/yy' }

export function displayOf(unit: Unit) {
  return { ...DEFAULT_DISPLAY, ...unit.record.fields }
}

export function formatDate(unit: Unit, time: number) {
  return format(unitClock(unit, time), datePattern(unit))
}

/** The day in UTC of a time that is on the unit's clock already. */
export function formatUtcDate(unit: Unit, time: number) {
  const day = new Date(time).toISOString().slice(0, 10)
  return format(new Date(`${day}T12:00`), datePattern(unit))
}

function datePattern(unit: Unit) {
  return DATE_PATTERNS[displayOf(unit).dateformat] ?? 'dd/MM/yyyy'
}

export function formatTime(unit: Unit, time: number) {
  return format(
    unitClock(unit, time),
    displayOf(unit).timeformat === UnitTimeFormat.meridiem ? 'hh:mm a' : 'HH:mm',
  )
}
