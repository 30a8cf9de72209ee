/*
 * Converts between the stored time string, its parts and the text shown or typed, for the 12-hour
 * and the 24-hour clock. parseTimeValue and buildTimeValue are the two directions that the other
 * conversions rest on, and getClock picks the range, mask and patterns of a clock. The functions
 * keep no state, so a caller has to pass the same useMeridiem when it takes a value apart and when
 * it joins the parts again.
 */
import { format } from 'date-fns'
import { toFormatPattern } from '@/lib/datePatterns'
import { capitalize } from '@/lib/text'

// A time value is "HH:mm:00" on the 24-hour clock, with a leading "-" for an offset "before".

export type Meridiem = 'AM' | 'PM'
export type RelativeValue = 'before' | 'after'
export type TimePickerMode = 'standard' | 'relative'
export type TimePickerLabels = typeof DEFAULT_TIME_PICKER_LABELS

interface TimeParts {
  hours?: number
  minutes?: number
  meridiem: Meridiem
  relativeModeValue: RelativeValue
}

export interface TimeOption<Value> {
  value: Value
  label: string
}

export enum RelativeFieldPosition {
  LEFT = 'left',
  RIGHT = 'right',
}

/**
 * TimePickerLabels is derived from this object, so a key added here is required of whoever passes
 * a full set of labels. The before and after keys are also looked up by RelativeValue.
 */
export const DEFAULT_TIME_PICKER_LABELS = {
  main: 'Time picker',
  hours: 'Hours',
  minutes: 'Minutes',
  before: 'Before',
  after: 'After',
  cancel: 'Cancel',
  apply: 'Apply',
  invalidTimeFormat: 'Invalid time format',
}

/**
 * completeTime wants a two-digit hour, while hourText takes one digit too. No pattern here has the
 * g flag, so test keeps no position between calls on these shared objects.
 */
const CLOCK_24 = {
  hoursRange: { minHoursValue: 0, maxHoursValue: 23 },
  displayPattern: 'HH:mm',
  mask: 'hh:mm',
  completeTime: /^([01]\d|2[0-3]):[0-5]\d$/,
  hourText: /^([01]?\d|2[0-3])$/,
}

/**
 * hourText lets a single 0 through although the range starts at 1, because it is the first key of
 * 07.
 */
const CLOCK_12 = {
  hoursRange: { minHoursValue: 1, maxHoursValue: 12 },
  displayPattern: 'hh:mm a',
  mask: 'hh:mm (a|p)m',
  completeTime: /^(0[1-9]|1[0-2]):[0-5]\d [ap]m$/i,
  hourText: /^(0|0?[1-9]|1[0-2])$/,
}

export const MINUTE_TEXT = /^[0-5]?\d$/

export function getClock(useMeridiem?: boolean) {
  return useMeridiem ? CLOCK_12 : CLOCK_24
}

export function getHoursRange(useMeridiem?: boolean) {
  return getClock(useMeridiem).hoursRange
}

export function getTimeMask(useMeridiem?: boolean) {
  return getClock(useMeridiem).mask
}

/**
 * The sign is read from the text, not from the number, since an hour of -00 cannot carry it:
 * -00:30:00 gives 0 hours, 30 minutes and "before". Seconds are dropped.
 */
export function parseTimeValue(text: string | undefined, useMeridiem?: boolean): TimeParts {
  if (!text) return { hours: 0, minutes: 0, meridiem: 'AM', relativeModeValue: 'after' }
  const [hoursRead, minutes] = text.split(':').map((part) => Number.parseInt(part, 10))
  const hours = hoursRead || 0
  // 13 becomes 1, 12 stays 12 and 0 becomes 12.
  const clockHours = hours > 12 ? hours - 12 : hours || 12
  return {
    hours: Math.abs(useMeridiem ? clockHours : hours),
    minutes: Number.isNaN(minutes) ? undefined : minutes,
    meridiem: hours >= 12 ? 'PM' : 'AM',
    relativeModeValue: text.startsWith('-') ? 'before' : 'after',
  }
}

export function buildTimeValue({
  hours = 0,
  minutes = 0,
  meridiem,
  useMeridiem,
  relativeMode,
}: {
  hours?: number
  minutes?: number
  meridiem?: Meridiem
  useMeridiem?: boolean
  relativeMode?: RelativeValue
}) {
  // 12 counts as 0 before PM adds its 12: 12 AM gives 0, 12 PM gives 12 and 1 PM gives 13. On the
  // 24-hour clock the meridiem is ignored.
  const dayHours = useMeridiem ? (hours === 12 ? 0 : hours) + (meridiem === 'PM' ? 12 : 0) : hours
  return `${relativeMode === 'before' ? '-' : ''}${twoDigits(dayHours)}:${twoDigits(minutes)}:00`
}

/** The time value of a complete typed time, which never carries a sign. */
export function toTimePickerValue(text: string, useMeridiem?: boolean) {
  if (!text) return undefined
  // Relies on two-digit parts, as isValidTimeInput demands: the first five characters of "01:30
  // pm" are the time.
  const [hours, minutes] = text.slice(0, 5).split(':').map(Number)
  const meridiem = text.toUpperCase().endsWith('PM') ? 'PM' : 'AM'
  return buildTimeValue({ hours, minutes, meridiem, useMeridiem })
}

export function formatTimePickerValue({
  timePickerValue,
  timeFormat,
  isRelativeMode,
  relativeFieldPosition,
  labels = DEFAULT_TIME_PICKER_LABELS,
}: {
  timePickerValue?: string
  timeFormat: string
  isRelativeMode?: boolean
  relativeFieldPosition?: RelativeFieldPosition
  labels?: Pick<TimePickerLabels, RelativeValue>
}) {
  if (!timePickerValue) return undefined
  // Parsed on the 24-hour clock, because the pattern itself turns 13 into 01 PM. The default for
  // minutes keeps the date valid, as format throws on an invalid one.
  const { hours, minutes = 0, relativeModeValue } = parseTimeValue(timePickerValue)
  // Not today: on the day the clocks go forward, 02:30 would be written as 03:30.
  const time = format(new Date(2001, 0, 1, hours, minutes), toFormatPattern(timeFormat))
  if (!isRelativeMode) return time
  const label = capitalize(labels[relativeModeValue])
  return relativeFieldPosition === RelativeFieldPosition.LEFT
    ? `${label} ${time}`
    : `${time} ${label}`
}

/**
 * Undefined passes as no input at all, but an empty string matches neither pattern and fails.
 */
export function isValidTimeInput(text: string | undefined, useMeridiem?: boolean) {
  return text === undefined || getClock(useMeridiem).completeTime.test(text)
}

/** Whether the text is a time value, signed or not. */
export function isValidRelativeTime(text = '') {
  return /^([01]?\d|2[0-3])(:[0-5]?\d){2}$/.test(text.replace('-', ''))
}

export function getTimeInputError(
  value: string | undefined,
  isValid: boolean,
  labels: TimePickerLabels,
) {
  return isValid || value === undefined ? undefined : { errorMessage: labels.invalidTimeFormat }
}

export function shouldShowMaskHelper(isFocused: boolean, displayText?: string) {
  return isFocused && !displayText
}

export function getMeridiemOptions(): TimeOption<Meridiem>[] {
  return [
    { value: 'AM', label: 'AM' },
    { value: 'PM', label: 'PM' },
  ]
}

export function getRelativeModeOptions(labels: TimePickerLabels): TimeOption<RelativeValue>[] {
  return [
    { value: 'before', label: labels.before },
    { value: 'after', label: labels.after },
  ]
}

/** One step up or down, wrapping at the ends of the range. An empty field goes up to 1. */
export function stepWithin(value: number | undefined, step: 1 | -1, min: number, max: number) {
  const stepped = (value ?? 0) + step
  if (stepped < min) return max
  // Past the top, a step up wraps (59 + 1 gives 0), while a step down from far outside stops at
  // max (99 - 1 within 0 to 23 gives 23).
  return stepped > max ? (step > 0 ? min : max) : stepped
}

export function twoDigits(value?: number) {
  return value === undefined ? '' : String(value).padStart(2, '0')
}
