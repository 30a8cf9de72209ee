import { type Duration, format, isSameDay, isValid, sub } from 'date-fns'
import { addToRange } from 'react-day-picker'
import { toFormatPattern } from '@/lib/datePatterns'

export interface DateRange {
  startDate?: Date
  endDate?: Date
}

export enum DateRangePreset {
  Today = 0,
  LastWeek = 1,
  LastMonth = 2,
  LastQuarter = 3,
  LastYear = 4,
  FromTo = 5,
  CustomDay = 6,
}

export interface PresetEntry {
  preset: DateRangePreset
  label: string
  /** How long before now the range starts; without it the preset empties the range. */
  reach?: Duration
  /** The user goes on in the calendar. */
  keepsOpen?: boolean
  isForLargeScreens?: boolean
}

const { Today, LastWeek, LastMonth, LastQuarter, LastYear, FromTo, CustomDay } = DateRangePreset

export const PRESETS: PresetEntry[] = [
  { preset: Today, label: 'Today', reach: {} },
  { preset: LastWeek, label: 'Last 7 days', reach: { days: 7 } },
  { preset: LastMonth, label: 'Last month', reach: { months: 1 } },
  { preset: LastQuarter, label: 'Last quarter', reach: { months: 3 }, isForLargeScreens: true },
  { preset: LastYear, label: 'Last year', reach: { years: 1 }, isForLargeScreens: true },
  { preset: FromTo, label: 'From - to', keepsOpen: true },
  { preset: CustomDay, label: 'Date', reach: {}, keepsOpen: true, isForLargeScreens: true },
]

export function presetRange({ reach }: PresetEntry, now: Date): DateRange {
  return { startDate: reach && sub(now, reach), endDate: reach && now }
}

/** A screen's date may stem from a unit's garbled reply; that counts as no date. */
export function withoutInvalidDates({ startDate, endDate }: DateRange): DateRange {
  return {
    startDate: isValid(startDate) ? startDate : undefined,
    endDate: isValid(endDate) ? endDate : undefined,
  }
}

export function rangeText({ startDate, endDate }: DateRange, pattern: string, isOneDay: boolean) {
  const write = (date?: Date) => (date ? format(date, toFormatPattern(pattern)) : '')
  if (!startDate && !endDate) return ''
  if (isOneDay || (startDate && endDate && isSameDay(startDate, endDate))) return write(startDate)
  return `${write(startDate)} ${startDate && endDate ? '-' : ''} ${write(endDate)}`
}

/**
 * The range after a click on a day. With two months shown, a lone day is a start in the first
 * and an end in the second.
 */
export function addDayToRange(
  { startDate, endDate }: DateRange,
  day: Date,
  month: 'only' | 'first' | 'second',
): DateRange {
  // The kit knows no range that has only an end, but it orders the two days by itself.
  const known = startDate ? { from: startDate, to: endDate } : { from: endDate }
  const { from, to } = addToRange(day, known) ?? {}
  if (month === 'only') return { startDate: from ?? day, endDate: to ?? day }
  if (!from || !to) return { startDate: from, endDate: to }
  if (isSameDay(from, to)) {
    return month === 'first'
      ? { startDate: from, endDate: undefined }
      : { startDate: undefined, endDate: to }
  }
  return from > to ? { startDate: to, endDate: from } : { startDate: from, endDate: to }
}
