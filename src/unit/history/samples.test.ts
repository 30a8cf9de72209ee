import { expect, test } from 'vitest'
import { exampleSeries } from '../../../testing/exampleHistory'
import { getHistoryPageCount, getHistoryPageWindow, trimSamplesToRange } from './samples'

const [MINUTE, HOUR, DAY] = [60_000, 3_600_000, 86_400_000]

// biome-ignore format: a table reads best with one row to a line
test.each([
  ['rounds down, and repeats the ends', [[105, 2], [45, 1], [10, 9], [180, 9]], [[30, 1], [60, 2], [120, 2]]],
  ['ends in a gap where the samples do', [[60, 1], [61, Number.NaN]], [[30, 1], [60, 1], [60, Number.NaN], [120, Number.NaN]]],
  ['keeps the value from before when no sample lies inside', [[10, 9]], [[30, 9], [120, 9]]],
  ['leaves nothing as nothing', [], []],
])('trimming to the seconds 30 to 120 %s', (_, samples, expected) => {
  const { data } = exampleSeries(samples.map(([seconds = 0, value = 0]) => [1000 * seconds, value]))
  const trimmed = trimSamplesToRange(data, 30_000, 120_000)
  expect(trimmed.map(({ time, dataValue }) => [time / 1000, dataValue])).toEqual(expected)
})

const GAP = Number.NaN

// biome-ignore format: a table reads best with one row to a line
test.each([
  ['the end of logging', [[0, 1], [2, 2]], [[0, 1], [2, 2], [4, GAP], [20, GAP]]],
  ['an end two samples on', [[0, 1], [15, 2]], [[0, 1], [15, 2], [20, 2]]],
  ['logging that began late', [[6, 3], [18, 4]], [[0, GAP], [6, 3], [18, 4], [20, 4]]],
  ['logging that began a minute late', [[1, 3], [18, 4]], [[0, 3], [1, 3], [18, 4], [20, 4]]],
  ['a missing sample at the start', [[-1, 5], [3, 3], [18, 4]], [[0, 5], [3, 3], [18, 4], [20, 4]]],
  ['a sample just before the start', [[-1, 5], [1, 3], [18, 4]], [[0, 5], [1, 3], [18, 4], [20, 4]]],
  ['a hole at the start', [[-4, 5], [-2, GAP], [1, 3], [18, 4]], [[0, GAP], [1, 3], [18, 4], [20, 4]]],
  ['logging that ended just before the start', [[-1, 5]], [[0, 5], [1, GAP], [20, GAP]]],
  ['logging that ended long before the start', [[-9, 5]], []],
])('a point that is sampled every two minutes, with %s', (_, samples, expected) => {
  const { data } = exampleSeries(samples.map(([minutes = 0, value = 0]) => [MINUTE * minutes, value]))
  const trimmed = trimSamplesToRange(data, 0, 20 * MINUTE, 2 * MINUTE)
  expect(trimmed.map(({ time, dataValue }) => [time / MINUTE, dataValue])).toEqual(expected)
})

test.each([
  [30_000, 1],
  [5 * DAY + 59_000, 1],
  [5 * DAY + MINUTE, 2],
  [12 * DAY, 3],
])('a range of %i ms has %i pages', (end, count) => {
  expect(getHistoryPageCount({ startDate: new Date(0), endDate: new Date(end) })).toBe(count)
})

test('pages are five days each, and an average leaves out what is missing', () => {
  // A day more on either side, as in a file; offline in every second hour.
  const freezer = exampleSeries(
    Array.from({ length: 14 * 24 }, (_, hour) => [hour * HOUR - DAY, hour % 2 ? Number.NaN : -22]),
  )
  const late = exampleSeries([11, 11.5, 12].map((day) => [day * DAY, 4]))
  const pages = [1, 2, 3].map((page) =>
    getHistoryPageWindow([freezer, late], 0, 12 * DAY, page, 3).map(({ data, average }) =>
      data.length ? [(data[0]?.time ?? 0) / DAY, (data.at(-1)?.time ?? 0) / DAY, average] : [],
    ),
  )
  // biome-ignore format: a page to a line
  expect(pages).toEqual([
    [[0, 5, -22], []],
    [[5, 10, -22], []],
    [[10, 12, -22], [11, 12, 4]],
  ])
})

// biome-ignore format: a page to a line
test.each([
  ['a power cut', [0, 1, 2, 2.1, 8, 9, 11, 12], [['0', '1', '2', '-2.1', '-5'], ['-5', '8', '9'], ['9', '11', '12']]],
  ['a clock that was wrong', [-20_000, 2.1 - 20_000, 8, 9, 11, 12], [['-0', '-5'], ['-5', '8', '9'], ['9', '11', '12']]],
])('the hole after %s reaches to the borders of its pages, and no sample from beyond', (_, days, expected) => {
  const isGap = (day: number) => Math.abs(day % 1) > 0
  const series = exampleSeries(days.map((day) => [day * DAY, isGap(day) ? GAP : -22]))
  const pages = [1, 2, 3].map((page) => {
    const [shown] = getHistoryPageWindow([series], 0, 12 * DAY, page, 3)
    return shown?.data.map(({ time, dataValue }) => (Number.isNaN(dataValue) ? '-' : '') + time / DAY)
  })
  expect(pages).toEqual(expected)
})
