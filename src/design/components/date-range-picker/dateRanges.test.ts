/*
 * Checks the date arithmetic by itself, without rendering a picker. The tables write a range as
 * two days of March 2024, with 0 for a missing date.
 */
import { expect, test } from 'vitest'
import { addDayToRange, PRESETS, presetRange, rangeText, withoutInvalidDates } from './dateRanges'

const march = (day?: number) => (day ? new Date(2024, 2, day) : undefined)
const range = ([start, end]: readonly number[]) => ({
  startDate: march(start),
  endDate: march(end),
})

// A half range keeps the spaces on both sides of the left-out dash, which gives two blanks after a
// lone start or before a lone end.
test.each([
  [[1, 7], 'yyyy-MM-dd', false, '2024-03-01 - 2024-03-07'],
  [[7, 7], 'MM/DD/YY', false, '03/07/24'],
  [[1, 0], 'yyyy-MM-dd', false, '2024-03-01  '],
  [[0, 7], 'DD/MM/YYYY', false, '  07/03/2024'],
  [[1, 7], 'yyyy-MM-dd', true, '2024-03-01'],
  [[0, 7], 'yyyy-MM-dd', true, ''],
  [[0, 0], 'yyyy-MM-dd', false, ''],
])('days %j as %s, one day %s: "%s"', (days, pattern, isOneDay, text) => {
  expect(rangeText(range(days), pattern, isOneDay)).toBe(text)
})

test('an invalid date counts as none', () => {
  const given = { startDate: new Date(Number.NaN), endDate: march(7) }
  expect(withoutInvalidDates(given)).toEqual(range([0, 7]))
})

// The month matters when a single day is left: from 5 to 9, a click on 5 in the first month leaves
// a lone start. Clicking the 5th again when it is the whole range empties it, save with 'only',
// which falls back on the clicked day.
test.each([
  [[0, 0], 5, 'first', [5, 0]],
  [[0, 0], 5, 'second', [0, 5]],
  [[0, 0], 5, 'only', [5, 5]],
  [[5, 0], 9, 'first', [5, 9]],
  [[5, 0], 2, 'first', [2, 5]],
  [[0, 9], 5, 'first', [5, 9]],
  [[0, 9], 12, 'second', [9, 12]],
  [[5, 9], 12, 'second', [5, 12]],
  [[5, 9], 5, 'first', [5, 0]],
  [[5, 9], 9, 'second', [0, 9]],
  [[5, 5], 5, 'first', [0, 0]],
  [[5, 5], 5, 'only', [5, 5]],
] as const)('%j and a click on %i in the %s month give %j', (before, day, month, after) => {
  expect(addDayToRange(range(before), new Date(2024, 2, day), month)).toEqual(range(after))
})

test('presets keep the time of day and end on the last day of a shorter month', () => {
  const at = (year: number, month: number, day: number) => new Date(year, month - 1, day, 14, 30)
  const now = at(2024, 5, 31)
  // From 31 May, one month back is 30 April and three are 29 February. The `{}` belongs to "From -
  // to", as `toEqual` ignores keys that are undefined.
  expect(PRESETS.map((entry) => presetRange(entry, now))).toEqual([
    ...[now, at(2024, 5, 24), at(2024, 4, 30), at(2024, 2, 29), at(2023, 5, 31)].map(
      (startDate) => ({ startDate, endDate: now }),
    ),
    {},
    { startDate: now, endDate: now },
  ])
})
