import { toWholeMinute } from './clocks'
import { closeBeforeHole, decodeHstFile, type HistorySample, stepOf } from './historyFile'
import { roundToHundredths, type UnitFlags } from './historyValues'
import type { HistoryQueryPoint } from './queries'

export interface HistoryDateRange {
  startDate: Date
  endDate: Date
}

/** The samples of one point, in the order of time. */
export interface PointSeries {
  param: HistoryQueryPoint
  data: HistorySample[]
}

export interface PageSeries extends PointSeries {
  /** Not-a-number when the page has no value. */
  average: number
}

const HISTORY_PAGE_SECONDS = 432_000
const PAGE_MS = 1000 * HISTORY_PAGE_SECONDS
const NO_SAMPLE = { time: Number.NaN, dataValue: Number.NaN, compressionCode: 0 }

/**
 * What a unit's file has of each point within the range: no samples for a point without any there,
 * and a series for each of its runs of pages.
 */
export function readSeries(
  file: Uint8Array | undefined,
  points: readonly HistoryQueryPoint[],
  { startDate, endDate }: HistoryDateRange,
  flags: UnitFlags,
): PointSeries[] {
  const [start, end] = [startDate.getTime(), endDate.getTime()]
  const runs = decodeHstFile(file, points, flags).map(({ cfg, historyData }) => ({
    param: cfg,
    data: trimSamplesToRange(historyData, start, end, stepOf(cfg)),
  }))
  return points.flatMap((param) => {
    const found = runs.filter((run) => run.param === param)
    return found.length > 0 ? found : { param, data: [] }
  })
}

/**
 * The range opens with the last sample before it, or else with the first one inside, unless more
 * than a sample is missing there. The last one is repeated at its end. `step` is the time between
 * two samples.
 */
export function trimSamplesToRange(
  samples: readonly HistorySample[],
  start: number,
  end: number,
  step = 0,
): HistorySample[] {
  // A range that ends now and begins later: no value holds there yet.
  if (end < start) return []
  const known = samples
    .filter(({ time }) => toWholeMinute(time) <= end)
    .sort((a, b) => a.time - b.time)
  closeBeforeHole(known, end, step)
  const inside = known.filter(({ time }) => time >= start)
  const [first = NO_SAMPLE] = inside
  const standIn = step > 0 && first.time - start >= step ? NO_SAMPLE : first
  const opening = known[known.length - inside.length - 1] ?? standIn

  const kept = inside.map((sample) => ({
    ...sample,
    time: Math.max(start, toWholeMinute(sample.time)),
  }))
  if (kept[0]?.time !== start) kept.unshift({ ...opening, time: start })
  const last = kept.at(-1) ?? opening
  if (last.time !== end) kept.push({ ...last, time: end })
  // A hole has neither a value nor a code that says why.
  return kept.some((one) => one.compressionCode || !Number.isNaN(one.dataValue)) ? kept : []
}

/** Missing samples count nowhere. Without any value all three are not-a-number. */
export function sampleStats(values: readonly number[]) {
  let [min, max, sum, count] = [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY, 0, 0]
  for (const value of values) {
    if (Number.isNaN(value)) continue
    if (value < min) min = value
    if (value > max) max = value
    sum += value
    count += 1
  }
  if (count === 0) return { min: Number.NaN, max: Number.NaN, avg: Number.NaN }
  return { min, max, avg: roundToHundredths(sum / count) }
}

export function getHistoryPageCount({ startDate, endDate }: HistoryDateRange) {
  const span = toWholeMinute(endDate.getTime()) - toWholeMinute(startDate.getTime())
  return Math.max(Math.ceil(span / PAGE_MS), 1)
}

/** Pages count from 1. Neighbouring pages share the sample on their border. */
export function getHistoryPageWindow(
  seriesList: readonly PointSeries[],
  start: number,
  end: number,
  page: number,
  pageCount: number,
): PageSeries[] {
  const inRange = seriesList.map(({ param, data }) => ({ param, data: cut(data, start, end) }))
  const timesAt = (place: number) => inRange.flatMap(({ data }) => data.at(place)?.time ?? [])
  const pageStart = start + (page - 1) * PAGE_MS
  const pageEnd = Math.min(pageStart + PAGE_MS, end)
  const from = page === 1 ? Math.min(pageStart, ...timesAt(0)) : pageStart
  const to = page === pageCount ? Math.max(pageEnd, ...timesAt(-1)) : pageEnd

  return inRange.map(({ param, data: all }) => {
    const data = cut(all, from, to)
    const average = sampleStats(data.slice(0, -1).map(({ dataValue }) => dataValue)).avg
    return { param, data, average }
  })
}

/** A lone sample at either end stays with its neighbours. A hole reaches to the borders. */
function cut(samples: HistorySample[], from: number, to: number) {
  const [before, until] = [lastIndexAt(samples, from), lastIndexAt(samples, to)]
  const [opening, closing] = [samples[before], samples[until]]
  const [beginsInHole, endsInHole] = [opening, closing].map((one) => Number.isNaN(one?.dataValue))
  const first = before < 2 && !beginsInHole ? 0 : before
  const isLone = until === first || until === samples.length - 2
  const window = samples.slice(first, isLone && !endsInHole ? until + 2 : until + 1)

  if (opening && beginsInHole) window[0] = { ...opening, time: from }
  if (closing && endsInHole && until < samples.length - 1) window.push({ ...closing, time: to })
  return window
}

/** Of the last sample at or before `time`; -1 when there is none. */
function lastIndexAt(samples: readonly HistorySample[], time: number) {
  let [low, high] = [0, samples.length]
  while (low < high) {
    const middle = (low + high) >>> 1
    if ((samples[middle]?.time ?? time) <= time) low = middle + 1
    else high = middle
  }
  return low - 1
}
