import { expect, test } from 'vitest'
import { formatDate, formatDateTime, getUnitPreferences } from './preferences'

test.each([
  ['0', '0', 0, '03/05/24 12:07:09 AM'],
  ['1', '0', 12, '03/05/2024 12:07:09 PM'],
  ['2', '0', 13, '05/03/24 01:07:09 PM'],
  ['3', '1', 13, '05/03/2024 13:07:09'],
  [undefined, undefined, 0, '05/03/2024 00:07:09'],
])('date format %s with time format %s at hour %i', (dateformat, timeformat, hour, text) => {
  const preferences = getUnitPreferences({ dateformat, timeformat })
  expect(formatDateTime(preferences, new Date(2024, 2, 5, hour, 7, 9))).toBe(text)
})

test('a date needs a format', () => {
  expect(() => formatDate(undefined)).toThrow('Invalid date format')
})
