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
