import { DateFormat } from '../site/preferences'

/** Sorts the highest reference first, which on one unit is the newest alarm. */
export function byRefDescending(a: { ref: string }, b: { ref: string }): number {
  return (Number(b.ref) || 0) - (Number(a.ref) || 0)
}

/**
 * A later moment gives a higher number, on a 12-hour clock too, and whichever of the formats each of
 * two units has. A missing one gives 0.
 */
export function toSortableMoment(
  date = '',
  time = '',
  format: DateFormat = DateFormat.DDMMYYYY,
): number {
  const [first = 0, second = 0, year = 0] = toNumbers(date)
  const [month, day] = format.startsWith('MM') ? [first, second] : [second, first]
  const [hour = 0, minute = 0, seconds = 0] = toNumbers(time)
  const half = /([ap])\.?m/i.exec(time)?.[1]?.toLowerCase()
  const ofDay = half ? (hour % 12) + (half === 'p' ? 12 : 0) : hour
  // A unit that has lost its clock begins again in 1970.
  const fullYear = year < 70 ? 2000 + year : year
  return month ? Date.UTC(fullYear, month - 1, day, ofDay, minute, seconds) : 0
}

function toNumbers(text: string) {
  return text.match(/\d+/g)?.map(Number) ?? []
}
