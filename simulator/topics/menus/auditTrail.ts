/*
 * Keeps a log per unit of who changed what, and turns it into menu rows with the newest on top.
 * The log itself stays oldest first.
 */
import { formatDate, formatTime } from '../../display'
import type { UserRecord } from '../../records'
import { perUnit, type Unit } from '../../state'
import { label } from './rows'

interface AuditLine {
  time: number
  user: string
  info: string
}

/** `npm start` may run for days. */
const LINES_KEPT = 10_000

/** Oldest first. */
export const auditTrailOf = perUnit(({ site }): AuditLine[] => [
  { time: site.startedAt, user: 'System', info: 'Unit started' },
])

export function recordChange(unit: Unit, { user }: UserRecord, path: string[], value: string) {
  const place = path
    .map((step) => step.trim())
    .filter(Boolean)
    .join(' > ')
  const lines = auditTrailOf(unit)
  // An empty value leaves just the path, without a colon.
  lines.push({ time: unit.site.now(), user, info: value ? `${place}: ${value}` : place })
  // Each call adds one line, so dropping one is enough to hold the limit.
  if (lines.length > LINES_KEPT) lines.shift()
}

export function auditRows(unit: Unit) {
  return auditTrailOf(unit)
    .map(({ time, user, info }, place) => {
      // Clients split the name at blanks, so the time must have none.
      const clock = formatTime(unit, time).replace(' ', '')
      // Numbered before the reversal, so the newest line has the highest number.
      return label(`${place + 1}   ${formatDate(unit, time)}  ${clock}   ${user}`, info)
    })
    .reverse()
}
