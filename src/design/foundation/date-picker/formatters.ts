import { format } from 'date-fns'
import type { DateLibOptions } from 'react-day-picker'

export function formatWeekdayName(weekday: Date, options?: DateLibOptions) {
  return format(weekday, 'cccccc', { locale: options?.locale })
}

export function formatCaption(month: Date, options?: DateLibOptions) {
  return format(month, 'LLLL y', { locale: options?.locale })
}
