import { DAY_MINUTES, isRelativeTime, readClock } from './clockTexts'
import type { ScheduleColumnSet } from './scheduleKinds'
import type { ScheduleRow } from './scheduleRows'
import { WEEKDAY_LETTERS } from './vocabulary'

// When the rows run in one week. A day is a number, 0 being Sunday; the week runs Monday to Sunday.

/** In minutes from a midnight: that of its day while it is worked out, and then Monday's. */
export interface Span {
  start: number
  end: number
}

/** By day number. A closing at or after midnight lies beyond `DAY_MINUTES`. */
export type StoreHours = ReadonlyMap<number, Span>

export interface ScheduleBar extends Span {
  row: ScheduleRow
  /** The bars of one schedule share a lane, counted from 0. */
  lane: number
  /** When it is switched on and off, also where the bar is cut short. Without an end, no `off`. */
  on: number
  off: number | undefined
}

const WEEK_MINUTES = 7 * DAY_MINUTES
const LAST_MINUTE = DAY_MINUTES - 1
const DAYS = [0, 1, 2, 3, 4, 5, 6]

export function toStoreHours(storeRows: readonly ScheduleRow[]): StoreHours {
  const hours = new Map<number, Span>()
  for (const [position, row] of storeRows.slice(0, 7).entries()) {
    const [start, close] = [row.open, row.close].map(readStoreTime)
    if (start === undefined || close === undefined) continue
    const closesNextDay = close === 0 || close <= start - 60
    hours.set((position + 1) % 7, { start, end: closesNextDay ? close + DAY_MINUTES : close })
  }
  return hours
}

/** A store's bar never runs on into the next day. */
export function toStoreSpans(storeHours: StoreHours): Span[] {
  return [...storeHours].flatMap(([day, { start, end }]) =>
    placeInWeek(day, { start, end: Math.min(end, LAST_MINUTE) }),
  )
}

export function followsStoreHours(row: ScheduleRow): boolean {
  return timesOf(row).some(isRelativeTime)
}

export function toScheduleBars(
  rows: readonly ScheduleRow[],
  columns: ScheduleColumnSet,
  storeHours: StoreHours,
): ScheduleBar[] {
  const lanes = new Map<unknown, number>()
  return DAYS.flatMap((day) =>
    rows.flatMap((row) => {
      if (!runsOn(row, day)) return []
      // A refrigeration schedule has a row for each of its periods; elsewhere a row stands alone.
      const schedule = columns === 'device' ? (row.index ?? row.id) : row
      const lane = lanes.get(schedule) ?? lanes.size
      lanes.set(schedule, lane)

      const period = findPeriod(row, storeHours.get(day))
      if (!period) return []
      const { on, off } = period
      // It reaches into a neighbouring day only if the schedule runs on that day too.
      const earliest = runsOn(row, day - 1) ? on : 0
      const latest = runsOn(row, day + 1) ? Number.POSITIVE_INFINITY : DAY_MINUTES
      const within = (minute: number) => Math.min(Math.max(minute, earliest), latest)
      const spans = placeInWeek(day, { start: within(on), end: within(off ?? on) })
      return spans.map((span) => ({ ...span, row, lane, on, off }))
    }),
  )
}

/** In minutes from the midnight that begins the day. Nothing when the row does not run. */
function findPeriod(row: ScheduleRow, store: Span | undefined) {
  const [onText, offText] = timesOf(row)
  const isRelative = isRelativeTime(onText)
  const on = isRelative ? applyStoreHoursOffset(store?.start, onText) : readClock(onText)
  if (on === undefined) return undefined
  if (readClock(offText) === undefined) return { on, off: undefined }

  const endsRelative = isRelative || isRelativeTime(offText)
  const off = endsRelative ? applyStoreHoursOffset(store?.end, offText) : readClock(offText)
  if (off === undefined) return undefined
  if (off > on) return { on, off }
  return isRelative ? undefined : { on, off: off + DAY_MINUTES }
}

/** An offset without a sign counts forward. */
function applyStoreHoursOffset(storeTime: number | undefined, text: string | undefined) {
  const offset = readClock(text)
  if (storeTime === undefined || offset === undefined) return undefined
  return text?.startsWith('-') ? storeTime - offset : storeTime + offset
}

/** What runs over one end of the week comes in again at the other. */
function placeInWeek(day: number, span: Span): Span[] {
  const start = (((day + 6) % 7) * DAY_MINUTES + span.start + WEEK_MINUTES) % WEEK_MINUTES
  const end = start + span.end - span.start
  if (end > WEEK_MINUTES) {
    return [
      { start, end: WEEK_MINUTES - 1 },
      { start: 0, end: end - WEEK_MINUTES },
    ]
  }
  // An end at midnight would leave a stump in the next day's column.
  return [{ start, end: end > start && end % DAY_MINUTES === 0 ? end - 1 : end }]
}

/** `weekdays` lists letters, while `days` has a place for each day. */
function runsOn({ weekdays, days }: ScheduleRow, day: number): boolean {
  const place = (day + 7) % 7
  if (weekdays) return weekdays.includes(WEEKDAY_LETTERS[place] as string)
  return /[^-\s]/.test(days?.[place] ?? '')
}

function timesOf(row: ScheduleRow) {
  return [row.on ?? row.on_time, row.off ?? row.off_time]
}

function readStoreTime(time: ScheduleRow['open']) {
  if (typeof time !== 'object' || !time.hour) return undefined
  return readClock(`${time.hour}:${time.minute ?? ''} ${time.units ?? ''}`)
}
