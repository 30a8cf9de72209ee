/*
 * Builds pages of 528 bytes by hand, decodes them and compares the samples with expected values
 * keyed by minute. Codes and operands go into a page's stream and the times and point index into
 * its trailer, so a case states just what differs from the defaults. Pages are passed in file
 * order, the newest first, as the decoder expects. The last table skips the decoder and checks
 * conversion and label together.
 */
import { expect, test } from 'vitest'
import { examplePoint } from '../../../testing/exampleHistory'
import { type DecodedSeries, decodeHstFile } from './historyFile'
import { convertHistoryValue, getPtypeUnitLabel, getUnitFlags } from './historyValues'
import type { HistoryQueryPoint } from './queries'

const IMPERIAL = getUnitFlags({})
const METRIC = { pressure: '2', temperature: '4', light: '25' }
/**
 * Negative codes wrap when stored in the buffer, -128 to 0x80, and the decoder reads them back
 * with their sign.
 */
const [REPEAT, REPEAT_2, REPEAT_4, NEW, MISSING, OFFLINE] = [125, 126, 127, -128, -127, -126]
const GAP = Number.NaN

/** Times are minutes. */
function page(stream: number[], { start = 0, stop = 1, index = 5 } = {}) {
  // The bytes after the stream stay zero, and each is a delta of 0 that repeats the value. Only
  // the stop time keeps them from adding samples.
  const bytes = Buffer.alloc(528)
  bytes.set(stream)
  bytes.writeInt32BE(60 * start, 516)
  // The stop is checked before a code is applied, not within it, so a repeat that began earlier
  // runs to its end.
  bytes.writeInt32BE(60 * stop, 520)
  bytes.writeInt16BE(index, 524)
  return bytes
}

/** The first series, as its values by minute. */
function decode(pages: Buffer[], point?: Partial<HistoryQueryPoint>) {
  const [series] = decodeHstFile(Buffer.concat(pages), [examplePoint(point)], IMPERIAL)
  return byMinute(series)
}

function byMinute(series: DecodedSeries | undefined) {
  // Samples of equal time fall together under one key, and a missing series gives an empty object.
  return Object.fromEntries(series?.historyData.map((s) => [s.time / 60_000, s.dataValue]) ?? [])
}

// biome-ignore format: a table reads best with one row to a line
test.each<[string, number[], number, Partial<HistoryQueryPoint>, object]>([
  ['a leading value, a new one, a delta, a repeat', [2, 0x58, NEW, 2, 0x62, 3, REPEAT, 2], 4, {}, { 0: 61, 1: 61.3, 2: 61.3, 3: 61.3 }],
  ['a negative leading value', [0xff, 0x9c, -5], 1, {}, { 0: -10.5 }],
  ['a repeat that runs past the stop', [NEW, 0, 10, REPEAT, 2, 1], 2, {}, { 0: 1, 1: 1, 2: 1 }],
  ['a repeat of none', [NEW, 0, 10, REPEAT, 0], 2, {}, { 0: 1, 1: 1 }],
  ['a lone missing sample', [NEW, 0, 10, MISSING, 5], 3, {}, { 0: 1, 1: GAP, 2: 1.5 }],
  ['offline until a new value', [NEW, 0, 10, OFFLINE, REPEAT, 2, NEW, 0, 20, REPEAT, 1], 6, {}, { 0: 1, 1: GAP, 2: GAP, 3: GAP, 4: 2, 5: 2 }],
  ['a type without a width', [NEW, 7], 2, { dtype: '5' }, { 0: 0, 1: 0.7 }],
  ['four bytes', [NEW, 0, 1, 0, 0], 1, { dtype: '7', ptype: '32' }, { 0: 6553.6 }],
  ['a digital point', [NEW, 1, -1], 2, { dtype: '0', ptype: '15', digital: 'true' }, { 0: 1, 1: 0 }],
])('%s', (_, stream, stop, point, expected) => {
  // The comparison takes not-a-number as equal to itself, so GAP can stand in the table.
  expect(decode([page(stream, { stop })], point)).toEqual(expected)
})

test.each([
  [[REPEAT, 0xc8], 200],
  [[REPEAT_2, 0xff, 0xff], 65_535],
  [[REPEAT_4, 0, 1, 0, 0], 65_536],
])('the count of %j has no sign', (stream, count) => {
  // Read with its sign, 0xc8 is -56, and adding 256 gives 200. With one sample a minute, the
  // number of keys is the count.
  expect(Object.keys(decode([page(stream)]))).toHaveLength(count)
})

test('a code whose operand would lie in the trailer ends the page', () => {
  // The first value and 507 deltas of 0 fill bytes 0 to 509 and make 508 samples. The last code
  // sits at byte 510, and its two-byte operand would reach byte 512, where the trailer starts.
  const stream = [NEW, 0, 0, ...Array(507).fill(0), NEW, 1]
  expect(Object.values(decode([page(stream, { stop: 9999 })]))).toEqual(Array(508).fill(0))
})

test('each run of pages is a series, its last page first; foreign pages are skipped', () => {
  const pages = [
    page([NEW, 0, 20], { start: 1, stop: 2 }),
    page([NEW, 0, 10]),
    page([NEW, 0, 30], { index: 7 }),
    page([NEW, 0, 99], { index: 8 }),
    page([NEW, 0, 40]),
  ]
  // Index 8 belongs to neither point. Its page also breaks the run, so the page of index 5 after
  // it starts a new series.
  const points = [examplePoint({ hist_index: '7' }), examplePoint()]
  const series = decodeHstFile(Buffer.concat(pages), points, IMPERIAL)
  expect(
    series.map((one) => [one.cfg.hist_index, one.historyData.map((s) => s.dataValue)]),
  ).toEqual([
    ['5', [1, 2]],
    ['7', [3]],
    ['5', [4]],
  ])
})

/**
 * The last sample is at minute 1. At a step of one minute a hole must exceed three minutes, so a
 * page from minute 4 is none and one from minute 10 is.
 */
const before = page([NEW, 0, 10, REPEAT, 1], { stop: 2 })
const from = (start: number) => page([NEW, 0, 20], { start, stop: start + 1 })

// biome-ignore format: a table reads best with one row to a line
test.each<[string, Buffer[], Partial<HistoryQueryPoint>, object]>([
  ['a power cut ends the value after one more minute', [from(10), before], {}, { 0: 1, 1: 1, 2: GAP, 10: 2 }],
  ['two rates and a minute are no hole', [from(4), before], {}, { 0: 1, 1: 1, 4: 2 }],
  ['a slower point holds its value longer, up to a whole minute', [from(10), before], { actual_sample_rate: '90' }, { 0: 1, 1.5: 1, 3: GAP, 10: 2 }],
  ['without a rate there are no holes', [from(10), before], { actual_sample_rate: '0' }, { 0: 1, 10: 2 }],
])('%s', (_, pages, point, expected) => {
  expect(decode(pages, point)).toEqual(expected)
})

test.each([
  [90_000, 8.5],
  [90_400, 8.5],
  [400, 10],
  [-900, 10],
  [3_603_700, -50],
])('a sample of minute 10 by a clock that is %i ms ahead is of minute %d', (ahead, minute) => {
  const sample = page([NEW, 0, 10], { start: 10, stop: 11 })
  // The offset is taken off the unit's time. An offset of 3,603,700 ms counts as one hour, so
  // minute 10 becomes -50.
  expect(decode([sample], { mSecsOffset255toPC: ahead })).toEqual({ [minute]: 1 })
})

test.each([
  ['a file cut short', page([]).subarray(1), 't4403'],
  ['a damaged count', page([REPEAT_4, 0xff, 0xff, 0xff, 0xff]), 't4404'],
])('%s is refused', (_, file, message) => {
  // The count reads as 4,294,967,295 and is refused while samples are being counted, before any is
  // stored.
  expect(() => decode([file])).toThrow(message)
})

test.each([
  [18, 613, '61.3 F', '16.28 C'],
  [19, 90, '9 F', '5 C'],
  [17, 1470, '147 PSI', '10 Bar'],
  [51, 100, '10 Footcandles', '107.64 Lux'],
  [31, 1296, '129.6 kW', '129.6 kW'],
  [20, 415, '415 ppm', '415 ppm'],
])('type %i shows %i as %s or %s', (ptype, raw, imperial, metric) => {
  // Light '20' is given because the label falls back to Lux without it.
  const shown = [{ light: '20' }, METRIC].map(
    (formats) =>
      `${convertHistoryValue(raw, ptype, getUnitFlags(formats))} ${getPtypeUnitLabel(ptype, formats)}`,
  )
  expect(shown).toEqual([imperial, metric])
})
