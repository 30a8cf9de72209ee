import { addDays, type Day, endOfDay, format, set, startOfDay, startOfWeek } from 'date-fns'
import { toFormatPattern } from '@/lib/datePatterns'
import type { CalendarEventRecord, DateSpan } from './calendarTypes'

export const MINUTES_PER_DAY = 24 * 60

/** The days, each at midnight, of the week that holds `date`. */
export function getWeekDays(date: Date, firstDayOfWeek: Day) {
  const first = startOfWeek(date, { weekStartsOn: firstDayOfWeek })
  return Array.from({ length: 7 }, (_, position) => startOfDay(addDays(first, position)))
}

/** A weekday (0 is Sunday) and time in the week shown by default: this one, Monday to Sunday. */
export function manipulateDate(day: number, hours: number, minutes: number, today = new Date()) {
  const monday = startOfWeek(today, { weekStartsOn: 1 })
  return set(addDays(monday, (day + 6) % 7), { hours, minutes })
}

/** Earliest first. An event that crosses midnight belongs to every day it touches. */
export function eventsOfDay<Span extends DateSpan>(events: readonly Span[], day: Date) {
  const [min, max] = [startOfDay(day), endOfDay(day)]
  return events
    .filter(({ startDate, endDate }) => startDate <= max && endDate >= min)
    .sort((a, b) => +a.startDate - +b.startDate)
}

/** Whether an enabled event takes up the instant. The instant at which one ends is free. */
export function isCovered(events: readonly CalendarEventRecord[], instant: Date) {
  return events.some(
    ({ startDate, endDate, disabled }) =>
      !disabled && (+startDate === +instant || (startDate < instant && instant < endDate)),
  )
}

export function minuteOfDay(date: Date) {
  return date.getHours() * 60 + date.getMinutes()
}

export function timeText(date: Date, timeFormat: string) {
  return format(date, toFormatPattern(timeFormat))
}

/** "08" or "08 pm". */
export function gutterLabel(date: Date, timeFormat: string) {
  return timeText(date, timeFormat).replace(':00', '').toLowerCase()
}

/** "08:30" on either clock. */
export function markerLabel(date: Date, timeFormat: string) {
  return timeText(date, timeFormat).replace(/[^\d:-]/g, '')
}
