import { toSortableDateNumber } from '@/lib/dates'

/** Sorts the highest reference first, which on one unit is the newest alarm. */
export function byRefDescending(a: { ref: string }, b: { ref: string }): number {
  return (Number(b.ref) || 0) - (Number(a.ref) || 0)
}

/** A later moment gives a higher number, on a 12-hour clock too. A missing one gives 0. */
export function toSortableMoment(date = '', time = ''): number {
  const [hour = 0, ...rest] = time.match(/\d+/g)?.map(Number) ?? []
  const half = /([ap])\.?m/i.exec(time)?.[1]?.toLowerCase()
  const [minute = 0, second = 0] = rest
  const parts = [half ? (hour % 12) + (half === 'p' ? 12 : 0) : hour, minute, second]
  const digits = parts.map((part) => String(part).padStart(2, '0')).join('')
  return toSortableDateNumber(date, digits) || 0
}
