/** Each value is its own pattern, and serves as the label where the user picks one. */
export enum DateFormat {
  DDMMYYYY = 'DD/MM/YYYY',
  DDMMYY = 'DD/MM/YY',
  MMDDYYYY = 'MM/DD/YYYY',
  MMDDYY = 'MM/DD/YY',
}

/** A unit's `timeformat` setting. */
export enum UnitTimeFormat {
  meridiem = '0',
  iso = '1',
}

/** Display patterns of a time of day. */
export enum TimeFormat {
  FORMAT_24 = 'HH:mm',
  FORMAT_12 = 'hh:mm A',
}

/** How a unit wants its values shown. */
export interface UnitPreferences {
  pressure?: string
  temperature?: string
  light?: string
  dateFormat: DateFormat
  timeFormat?: string
}

export function getUnitPreferences(unit: {
  pressureunits?: string
  tempunits?: string
  lightunits?: string
  dateformat?: string
  timeformat?: string
}): UnitPreferences {
  return {
    pressure: unit.pressureunits,
    temperature: unit.tempunits,
    light: unit.lightunits,
    dateFormat: DATE_FORMAT_BY_SETTING.get(unit.dateformat) ?? DateFormat.DDMMYYYY,
    timeFormat: unit.timeformat,
  }
}

/** Without a date, today. */
export function formatDate(format: DateFormat | undefined, date?: Date | number | null): string {
  if (!format || !Object.values(DateFormat).includes(format)) throw new Error('Invalid date format')
  const day = toDate(date)
  return format
    .replace('DD', twoDigits(day.getDate()))
    .replace('MM', twoDigits(day.getMonth() + 1))
    .replace('YYYY', String(day.getFullYear()))
    .replace('YY', twoDigits(day.getFullYear() % 100))
}

/** Without a date, now. */
export function formatTime(format: string | undefined, date?: Date | number | null): string {
  const time = toDate(date)
  const hours = time.getHours()
  const rest = `${twoDigits(time.getMinutes())}:${twoDigits(time.getSeconds())}`
  if (format !== UnitTimeFormat.meridiem) return `${twoDigits(hours)}:${rest}`
  return `${twoDigits(hours % 12 || 12)}:${rest} ${hours < 12 ? 'AM' : 'PM'}`
}

export function formatDateTime(
  { dateFormat, timeFormat }: Partial<UnitPreferences>,
  date?: Date | number | null,
): string {
  const moment = toDate(date)
  return `${formatDate(dateFormat, moment)} ${formatTime(timeFormat, moment)}`
}

const DATE_FORMAT_BY_SETTING = new Map<string | undefined, DateFormat>([
  ['0', DateFormat.MMDDYY],
  ['1', DateFormat.MMDDYYYY],
  ['2', DateFormat.DDMMYY],
])

function toDate(date: Date | number | null | undefined): Date {
  return date ? new Date(date) : new Date()
}

function twoDigits(value: number): string {
  return String(value).padStart(2, '0')
}
