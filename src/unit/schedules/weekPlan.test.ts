/*
 * Checks how schedule rows and store hours become spans on a week that starts on Monday. Spans are
 * counted in minutes from Monday 00:00 and written as day and time, so that the expectations can
 * be read. Relative times depend on the opening and closing of each day, which is why store hours
 * are built before the bars.
 */
import { expect, test } from 'vitest'
import { TimeFormat } from '../site/preferences'
import { DAY_MINUTES, formatClock } from './clockTexts'
import type { ScheduleRow } from './scheduleRows'
import { type Span, toScheduleBars, toStoreHours, toStoreSpans } from './weekPlan'

const DAYS = ['Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat', 'Sun']

/**
 * Minute 1800 is day 1 and reads "Tue 06:00". Sunday is the last day that has a name, so bars must
 * end within the week.
 */
function describeSpan({ start, end }: Span) {
  const moment = (minute: number) =>
    `${DAYS[Math.floor(minute / DAY_MINUTES)]} ${formatClock(minute, TimeFormat.FORMAT_24)}`
  return `${moment(start)} to ${moment(end)}`
}

/** The same hours on every day: "06:00-22:00". */
function storeOpen(hours: string) {
  // "12:30 AM" splits into hour, minute and units; on the 24-hour clock the units stay undefined.
  const [open, close] = hours.split('-').map((text) => {
    const [hour, minute, units] = text.split(/[: ]/)
    return { hour, minute, units }
  })
  return toStoreHours(DAYS.map(() => ({ open, close })))
}

// biome-ignore format: a table reads best with one row to a line
test.for<[string, on: string, off: string, days: string, bars: string[], store?: string]>([
  ['overnight, into a scheduled day only', '22:00', '06:00', 'MT', ['Mon 22:00 to Tue 06:00', 'Tue 22:00 to Tue 23:59']],
  ['over the end of the week', '10:00 PM', '06:00 AM', 'SM', ['Sun 22:00 to Sun 23:59', 'Mon 00:00 to Mon 06:00', 'Mon 22:00 to Mon 23:59']],
  ['Saturday into Sunday', '23:45', '00:15', 'SA', ['Sun 23:45 to Sun 23:59', 'Sat 23:45 to Sun 00:15']],
  ['until midnight', '11:30 PM', '12:00 AM', 'SM', ['Sun 23:30 to Sun 23:59', 'Mon 23:30 to Mon 23:59']],
  ['without an end', '00:00', '-', 'RF', ['Thu 00:00 to Thu 00:00', 'Fri 00:00 to Fri 00:00']],
  ['without a start', '', '06:00', 'M', []],
  ['relative', '+00:30', '-01:10', 'W', ['Wed 08:15 to Wed 20:50'], '07:45-22:00'],
  ['relative, from the day before if that is scheduled', '-01:00', '+00:00', 'TW', ['Tue 00:00 to Tue 12:00', 'Tue 23:30 to Wed 12:00'], '12:30 AM-12:00 PM'],
  ['relative, from the week before', '-01:00', '+00:00', 'SM', ['Sun 00:00 to Sun 12:00', 'Sun 23:30 to Sun 23:59', 'Mon 00:00 to Mon 12:00'], '00:30-12:00'],
  ['relative to a closing at midnight', '+00:00', '+00:30', 'MT', ['Mon 06:00 to Tue 00:30', 'Tue 06:00 to Tue 23:59'], '06:00-00:00'],
  ['relative to a closing after midnight', '+00:00', '-02:30', 'M', ['Mon 06:00 to Mon 23:30'], '06:00-02:00'],
  ['relative, and over before it begins', '+02:00', '-02:00', 'M', [], '10:00-13:00'],
  ['relative at its end only', '05:00', '+00:30', 'M', ['Mon 05:00 to Mon 22:30']],
])('bars: %s', ([, on_time, off_time, weekdays, bars, store = '06:00-22:00']) => {
  // A signed time counts from the store's hours, with + or - at the start for the opening and at
  // the end for the closing: open 07:45-22:00, "+00:30" and "-01:10" give 08:15 to 20:50. A
  // closing at 02:00 belongs to the next day, so "-02:30" gives 23:30. A bar crosses midnight only
  // between two scheduled days, and is split where Sunday meets Monday.
  const row = { on_time, off_time, weekdays }
  expect(toScheduleBars([row], 'device', storeOpen(store)).map(describeSpan)).toEqual(bars)
})

test("a zone follows each day's own hours, and is not drawn on a day whose hours are unknown", () => {
  const day = (hour: string) => ({ open: { hour, minute: '00' }, close: { hour: '20' } })
  // The list runs from Monday to Sunday, so the empty record is Tuesday and the opening at 11 is
  // Sunday. A closing without minutes counts as 20:00.
  const hours = toStoreHours([day('06'), {}, ...['07', '07', '07', '08', '11'].map(day)])
  const bars = toScheduleBars([{ on: '-00:30', off: '+00:00', days: 'SMT - A' }], 'lighting', hours)
  expect(bars.map(describeSpan)).toEqual([
    'Sun 10:30 to Sun 20:00',
    'Mon 05:30 to Mon 20:00',
    'Sat 07:30 to Sat 20:00',
  ])
})

test("a schedule's periods share a lane, given out from Sunday on", () => {
  const row = (id: string, weekdays: string, index?: string): ScheduleRow => ({
    id,
    index,
    weekdays,
    on_time: '01:00',
    off_time: '02:00',
  })
  // Both rows of schedule 4 share a lane, although 5 comes first because it runs on Sunday. Rows
  // with the id "-" are kept apart by their index.
  const rows = [row('4', 'M'), row('4', 'M'), row('5', 'S'), row('-', 'M', 'a'), row('-', 'M', 'b')]
  const lanes = toScheduleBars(rows, 'device', new Map()).map(
    ({ row, lane }) => `${row.id}:${lane}`,
  )
  expect(lanes).toEqual(['5:0', '4:1', '4:1', '-:2', '-:3'])
})

test.for([
  ['06:00 AM-12:00 PM', 'Mon 06:00 to Mon 12:00'],
  ['06:00 AM-12:00 AM', 'Mon 06:00 to Mon 23:59'],
  ['00:00-00:00', 'Mon 00:00 to Mon 23:59'],
  ['06:00-02:00', 'Mon 06:00 to Mon 23:59'],
  ['06:00-05:30', 'Mon 06:00 to Mon 05:30'],
] as const)('a store open %s is drawn %s', ([hours, bar]) => {
  // All days have the same hours, so the first span, Monday's, is enough. A closing at midnight or
  // at 02:00 is drawn up to 23:59 of the same day.
  expect(toStoreSpans(storeOpen(hours)).map(describeSpan)[0]).toBe(bar)
})
