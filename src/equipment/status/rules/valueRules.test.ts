/*
 * Pins down how value texts are split for large display, how a parameter is matched to an entry or
 * a tag, and when a parameter counts as switched on. The look-ups run against the real default
 * set, so the positions used here depend on the order of that table.
 */
import { describe, expect, test } from 'vitest'
import { findStatusParameter, findTagParameter, isSwitchedOn, readSchematicValue } from './lookups'
import { EquipmentStatusParamsKey, getStatusParameterSet } from './parameterSets'
import { toStatusRecord } from './statusRecord'
import { splitMainValue } from './valueText'

describe('value texts', () => {
  // The number has to be tried before the signs for a missing value: `-3 °C` also begins with a
  // dash and would otherwise lose its value. `12:30` and `1.2.3` do start with a number, but a
  // separator and a digit follow it, so they stay whole.
  test.each([
    ['4.56 °C', '4.6', '°C'],
    ['-3 °C', '-3.0', '°C'],
    ['0 %', '0.0', '%'],
    ['NaN bar', '-', 'bar'],
    ['NaN', '-', ''],
    ['12 m3/h', '12.0', 'm3/h'],
    ['350 ppm CO2', '350.0', 'ppm CO2'],
    ['-12.5 kW-h', '-12.5', 'kW-h'],
    ['1,234.5 kWh', '1234.5', 'kWh'],
    ['-1,234,567 l', '-1234567.0', 'l'],
    ['NaN m3/h', '-', 'm3/h'],
    ['- m3/h', '-', 'm3/h'],
    ['- kW', '-', 'kW'],
    ['-', '-', ''],
    ['--- ', '-', ''],
    ['', '-', ''],
    [undefined, '-', ''],
    ['OffLn', '-', ''],
    ['  2.0 °C ', '2.0', '°C'],
    ['  NaN °C', '-', '°C'],
    ['   ', '-', ''],
    ['On', 'On', ''],
    ['Stand-by', 'Stand-by', ''],
    ['CO2 leak', 'CO2 leak', ''],
    ['12:30', '12:30', ''],
    ['1.2.3', '1.2.3', ''],
  ])('%s is shown large as %s %s', (text, value, symbol) => {
    expect(splitMainValue(text)).toEqual({ value, symbol })
  })
})

describe('look-ups', () => {
  const entries = getStatusParameterSet(EquipmentStatusParamsKey.DEFAULT)

  // Position 1 has an empty tag and position 14 an empty id and no name. Two empty or absent
  // fields must not count as equal, or unrelated parameters would match.
  test.each([
    ['its tag', 0, { tag: 'casetemp1' }, true],
    ['its id and name', 1, { vid: '2613', name: 'u91 Cutout temp.' }, true],
    ['its id alone', 1, { vid: '2613', name: 'Another' }, false],
    ['its name with the leading blank', 4, { vid: '2531', name: ' u16 S4 ait temp.' }, true],
    ['its name without that blank', 4, { vid: '2531', name: 'u16 S4 ait temp.' }, false],
    ['the name that both lack', 14, { vid: '' }, false],
  ])('an entry is matched by %s: %i, %o, %s', (_, position, parameter, isFound) => {
    // Compared by identity: the look-up has to return the very object from the list.
    expect(findStatusParameter([parameter], entries[position]) === parameter).toBe(isFound)
  })

  test('the first match of either kind wins, unless only tags count', () => {
    const byCode = { vid: '2532', name: 'u17 Ther air' }
    const byTag = { tag: 'casetemp1' }
    expect(findStatusParameter([byCode, byTag], entries[0])).toBe(byCode)
    expect(findStatusParameter([byCode, byTag], entries[0], true)).toBe(byTag)
  })

  // `sd` occurs twice, first by name and then by tag; 80 °C is expected, so a tag beats a name
  // even from further down.
  const parameters = [
    { name: 'SsA suction gas', value: '5 °C' },
    { name: 'Sd Discharge Gas', value: '70 °C' },
    { tag: 'sd', value: '80 °C' },
    { tag: 'po', value: 'NaN bar' },
    { tag: 'pc', value: '' },
  ]

  test.each([
    ['ss', '5 °C'],
    ['sd', '80 °C'],
    ['po', '- bar'],
    ['pc', 'fallback'],
    ['vhp', 'fallback'],
  ])('a schematic reads %s as %s', (tag, text) => {
    expect(readSchematicValue(tag, { parameters }, 'fallback')).toBe(text)
  })

  // On line, the list's value is appended and found. Off line it is left out, and without a
  // fallback the result is undefined.
  test.each([
    ['1', '2.5 bar'],
    ['0', undefined],
  ])('with online %s, a value that only the list had reads %s', (online, text) => {
    const polled = { id: '0-1', deviceType: 'refrig', groupType: 3, online } as const
    const listed = { parameters: [{ tag: 'po', value: '2.5 bar' }] }
    expect(readSchematicValue('po', toStatusRecord(polled, [], listed))).toBe(text)
  })

  // The same `NaN bar` that a schematic shows as `- bar`.
  test('a fixed row reads NaN as zero', () => {
    expect(findTagParameter('po', { parameters })?.value).toBe('0.0 bar')
  })
})

// The word for on may be in the page's language or English, in any case and with blanks around it.
// `Ein` is neither, so there `parval` decides.
test.each([
  [{ value: 'Ein', parval: '1' }, true],
  [{ value: 'Aus', parval: '0' }, false],
  [{ value: 'MARCHE' }, true],
  [{ value: 'on' }, true],
  [{ value: ' On ' }, true],
  [{ value: 'Off' }, false],
  [undefined, false],
])('on a French page, %j is on: %s', (parameter, isOn) => {
  expect(isSwitchedOn(parameter, () => 'Marche')).toBe(isOn)
})
