/*
 * Follows device records into rows, and rows into CSV text and PDF pages, and checks the report's
 * name. The functions under test work on plain values, so no simulated unit is needed.
 */
import { expect, test } from 'vitest'
import {
  formatRefrigerationCsv,
  getRefrigerationReportName,
  toRefrigerationPages,
  toRefrigerationRows,
} from './refrigerationReport'

const TEXTS: Record<string, string> = { t299: 'No', t298: 'Yes', t63: 'Off', t64: 'On' }
const t = (key: string) => TEXTS[key] ?? key

// Columns 4 and 5 are alarm and defrost. A word of the other column counts for nothing, and
// "constructor" is a name that plain objects inherit, which a careless lookup would find.
test.each([
  ['0', '0', ['No', 'Off']],
  ['1', '1', ['Yes', 'On']],
  ['No', 'Off', ['No', 'Off']],
  ['Yes', 'On', ['Yes', 'On']],
  ['On', 'Yes', ['', '']],
  ['constructor', undefined, ['', '']],
])('alarm %s and defrost %s read %j', (alarm, defrost, texts) => {
  expect(toRefrigerationRows([{ alarm, defrost }], t)[0]?.slice(4, 6)).toEqual(texts)
})

test("a unit's words in the user's language count too", () => {
  const german: Record<string, string> = { t298: 'Ja', t299: 'Nein', t63: 'Aus', t64: 'Ein' }
  const rows = toRefrigerationRows([{ alarm: 'Ja', defrost: 'Aus' }], (key) => german[key] ?? key)
  expect(rows[0]?.slice(4, 6)).toEqual(['Ja', 'Aus'])
})

test('the CSV quotes every value, leaves a missing one out and disarms a formula', () => {
  const devices = [
    { name: ' 19" deli, A\\B ', value: '-18.0 °C', ctrl_val: '', alarm: '1', addr: '00-4' },
    { name: '=1+1', modelname: 'M', defrost: '1' },
  ]
  // A missing model leaves nothing between the commas, while an empty set point or an unknown
  // state is a quoted empty text. The reading with a minus sign stays as it is.
  expect(formatRefrigerationCsv(toRefrigerationRows(devices, t)).split('\r\n')).toEqual([
    'Devicename,Model,CurrentValue,SetPoint,Alarm,Defrost,Address',
    '"19"" deli, A\\B",,"-18.0 °C","","Yes","","00-4"',
    `"'=1+1","M",,,"","On",`,
  ])
})

// A page has 29 lines, and a name takes one per 30 characters begun. Names of 31 take two, so 14
// rows fill 28 lines and the next does not fit. A name of 900 needs 30 lines and still gets a
// page, alone.
test.each([
  [Array(29).fill(30), [29]],
  [Array(30).fill(30), [29, 1]],
  [Array(29).fill(31), [14, 14, 1]],
  [[...Array(29).fill(1), 0], [30]],
  [
    [900, 1],
    [1, 1],
  ],
])('names of the lengths %j fill pages of %j rows', (lengths: number[], pageLengths) => {
  const pages = toRefrigerationPages(lengths.map((length) => ['x'.repeat(length)]))
  expect(pages.map((page) => page.length)).toEqual(pageLengths)
})

test('the name holds the local time on the 24-hour clock', () => {
  expect(getRefrigerationReportName(new Date(2026, 0, 2, 15, 4, 5))).toBe(
    'HM60A_Refrigeration_Report_20260102_150405',
  )
})
