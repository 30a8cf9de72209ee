import { type ConfigurationItem, toInteger } from './listItem'

export type HourFormat = '12' | '24'

export enum Meridiem {
  AM = 'AM',
  PM = 'PM',
}

export function getHourFormat(item: ConfigurationItem): HourFormat {
  return item.tf === '1' ? '24' : '12'
}

/** "13:05" is "01:05" in 12-hour form. */
export function formatHour(time: string, format: HourFormat): string {
  const hour = toInteger(time)
  return twoDigits(format === '12' ? hour % 12 || 12 : hour) + time.slice(-3)
}

export function meridiemOf(time24: string): Meridiem {
  return toInteger(time24) > 11 ? Meridiem.PM : Meridiem.AM
}

export function to24HourTime(time: string, meridiem: Meridiem): string {
  const [hours, minutes] = time.split(':')
  const hour = (toInteger(hours) % 12) + (meridiem === Meridiem.PM ? 12 : 0)
  return `${twoDigits(hour)}:${minutes}`
}

/** As the unit shows a time of day: "13:05" or "01:05 PM". */
export function formatTimeDisplay(time24: string, format: HourFormat): string {
  const time = formatHour(time24, format)
  return format === '12' ? `${time} ${meridiemOf(time24)}` : time
}

/** "1:30" is "+01:30". */
export function formatSignedDuration(text: string): string {
  const sign = /^\D/.exec(text)?.[0] ?? '+'
  const hours = /\d+/.exec(text)?.[0] ?? ''
  return `${sign}${hours.padStart(2, '0')}:${text.split(':')[1]}`
}

/** The 24-hour time that a text such as "9:30 PM" or "21:30" means; nothing when it is no time. */
export function parseTimeOfDay(text = ''): string | undefined {
  const [, hours, minutes, half] = /^(\d{1,2}):([0-5]\d)\s*(AM|PM)?$/i.exec(text.trim()) ?? []
  if (!hours || toInteger(hours) > (half ? 12 : 23)) return undefined
  const time = `${hours.padStart(2, '0')}:${minutes}`
  return half ? to24HourTime(time, half.toUpperCase() as Meridiem) : time
}

/** The date, whose local fields show the unit's wall clock, and the time as the row shows it. */
export function parseDateTimeItem(item: ConfigurationItem): [date: Date, time: string] {
  // Field by field: one offset for all dates would be an hour off beyond a clock change.
  const clock = new Date(toInteger(item.iVal) * 1000)
  const date = new Date(
    clock.getUTCFullYear(),
    clock.getUTCMonth(),
    clock.getUTCDate(),
    clock.getUTCHours(),
    clock.getUTCMinutes(),
    clock.getUTCSeconds(),
  )
  // Where the clocks jump at the end of a day, its last hour would count as the next day.
  if (date.getDate() !== clock.getUTCDate()) date.setHours(-12)
  const time = item.value?.trim().split(' ')[1] ?? ''
  return [date, getHourFormat(item) === '12' ? time.replace(/^0/, '') : time]
}

/** The times are local; `dateIsoString`, such as "20240305", is the date in UTC. */
export function getCurrentDateTimeParts() {
  const date = new Date()
  const hours = twoDigits(date.getHours())
  const minutes = twoDigits(date.getMinutes())
  const seconds = twoDigits(date.getSeconds())
  const dateIsoString = date.toISOString().slice(0, 10).replaceAll('-', '')
  return { date, time: `${hours}:${minutes}`, hours, minutes, seconds, dateIsoString }
}

export function timeToMilliseconds(time: string): number {
  const [hours, minutes] = time.split(':')
  return (toInteger(hours) * 3600 + toInteger(minutes) * 60) * 1000
}

function twoDigits(value: number): string {
  return String(value).padStart(2, '0')
}
