import { isHole, stepOf } from '@/unit/history/historyFile'
import type { PointSeries } from '@/unit/history/samples'

/** The samples of several series over their common times. */
export interface ChartRows {
  times: number[]
  /** By `param.id`: a value for each time, not-a-number where there is none. */
  values: Map<string, number[]>
}

/** The first and the last time that a zoomed chart shows. */
export interface Zoom {
  left: number
  right: number
}

/** A series keeps its last value, or its lack of one, through the times of the others. */
export function toChartRows(seriesList: readonly PointSeries[]): ChartRows {
  const allTimes = new Set<number>()
  for (const { data } of seriesList) for (const { time } of data) allTimes.add(time)
  const steps = seriesList.map(({ param }) => stepOf(param)).filter((step) => step > 0)
  const times = fillHoles(
    [...allTimes].sort((a, b) => a - b),
    Math.min(...steps),
  )

  const values = seriesList.map(({ param, data }) => {
    let [next, value] = [0, Number.NaN]
    const column = times.map((time) => {
      while (data[next]?.time === time) value = data[next++]?.dataValue ?? Number.NaN
      return value
    })
    return [param.id, column] as const
  })
  return { times, values: new Map(values) }
}

/** The columns stand at even distances: a hole without any would look like a moment. */
function fillHoles(times: number[], step: number) {
  return times.flatMap((time, place) => {
    const next = times[place + 1] ?? time
    if (!isHole(time, next, step)) return time
    return Array.from({ length: Math.ceil((next - time) / step) }, (_, at) => time + at * step)
  })
}

export function zoomRows(rows: ChartRows, zoom: Zoom | undefined): ChartRows {
  if (!zoom) return rows
  const first = rows.times.findIndex((time) => time >= zoom.left)
  const end = rows.times.findLastIndex((time) => time <= zoom.right) + 1
  const slice = (list: number[]) => (first < 0 ? [] : list.slice(first, end))
  return {
    times: slice(rows.times),
    values: new Map(Array.from(rows.values, ([id, column]) => [id, slice(column)])),
  }
}

/** A constant value gets a margin of 5 % to either side. */
export function fitChartValueRange(columns: readonly (readonly number[])[]) {
  let [min, max] = [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY]
  for (const column of columns) {
    for (const value of column) {
      if (value < min) min = value
      if (value > max) max = value
    }
  }
  if (min > max) return { min: 0, max: 1 }
  const margin = min === max ? Math.abs(min) * 0.05 || 1 : 0
  return { min: min - margin, max: max + margin }
}
