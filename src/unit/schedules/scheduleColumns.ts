/*
 * Fixes which fields of a schedule row each set of columns shows, and turns rows into text
 * accordingly. The CSV export reads its keys from the same table and gets each cell through
 * `getCellText`, so a reordered entry there moves the exported column too.
 */
import { formatCsv } from '@/lib/csv'
import type { ScheduleColumnSet } from './scheduleKinds'
import type { ScheduleRow } from './scheduleRows'

/** Field and title, in the order of the table and of the exports. */
// biome-ignore format: a table reads best with one row to a line
export const SCHEDULE_COLUMNS: Record<ScheduleColumnSet, [key: keyof ScheduleRow, title: string][]> = {
  store: [['id', 't3230'], ['value', 't3235'], ['open', 't3231'], ['close', 't3291']],
  holidays: [['id', 't3230'], ['open', 't3231'], ['close', 't3291'], ['start', 't3232'], ['end', 't3233'], ['desc', 't3234']],
  lighting: [['index', 't3224'], ['type', 't34'], ['holidays', 't3226'], ['days', 't3227'], ['on', 't3228'], ['off', 't3229']],
  hvac: [['index', 't3224'], ['name', 't76'], ['type', 't34'], ['usage', 't3327'], ['on_time', 't3396'], ['off_time', 't3329'], ['holidays', 't3226'], ['weekdays', 't3330']],
  device: [['id', 't3230'], ['name', 't76'], ['cases', 't956'], ['type', 't34'], ['usage', 't3327'], ['on_time', 't3396'], ['off_time', 't3329'], ['holidays', 't41'], ['weekdays', 't3330']],
}

/**
 * An absent field gives an empty text, and a list gives the names of its items. A store time comes
 * out spaced, as "12 : 00 PM"; the trim removes the blank that missing `units` leave at the end.
 */
export function getCellText(row: ScheduleRow, key: keyof ScheduleRow, between = '\n'): string {
  const value = row[key] ?? ''
  if (typeof value === 'string') return value
  if (Array.isArray(value)) return value.map(({ name }) => name).join(between)
  return [value.hour, ':', value.minute, value.units].join(' ').trim()
}

/**
 * The header line holds the field keys, not the titles, and is written even when there are no
 * rows. Cases are joined by commas, which keeps a record on one line.
 */
export function formatSchedulesCsv(rows: readonly ScheduleRow[], columns: ScheduleColumnSet) {
  const keys = SCHEDULE_COLUMNS[columns].map(([key]) => key)
  const lines = rows.map((row) => keys.map((key) => getCellText(row, key, ',')))
  return `${formatCsv([keys, ...lines])}\n`
}
