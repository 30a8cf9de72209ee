/*
 * Writes the calendar's weekday heads and month captions in the locale passed with the options, or
 * in English when there is none.
 */
import { format } from 'date-fns'
import type { DateLibOptions } from 'react-day-picker'

export function formatWeekdayName(weekday: Date, options?: DateLibOptions) {
  return format(weekday, 'cccccc', { locale: options?.locale })
}

/** Some languages put the year first. */
export function formatCaption(month: Date, options?: DateLibOptions) {
  return month.toLocaleDateString(options?.locale?.code ?? 'en', { month: 'long', year: 'numeric' })
}
