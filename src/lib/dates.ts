/** Midnight UTC of the calendar day that the date has in local time. */
export function toUtcDate(date: Date): Date
export function toUtcDate(date: Date | null | undefined): Date | undefined
export function toUtcDate(date: Date | null | undefined) {
  return date ? new Date(Date.UTC(date.getFullYear(), date.getMonth(), date.getDate())) : undefined
}

/** Local midnight of the calendar day that the date has in UTC. */
export function fromUtcDate(date: Date): Date
export function fromUtcDate(date: Date | null | undefined): Date | undefined
export function fromUtcDate(date: Date | null | undefined) {
  return date ? new Date(date.getUTCFullYear(), date.getUTCMonth(), date.getUTCDate()) : undefined
}

/** Midnight UTC, `days` calendar days on. */
export function addUtcDays(date: Date, days: number): Date {
  return new Date(Date.UTC(date.getUTCFullYear(), date.getUTCMonth(), date.getUTCDate() + days))
}

/** Local midnight, `days` calendar days on. */
export function addDays(date: Date, days: number): Date {
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + days)
}

/** 20240305140709 for "05/03/2024" (order "short") or "2024/03/05" ("iso") at "14:07:09". */
export function toSortableDateNumber(
  date: string,
  time: string,
  separator = '/',
  order: 'short' | 'iso' = 'short',
): number {
  const parts = date.split(separator).slice(0, 3)
  if (order === 'short') parts.reverse()
  return Number(parts.join('') + time.replace(/\D/g, ''))
}

/** Sorts texts such as "2024-03-05 14:07:09", the latest first. */
export function compareDateTimeStrings(a: string, b: string): number {
  return toSortable(b) - toSortable(a)
}

function toSortable(dateTime: string): number {
  const [date = '', time = ''] = dateTime.split(' ')
  return toSortableDateNumber(date, time, '-', 'iso')
}
