/*
 * Supplies the date range that history starts with, either from the address or as the last day.
 */
import type { HistoryDateRange } from '@/unit/history/samples'

/** From two texts of milliseconds since 1970; nothing unless both are such. */
export function parseAddressRange(s: string | null, e: string | null) {
  const [startDate, endDate] = [parseTime(s), parseTime(e)]
  return startDate && endDate ? { startDate, endDate } : undefined
}

export function lastDay(): HistoryDateRange {
  const endDate = new Date()
  const startDate = new Date(endDate)
  startDate.setHours(endDate.getHours() - 24)
  return { startDate, endDate }
}

function parseTime(text: string | null) {
  // Blank text must become NaN by hand, because `Number('')` is 0 and would pass for 1970.
  const date = new Date(text?.trim() ? Number(text) : Number.NaN)
  return Number.isNaN(date.getTime()) ? undefined : date
}
