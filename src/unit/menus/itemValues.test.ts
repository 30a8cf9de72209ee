import { describe, expect, test, vi } from 'vitest'
import { parseDateTimeItem, parseTimeOfDay } from './itemTimes'
import {
  getChoices,
  getNumberRules,
  getStoredChoice,
  getUnitText,
  parseDuration,
  toTimeChange,
} from './itemValues'
import { applyTimeEdit } from './timeEntry'

test.for([
  [
    { token: '7|', type: '514' },
    { min: -5, max: 25, step: 0.01, precision: 2, field: 'fVal' },
  ],
  [
    { token: '7|', type: '516' },
    { min: -0.05, max: 0.25, step: 0.0001, precision: 4 },
  ],
  [
    { token: '7|', type: '512' },
    { min: -50, max: 250, step: 1, precision: undefined },
  ],
  [
    { token: '6|', type: '514' },
    { min: -500, max: 2500, step: 1, field: 'iVal' },
  ],
])('the limits -500 and 2500 of %o mean %o', ([codes, rules]) => {
  expect(getNumberRules({ ...codes, min: '-500', max: '2500' })).toMatchObject({ ...rules })
})

test.for([
  ['-12.5 °C', '°C'],
  ['12 m3/h', 'm3/h'],
  ['1,234.5 kWh', 'kWh'],
  ['- °C', '°C'],
  ['  2.0 °C', '°C'],
  ['  - °C', '°C'],
  ['7', ''],
  [undefined, ''],
])('"%s" is measured in "%s"', ([value, unit]) => {
  expect(getUnitText({ value })).toBe(unit)
})

test.for([
  { stored: { iVal: '2', value: ' Day  rate' }, value: '2', label: 'Day rate' },
  { stored: { iVal: '', iti: '3', value: 'Night' }, value: '3', label: 'Night' },
  { stored: { iVal: '1', value: 'Night' }, value: '3', label: 'Night' },
  { stored: { iVal: '1', value: 'Night' }, isFileList: true, value: '1', label: 'Day rate' },
  { stored: { iVal: '1', value: 'Unheard of' }, value: '1', label: 'Unheard of' },
])('a select that holds $stored shows $label', ({ stored, isFileList = false, ...choice }) => {
  const listdata = [
    { datavalue: '1', _: 'Day rate' },
    { datavalue: '2', _: ' Day \n rate ' },
    { datavalue: '', iti: '3', _: 'Night' },
  ]
  expect(getStoredChoice(stored, getChoices({ listdata }), isFileList)).toEqual(choice)
})

test.for([
  ['9:30 pm', '21:30', '09:30'],
  ['12:05 AM', '00:05', '12:05'],
  ['12:05PM', '12:05', undefined],
  ['23:59', '23:59', '23:59'],
  ['13:00 PM', undefined, '13:00'],
  ['48:00', undefined, '48:00'],
  ['-1:30', undefined, '-01:30'],
  ['-00:00', undefined, '00:00'],
  ['Sunrise', undefined, undefined],
])('"%s" is the time %s and the duration %s', ([text, time, duration]) => {
  expect([parseTimeOfDay(text), parseDuration(text)]).toEqual([time, duration])
})

test.for([
  ['9|', '0', '21:30', '2130', '09:30 PM'],
  ['9|', '0', '09:30', '930', '09:30 AM'],
  ['9|', '0', '00:15', '015', '12:15 AM'],
  ['9|', '1', '09:30', '0930', '09:30'],
  ['10|', '1', '-01:30', '-0130', '-01:30'],
  ['10|', '0', '14:00', '1400', '+14:00'],
] as const)('token %s with tf %s writes %s as %s and shows %s', ([token, tf, time, ival, text]) => {
  expect(toTimeChange({ token, tf }, time)).toEqual({
    ival,
    valueProperty: 'value',
    tmpValue: text,
  })
})

test.for(['Pacific/Auckland', 'America/New_York', 'Europe/Copenhagen'])(
  'a date row shows the same day in %s, on both sides of a clock change',
  (zone, { onTestFinished }) => {
    vi.stubEnv('TZ', zone)
    onTestFinished(() => void vi.unstubAllEnvs())
    for (const [month, time, shown] of [
      ['01', '00:15', '05/01/2024 12:15 AM'],
      ['01', '23:45', '05/01/2024 11:45 PM'],
      ['07', '00:15', '05/07/2024 12:15 AM'],
      ['07', '23:45', '05/07/2024 11:45 PM'],
    ] as const) {
      const iVal = String(Date.parse(`2024-${month}-05T${time}Z`) / 1000)
      const [date] = parseDateTimeItem({ iVal, value: shown })
      expect(date.toLocaleString('sv')).toBe(`2024-${month}-05 ${time}:00`)
    }
  },
)

test('a date that starts with a blank for its missing digit has its time', () => {
  expect(parseDateTimeItem({ iVal: '0', value: ' 5/07/2024 23:45' })[1]).toBe('23:45')
})

describe('a keystroke in a time field', () => {
  // "|" is the caret, and "[...]" a selection. Without a key, Backspace is pressed.
  test.for([
    ['12', '|05:30', '1', '1|0:30'],
    ['12', '|05:30', '0', '0|0:30'],
    ['12', '|05:30', '7', '07:|30'],
    ['12', '1|0:30', '2', '12:|30'],
    ['12', '1|0:30', '3', '1|0:30'],
    ['12', '[12:30]', '1', '1|2:30'],
    ['24', '|08:15', '2', '2|0:15'],
    ['24', '|04:15', '2', '2|0:15'],
    ['24', '2|0:15', '4', '2|0:15'],
    ['24', '10|:45', '3', '10:3|5'],
    ['24', '10:|45', '6', '10:|45'],
    ['24', '10:|45', ':', '10:|45'],
    ['24', '10:4|5', '9', '10:49|'],
    ['24', '10:45|', '1', '10:45|'],
    ['24', '[10:45]', 'x', '|10:45'],
    ['24', '[10:45]', '7:05', '07:05|'],
    ['12', '[10:45]', '21:00', '|10:45'],
    ['24', '10:4|5', undefined, '10|:05'],
    ['24', '10:|45', undefined, '10|:45'],
    ['24', '[12]:45', undefined, '|00:45'],
    ['12', '[10:45]', undefined, '|00:00'],
  ] as const)('%s hours: %s and "%s" give %s', ([format, before, key, after]) => {
    const [head = '', ...rest] = before.split(/[|[\]]/)
    const kept = key || rest.length > 1 ? head + (key ?? '') : head.slice(0, -1)
    const edited = { text: kept + rest.at(-1), caret: kept.length }

    const { text, caret } = applyTimeEdit(format, head + rest.join(''), edited, key)
    expect(`${text.slice(0, caret)}|${text.slice(caret)}`).toBe(after)
  })
})
