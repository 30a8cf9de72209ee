/*
 * Checks the calendar's date, slot, layout, merging and placement rules as plain functions,
 * without rendering a component. Events are written as time ranges that serve as their ids too, so
 * the tables can state input and expected result in the same short strings. The helpers turn these
 * into dates on one fixed day, and most results are turned back into minutes, clock times or ids
 * before they are compared.
 */
import { endOfDay, format, setHours, subDays } from 'date-fns'
import { describe, expect, onTestFinished, test, vi } from 'vitest'
import { mergeRange } from './eventChanges'
import { layoutColumnEvents } from './eventLayout'
import { blockStyle, tooltipPlace } from './placement'
import { createTimeSlotGetter } from './timeSlots'
import {
  eventsOfDay,
  getWeekDays,
  gutterLabel,
  isCovered,
  manipulateDate,
  markerLabel,
} from './weekDates'

/** A time on Wednesday, 17 January 2024; hours past 23 lie on the days after. */
function at(time: string) {
  const [hours, minutes] = time.split(':').map(Number)
  return new Date(2024, 0, 17, hours, minutes)
}

function event(id: string) {
  // "22:00-54:00" ends at 06:00 two days later, as 54 is 48 + 6, so one string can describe an
  // event across several days.
  const [start = '', end = ''] = id.split('-')
  return { id, startDate: at(start), endDate: at(end) }
}

const clock = (date: Date) => format(date, 'HH:mm')
const slotsOf = (min: Date) => createTimeSlotGetter({ min, max: endOfDay(min), timeStep: 10 })
const slots = slotsOf(at('00:00'))

describe('the week', () => {
  test.each([15, 17, 21])('weekdays run from Monday to Sunday, seen from the %ith', (today) => {
    // Sunday is day 0 but has to come last, on the 21st and not the 14th. The late base time shows
    // that its seconds do not leak into the result.
    const dates = [1, 6, 0].map((day) =>
      manipulateDate(day, 8, 30, new Date(2024, 0, today, 23, 59, 59)),
    )
    expect(dates).toEqual([15, 20, 21].map((day) => new Date(2024, 0, day, 8, 30)))
  })

  test('may start on another day', () => {
    expect(getWeekDays(at('12:00'), 0).map((day) => day.getDate())).toEqual([
      14, 15, 16, 17, 18, 19, 20,
    ])
  })

  test('an event belongs to every day it touches', () => {
    const days = getWeekDays(at('00:00'), 1).filter(
      (day) => eventsOfDay([event('22:00-54:00')], day).length,
    )
    expect(days.map((day) => day.getDate())).toEqual([17, 18, 19])
  })

  test('an enabled event covers its start but not its end', () => {
    const events = [
      event('08:00-09:00'),
      event('10:00-10:00'),
      { ...event('11:00-12:00'), disabled: true },
    ]
    const times = ['07:50', '08:00', '08:50', '09:00', '10:00', '11:30']
    // 09:00 is free because an end is exclusive, yet the event without length at 10:00 still
    // covers its own start.
    expect(times.filter((time) => isCovered(events, at(time)))).toEqual(['08:00', '08:50', '10:00'])
  })

  test('labels are short on either clock', () => {
    expect(gutterLabel(at('08:00'), 'HH:mm')).toBe('08')
    expect(gutterLabel(at('20:00'), 'hh:mm A')).toBe('08 pm')
    expect(markerLabel(at('08:30'), 'hh:mm A')).toBe('08:30')
  })
})

describe('slots', () => {
  // An empty range is drawn as the slot before it, except at midnight, where no room is left
  // above. A range that runs into the next day stops at minute 1440.
  test.each([
    ['06:00-12:00', 360, 720],
    ['08:00-08:00', 470, 480],
    ['00:00-00:00', 0, 0],
    ['22:00-30:00', 1320, 1440],
  ])('%s is drawn from minute %i to %i', (id, from, to) => {
    const { startDate, endDate } = event(id)
    const { top, height } = blockStyle(slots.getRange(startDate, endDate))
    // One percent of a day is 14.4 minutes: 06:00 lies at 25 percent, and 25 * 14.4 = 360.
    const minutes = [top, height].map((percent) =>
      Math.round(Number.parseFloat(`${percent}`) * 14.4),
    )
    expect(minutes).toEqual([from, to - from])
  })

  test('a point finds its slot, at most the end of the day', () => {
    // The column is 1440 pixels high, one per minute. At 609 the point lies 509 minutes down, at
    // 08:29, which belongs to the slot of 08:20; points outside are held to the nearest end.
    const found = [0, 609, 610, 5000].map((y) =>
      slots.closestTimeSlotFromPoint({ y }, { top: 100, bottom: 1540 }),
    )
    expect(found).toEqual(['00:00', '08:20', '08:30', '24:00'].map(at))
    expect(['08:20', '23:50', '24:00'].map(at).map(slots.nextTimeSlot)).toEqual(
      ['08:30', '24:00', '24:10'].map(at),
    )
  })

  test('are made anew only for another span or step', () => {
    // An end at 23:59 counts as the same span as the end of the day, so the very same getter comes
    // back.
    expect(slots.update(at('00:00'), at('23:59'), 10)).toBe(slots)
    expect(slots.update(at('00:00'), at('23:59'), 30).groups[1]?.map(clock)).toEqual([
      '01:00',
      '01:30',
    ])
  })

  test.each([
    ['Europe/Berlin', '2024-03-31'],
    ['Europe/Berlin', '2024-10-27'],
    // This Sunday has no midnight: it begins at 01:00.
    ['America/Santiago', '2024-09-08'],
  ])('noon stays in the middle all week when the clocks change in %s on %s', (zone, sunday) => {
    // Must come before the dates are built, since they are read in local time.
    vi.stubEnv('TZ', zone)
    onTestFinished(() => void vi.unstubAllEnvs())
    const date = new Date(`${sunday}T12:00`)
    // Proves that the zone took effect and the clocks do change; without it the checks below could
    // pass on ordinary days.
    expect(subDays(date, 1).getTimezoneOffset()).not.toBe(date.getTimezoneOffset())
    for (const day of getWeekDays(date, 0)) {
      const [daySlots, noon] = [slotsOf(day), setHours(day, 12)]
      expect(daySlots.groups).toHaveLength(24)
      expect(daySlots.getRange(noon, endOfDay(noon)).top).toBe(50)
      expect(daySlots.closestTimeSlotToPosition(0.5)).toEqual(noon)
    }
  })
})

// Each pair is width and offset in percent. In the first row 08:00-10:00 is 85 wide and so reaches
// under its neighbour at 50, while 10:00-11:00 only touches its end and gets the full width.
test.each([
  { '08:00-10:00': [85, 0], '10:00-11:00': [100, 0], '08:00-09:00': [50, 50] },
  { '08:00-09:00': [85, 0], '08:15-09:00': [50, 50] },
  { '08:00-10:00': [57, 0], '08:10-09:00': [57, 33], '08:20-09:30': [33, 67] },
  { '08:00-14:00': [85, 0], '09:00-10:00': [50, 50], '11:00-12:00': [50, 50] },
])('overlapping events get their order, widths and offsets: %j', (expected) => {
  // Passed in reverse, so that an order merely copied from the input would fail.
  const layout = layoutColumnEvents(Object.keys(expected).reverse().map(event), slots)
  const places = layout.map(({ event, style }) => [
    event.id,
    [style.width, style.xOffset].map(Math.round),
  ])
  expect(places).toEqual(Object.entries(expected))
})

const [A, B] = ['08:00-09:00', '11:00-12:00']

// Touching counts as meeting: 10:00-11:00 joins B, which starts at 11:00. An event swallowed whole
// is deleted, and a resized event that ends inside another is deleted while the other grows over
// both.
test.each([
  ['09:10-10:00', undefined, ['create new as 09:10-10:00']],
  ['08:30-09:30', undefined, [`edit ${A} as 08:00-09:30`]],
  ['10:00-11:00', undefined, [`edit ${B} as 10:00-12:00`]],
  ['10:00-13:00', undefined, [`delete ${B} as ${B}`, 'create new as 10:00-13:00']],
  ['08:30-13:00', undefined, [`edit ${A} as 08:00-13:00`, `delete ${B} as ${B}`]],
  ['08:00-08:30', A, [`edit ${A} as 08:00-08:30`]],
  ['08:00-11:30', A, [`delete ${A} as ${A}`, `edit ${B} as 08:00-12:00`]],
  ['08:00-13:00', A, [`delete ${B} as ${B}`, `edit ${A} as 08:00-13:00`]],
])('selecting %s (resizing %s) reports %j', (range, resized, expected) => {
  const changes = mergeRange(event(range), [A, B].map(event), resized ? event(resized) : undefined)
  const described = changes.map(
    ({ mode, event: { id, startDate, endDate } }) =>
      `${mode} ${[A, B].includes(id) ? id : 'new'} as ${clock(startDate)}-${clock(endDate)}`,
  )
  expect(described).toEqual(expected)
})

test('a tooltip turns away from near edges', () => {
  const place = (right: number, bottom: number) =>
    tooltipPlace({ x: 110, y: 320 }, { top: 300, left: 100, right: 142 }, { right, bottom })
  // The pointer is 10 right of and 20 below the block's corner, and 25 more on each axis gives 35
  // and 45. One pixel less room moves the tooltip 200 left and 150 up.
  expect(place(342, 520)).toEqual({ left: 35, top: 45 })
  expect(place(341, 519)).toEqual({ left: -165, top: -105 })
})
