/*
 * Checks the time picker's helpers with tables of inputs and expected results: parsing and
 * building a value, accepting typed text, formatting for display and stepping a number. The
 * functions are called directly, with no component drawn. Only the last test changes the
 * environment, by setting the time zone and the date.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import {
  buildTimeValue,
  formatTimePickerValue,
  getClock,
  isValidRelativeTime,
  isValidTimeInput,
  parseTimeValue,
  RelativeFieldPosition,
  stepWithin,
  toTimePickerValue,
  twoDigits,
} from './timeValues'

// No text gives hour 0 on the 12-hour clock too, whereas 00:15:00 gives 12 AM, because the empty
// case returns before the clock is applied. In x:y the unreadable hour becomes 0, but the minute
// stays undefined.
test.each([
  [undefined, true, [0, 0, 'AM', 'after']],
  ['13:05:00', false, [13, 5, 'PM', 'after']],
  ['13:05:00', true, [1, 5, 'PM', 'after']],
  ['00:15:00', true, [12, 15, 'AM', 'after']],
  ['12:00:00', true, [12, 0, 'PM', 'after']],
  ['-01:30:00', false, [1, 30, 'AM', 'before']],
  ['-00:30:00', false, [0, 30, 'AM', 'before']],
  ['-12:30:00', true, [12, 30, 'AM', 'before']],
  ['x:y', false, [0, undefined, 'AM', 'after']],
] as const)('%s on the 12-hour clock (%s) reads as %j', (text, useMeridiem, parts) => {
  const [hours, minutes, meridiem, relativeModeValue] = parts
  expect(parseTimeValue(text, useMeridiem)).toEqual({ hours, minutes, meridiem, relativeModeValue })
})

// The minus is paired with the 24-hour clock only. On the 12-hour clock -00:30:00 and -12:30:00
// both parse to 12 AM, so the parts alone cannot tell which one to build.
test.each([
  ['', false],
  ['', true],
  ['-', false],
])('every hour with the sign "%s" is built back as it was (12-hour: %s)', (sign, useMeridiem) => {
  const values = Array.from({ length: 24 }, (_, hours) => `${sign}${twoDigits(hours)}:30:00`)
  const rebuilt = values.map((value) => {
    const parts = parseTimeValue(value, useMeridiem)
    return buildTimeValue({ ...parts, useMeridiem, relativeMode: parts.relativeModeValue })
  })
  expect(rebuilt).toEqual(values)
})

test.each([
  ['09:30', false, '09:30:00'],
  ['01:30 pm', true, '13:30:00'],
  ['12:00 AM', true, '00:00:00'],
  ['12:00 Pm', true, '12:00:00'],
  ['9:30', false, false],
  ['24:00', false, false],
  ['09:60', false, false],
  ['', false, false],
  ['09:30', true, false],
  ['00:30 AM', true, false],
])('typing "%s" (12-hour: %s) gives %s', (text, useMeridiem, value) => {
  // Text that fails the check leaves false as the result, so toTimePickerValue sees complete times
  // only.
  expect(isValidTimeInput(text, useMeridiem) && toTimePickerValue(text, useMeridiem)).toBe(value)
})

test('the value form has seconds and at most a minus', () => {
  const valid = ['23:59:59', '-01:30:00', '1:2:3']
  const invalid = ['+01:30:00', '--01:30:00', '24:00:00', '01:30', '01:60:00', '']
  expect([...valid, ...invalid].filter(isValidRelativeTime)).toEqual(valid)
})

test('the hour field of the 12-hour clock takes a first zero, but no hour that it lacks', () => {
  const texts = ['0', '00', '7', '07', '12', '13', 'a']
  expect(texts.filter((text) => getClock(true).hourText.test(text))).toEqual(['0', '7', '07', '12'])
})

test.each([
  [{ timePickerValue: '13:05:00', timeFormat: 'hh:mm a' }, '01:05 PM'],
  [{ timePickerValue: '01:30:00', isRelativeMode: true }, '01:30 After'],
  [
    {
      timePickerValue: '-00:30:00',
      isRelativeMode: true,
      relativeFieldPosition: RelativeFieldPosition.LEFT,
      labels: { before: 'early', after: 'late' },
    },
    'Early 00:30',
  ],
  [{}, undefined],
])('%j is shown as %s', (options, text) => {
  expect(formatTimePickerValue({ timeFormat: 'HH:mm', ...options })).toBe(text)
})

// The row with 99 starts outside the range: 98 is still above 23, and a step down then lands on 23
// instead of wrapping to 0.
test.each([
  [59, 1, 0, 59, 0],
  [0, -1, 0, 23, 23],
  [1, -1, 1, 12, 12],
  [undefined, 1, 0, 59, 1],
  [undefined, -1, 0, 59, 59],
  [99, -1, 0, 23, 23],
] as const)('%s stepped by %i within %i to %i is %i', (value, step, min, max, result) => {
  expect(stepWithin(value, step, min, max)).toBe(result)
})

test('an hour that the clocks skip today is shown all the same', () => {
  vi.stubEnv('TZ', 'Europe/Berlin')
  // Month 2 is March, and on this day Berlin goes from 02:00 straight to 03:00.
  vi.setSystemTime(new Date(2024, 2, 31, 12))
  // Registered before the expectation, so the clock and the zone are restored even if it fails.
  onTestFinished(() => void vi.useRealTimers().unstubAllEnvs())
  expect(formatTimePickerValue({ timePickerValue: '02:30:00', timeFormat: 'HH:mm' })).toBe('02:30')
})
