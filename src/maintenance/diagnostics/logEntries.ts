import type { CsvRow } from '@/lib/csv'
import { compareLocaleInsensitive } from '@/lib/text'

export const LOG_FIELDS = [
  'applicationname',
  'applicationversion',
  'logmessage',
  'eventtypedesc',
  'logtimestamp',
] as const

export type LogField = (typeof LOG_FIELDS)[number]

export interface DiagnosticsLogEntry extends Record<LogField, string> {
  /** Only for ordering; 0 when the timestamp cannot be read. */
  time: number
}

/** A line that was cut short keeps the cells that it has. */
export function toLogEntry(row: CsvRow): DiagnosticsLogEntry {
  const { applicationname = '', applicationversion = '', logmessage = '' } = row
  const { eventtypedesc = '', logtimestamp = '' } = row
  const time = parseTimestamp(logtimestamp)
  return { applicationname, applicationversion, logmessage, eventtypedesc, logtimestamp, time }
}

/** What a first click on the field's column sorts by. */
export function orderBy(field: LogField, language: string) {
  return (first: DiagnosticsLogEntry, second: DiagnosticsLogEntry) =>
    field === 'logtimestamp'
      ? second.time - first.time
      : compareLocaleInsensitive(first[field], second[field], language)
}

/** As UTC: the browser's own change to summer time says nothing about the unit's clock. */
function parseTimestamp(text: string) {
  const [year = 0, month = 1, ...rest] = text.split(/[- :]+/).map(Number)
  return year ? Date.UTC(year, month - 1, ...rest) || 0 : 0
}
