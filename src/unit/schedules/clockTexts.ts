import { TimeFormat } from '../site/preferences'

// A time of day is counted in minutes from midnight, so that no date or summer time comes into it.

export const DAY_MINUTES = 24 * 60

/** Takes any form in which a unit writes a time: "6:30", "0630", "06:30 pm". */
export function readClock(text: string | undefined): number | undefined {
  const [, hour, minute = 0, marker] = /(\d{1,2}):?(\d{1,2})?\s*([AP]M)?/i.exec(text ?? '') ?? []
  if (!hour) return undefined
  const hours = marker ? (Number(hour) % 12) + (/p/i.test(marker) ? 12 : 0) : Number(hour)
  return hours * 60 + Number(minute)
}

/** A time as a number, which has lost its leading zeros: 630, or 5 for five past midnight. */
export function readUnitTime(hhmm: string | undefined): number | undefined {
  return hhmm && /^\d{1,4}$/.test(hhmm) ? readClock(hhmm.padStart(4, '0')) : undefined
}

/** The clock wraps at midnight, both ways. */
export function formatClock(minutes: number, format: TimeFormat): string {
  const ofDay = ((minutes % DAY_MINUTES) + DAY_MINUTES) % DAY_MINUTES
  const hour = Math.floor(ofDay / 60)
  const write = (hour: number) =>
    [hour, ofDay % 60].map((part) => String(part).padStart(2, '0')).join(':')
  if (format === TimeFormat.FORMAT_24) return write(hour)
  return `${write(hour % 12 || 12)} ${hour < 12 ? 'AM' : 'PM'}`
}

export function formatUnitTime(hhmm: string | undefined, format: TimeFormat) {
  const minutes = readUnitTime(hhmm)
  return minutes === undefined ? hhmm : formatClock(minutes, format)
}

/** Such a time counts from the store's opening or closing: "-00:30". A lone dash is no time. */
export function isRelativeTime(text: string | undefined): boolean {
  return /^[+-]\d/.test(text ?? '')
}
