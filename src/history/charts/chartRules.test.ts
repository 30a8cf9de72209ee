import { expect, test } from 'vitest'
import { roundScale } from '@/design/components/chart/timeChartOption'
import { getHistoryPageWindow } from '@/unit/history/samples'
import { examplePoint, exampleSeries } from '../../../testing/exampleHistory'
import { createDrawing } from '../state/drawing'
import { parseAddressRange } from '../state/initialRange'
import { fitChartValueRange, toChartRows } from './chartRows'
import { formatSampleInterval, toLegendRows } from './legendRows'

const GAP = Number.NaN
const t = (key: string) => ({ t52: 's', t53: 'min', t54: 'h' })[key] ?? key

test('two points of one name are two lines, each filled forward but never across a gap', () => {
  // biome-ignore format: a series to a line
  const { times, values } = toChartRows([
    exampleSeries([[0, 1], [5, 1], [20, 2], [30, 3], [40, 4]], { id: 'a' }),
    exampleSeries([[10, 7], [25, GAP]], { id: 'b' }),
  ])
  expect(times).toEqual([0, 5, 10, 20, 25, 30, 40])
  expect(Object.fromEntries(values)).toEqual({
    a: [1, 1, 1, 2, 2, 3, 4],
    b: [GAP, GAP, 7, 7, GAP, GAP, GAP],
  })
})

test('a hole is as wide as the samples that it lacks', () => {
  const minutes = (...points: [minute: number, value: number][]) =>
    exampleSeries(points.map(([minute, value]) => [60_000 * minute, value]))
  const { times, values } = toChartRows([minutes([0, 1], [3, 2], [4, GAP], [8, 3])])

  expect(times.map((time) => time / 60_000)).toEqual([0, 3, 4, 5, 6, 7, 8])
  expect([...values.values()]).toEqual([[1, 2, GAP, GAP, GAP, GAP, 3]])
})

test.each([
  [[20, 20], 19, 21],
  [[-18], -19, -17],
  [[0], -1, 1],
  [[GAP], 0, 1],
  [[0.3, GAP, 0.7], 0.3, 0.7],
  [[-22.4, 61.3], -40, 80],
])('the values %j get an axis from %f to %f', (values, min, max) => {
  const range = fitChartValueRange([values])
  expect(roundScale(range.min, range.max)).toMatchObject({ min, max })
})

test('the legend has no figure where there is no value, and none that a state cannot have', () => {
  // biome-ignore format: a series to a line
  const page = [
    { ...exampleSeries([[0, 1], [1, GAP], [2, 2.456]], { id: 'air' }), average: 1 },
    { ...exampleSeries([[0, GAP]], { id: 'offline' }), average: GAP },
    { ...exampleSeries([[0, 0], [1, 1]], { id: 'state', digital: 'true' }), average: 0.25 },
  ]
  const figures = (zoomData: Map<string, number[]>) =>
    toLegendRows(page, zoomData, t).map(({ min, max, avg }) => [min, max, avg].join('|'))

  expect(figures(new Map())).toEqual(['1|2.46|1', '-|-|-', '||0.25'])
  expect(figures(new Map([['air', [1, GAP, 3]]]))).toEqual(['1|3|2', '-|-|-', '||'])
})

test.each([
  [7260, '02 h'],
  [120, '02 min'],
  [90, '01 min 30 s'],
  [45, '45 s'],
  [-1, '-'],
])('a sample every %i s reads "%s"', (seconds, text) => {
  expect(formatSampleInterval(seconds, t)).toBe(text)
})

test('a drawing keeps a point that came twice apart, and one that did not come', () => {
  const source = {
    points: [],
    rawData: undefined,
    dateRange: { startDate: new Date(0), endDate: new Date(1) },
  }
  const run = exampleSeries([[0, 1]], { id: 'twice' })
  const absent = exampleSeries([], { id: 'absent' })
  const { chartData = [] } = createDrawing(source, {}, [run, run, absent]) ?? {}

  expect(new Set(chartData.map(({ param }) => param.id)).size).toBe(3)
  expect(chartData.map(({ data }) => data.length)).toEqual([1, 1, 0])
  expect(createDrawing(source, {}, [absent])).toBeUndefined()
})

test('the last value of a file stands on no later page', () => {
  const rawData = Buffer.alloc(528)
  rawData.set([-128, 0, 10, 125, 9])
  rawData.writeInt32BE(600, 520)
  rawData.writeInt16BE(5, 524)
  const end = 12 * 24 * 3_600_000
  const dateRange = { startDate: new Date(0), endDate: new Date(end) }
  const { chartData = [] } =
    createDrawing({ points: [examplePoint()], rawData, dateRange }, {}) ?? {}

  const valuesOn = (page: number) =>
    getHistoryPageWindow(chartData, 0, end, page, 3)[0]?.data.map(({ dataValue }) => dataValue)
  expect(valuesOn(1)).toContain(1)
  expect(valuesOn(3)).toEqual([GAP, GAP])
})

test.each([
  ['1000', null],
  ['1000', ''],
  ['yesterday', '2000'],
  ['1000', '1e99'],
])('s=%s and e=%s in the address are no range', (s, e) => {
  expect(parseAddressRange(s, e)).toBeUndefined()
})
