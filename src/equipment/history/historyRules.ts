import { toArray } from '@/lib/lists'
import type { DeviceNode, DeviceRecord } from '@/unit/devices/deviceRecord'
import { StrType } from '@/unit/devices/enumerations'
import type { HistorySeries } from '@/unit/history/pointHistory'

/** A device of a tree, or the bare record that a graphic view holds. */
export type HistoryDevice = DeviceRecord & Partial<Pick<DeviceNode, 'id' | 'deviceType' | 'items'>>

export interface HistoryChartPoint {
  /** Milliseconds on the computer's clock. */
  x: number
  y: number
  groupName: string
}

const UNIT_MARK = ' Unit:'

export function hasNumber(series: readonly HistorySeries[]) {
  return series.some(({ points }) => points.some(({ value }) => !Number.isNaN(value)))
}

export function isOnOff(points: readonly HistoryChartPoint[]) {
  return points.every(({ y }) => y === 0 || y === 1 || Number.isNaN(y))
}

export function hasOnlineCompressor({ compressors }: HistoryDevice) {
  const all = toArray(compressors?.comp)
  return all.length === 0 || all.some(({ online }) => online === '1')
}

export function isOffline(device: HistoryDevice) {
  if (device.type === StrType.STR_TYPE_ZONE && device.items?.length) {
    return device.items.every(({ online }) => online === '0')
  }
  return device.online !== '1' || !hasOnlineCompressor(device)
}

/**
 * The points of all series on one time axis, column by column. Each reply has its own clock offset,
 * so samples of the same moment lie a second or so apart: all are moved to one grid.
 */
export function toChartPoints(series: readonly HistorySeries[], deviceLabel?: string) {
  const labels = buildSeriesLabels(series, deviceLabel)
  const snap = series.length > 1 ? findGrid(series) : (time: number) => time
  const start = Math.min(...series.flatMap(({ points }) => (points[0] ? snap(points[0].time) : [])))

  const lines = series.map(({ points }, position): HistoryChartPoint[] => {
    const groupName = labels[position] ?? ''
    const line = points.map(({ time, value }) => ({ x: snap(time), y: value, groupName }))
    // A line gets its colour and its place in the legend from where it first appears.
    return line[0] && line[0].x > start ? [{ x: start, y: Number.NaN, groupName }, ...line] : line
  })
  return lines.flat().sort((a, b) => a.x - b.x)
}

export function splitSeriesLabel(label: string) {
  const [name = '', unit] = label.split(UNIT_MARK)
  return { name, unit }
}

/** The chart draws one line for each label, so no two may be the same. */
function buildSeriesLabels(series: readonly HistorySeries[], deviceLabel: string | undefined) {
  const namings = [
    (one: HistorySeries, position: number) => deviceLabel || one.name || String(position),
    (one: HistorySeries, position: number) => one.name || String(position),
    (one: HistorySeries, position: number) => `${one.name ?? ''} (${position + 1})`,
  ]
  return namings.reduce<string[]>(
    (labels, naming) =>
      series.map((one, position) => {
        const label = labels[position]
        if (label && labels.indexOf(label) === labels.lastIndexOf(label)) return label
        return naming(one, position) + (one.unit ? UNIT_MARK + one.unit : '')
      }),
    [],
  )
}

/** That of the most finely sampled series. */
function findGrid(series: readonly HistorySeries[]) {
  const [finest] = series
    .flatMap(({ points: [first, second] }) =>
      first && second ? { origin: first.time, step: second.time - first.time } : [],
    )
    .sort((a, b) => a.step - b.step)
  if (!finest) return (time: number) => time
  const { origin, step } = finest
  return (time: number) => origin + step * Math.round((time - origin) / step)
}
