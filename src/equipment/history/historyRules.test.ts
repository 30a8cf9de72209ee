/*
 * Pins down the chart's rules with small hand-made series and devices: how samples are merged onto
 * one time axis, how lines are labelled, and when a device counts as off line. Labels and the
 * on/off form are checked on the output of toChartPoints, so those tests cover the merging too.
 */
import { expect, test } from 'vitest'
import type { HistorySeries } from '@/unit/history/pointHistory'
import { type HistoryDevice, hasNumber, isOffline, isOnOff, toChartPoints } from './historyRules'

const STEP = 120_000

function series(values: number[], { start = 0, step = STEP, name = 'A', unit = '°C' } = {}) {
  const points = values.map((value, index) => ({
    value,
    state: '',
    index,
    time: start + index * step,
  }))
  return { name, unit, points } satisfies HistorySeries
}

test('series that miss each other by a second share their columns, oldest first', () => {
  // A and B tie for the finest step and A comes first, so its first time, 120000, is the grid's
  // origin. B's -900 lies -1.0075 steps from it and C's 1100 about -0.99: both round to -1 and
  // land on 0. A begins one column later, hence its NaN at 0.
  const points = toChartPoints([
    series([1, 2], { start: STEP }),
    series([3, Number.NaN, 5], { start: -900, name: 'B' }),
    series([6, 7], { start: 1100, step: 2 * STEP, name: 'C' }),
  ])
  expect(points.map(({ x, y, groupName }) => `${x / STEP} ${groupName[0]} ${y}`)).toEqual([
    ...['0 A NaN', '0 B 3', '0 C 6'],
    ...['1 A 1', '1 B NaN'],
    ...['2 A 2', '2 B 5', '2 C 7'],
  ])
})

test.each([
  [[{}], 'Case', ['Case Unit:°C']],
  [[{ unit: '' }], undefined, ['A']],
  [
    [{}, { name: 'B' }, { name: 'C', unit: 'K' }],
    'Case',
    ['A Unit:°C', 'B Unit:°C', 'Case Unit:K'],
  ],
  [[{ unit: '' }, { unit: '' }], 'Case', ['A (1)', 'A (2)']],
])('the series %j of %s are labelled %j', (all, deviceLabel, labels) => {
  // One sample each, all at time 0, so the points come out in the order of the series and can be
  // compared with the labels directly.
  const points = toChartPoints(
    all.map((one) => series([1], one)),
    deviceLabel,
  )
  expect(points.map(({ groupName }) => groupName)).toEqual(labels)
})

test('zero is a number, and a gap does not end the on/off form', () => {
  const gaps = series([Number.NaN])
  expect([hasNumber([gaps, series([])]), hasNumber([gaps, series([0])])]).toEqual([false, true])
  expect(isOnOff(toChartPoints([series([0, Number.NaN, 1])]))).toBe(true)
  expect(isOnOff(toChartPoints([series([0, 0.5, 1])]))).toBe(false)
})

/**
 * The zone has no online of its own, so a false result for '0', '1' can only come from its items.
 * Without states the items are empty, and the zone's own online decides.
 */
const zoneOf = (...states: string[]) =>
  ({ type: 'ZONE', items: states.map((online) => ({ online })) }) as HistoryDevice

test.each<[HistoryDevice, boolean]>([
  [{ online: '1' }, false],
  [{}, true],
  [{ online: '1', compressors: { comp: { online: '0' } } }, true],
  [{ online: '1', compressors: { comp: [{ online: '0' }, { online: '1' }] } }, false],
  [zoneOf('0', '1'), false],
  [zoneOf('0', '0'), true],
  [{ ...zoneOf(), online: '1' }, false],
])('%j is off line: %s', (device, expected) => {
  expect(isOffline(device)).toBe(expected)
})
