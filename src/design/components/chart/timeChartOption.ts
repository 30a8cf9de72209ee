import type { ECharts, EChartsCoreOption } from 'echarts/core'
import type { Theme } from '../../foundation/theme/theme'
import type { PointAddress } from './chartOption'
import { drawTooltip } from './drawTooltip'

export interface TimeLine {
  id: string
  /** Only shown: two lines may have the same. */
  name: string
  color: string
  /** One for each of the chart's times. Not-a-number leaves a gap. */
  values: readonly number[]
}

export interface TimePlot {
  /** Ascending. Each is one column, however far it lies from the next. */
  times: readonly number[]
  lines: readonly TimeLine[]
  /** Steps that go horizontally first, in place of straight lines. */
  isStepped?: boolean
  timeTickCount: number
  /** May hold line breaks. */
  formatTimeTick: (time: number) => string
  /** Without `ticks`, the range is widened to round numbers. */
  valueAxis: { min: number; max: number; ticks?: number[] }
  formatValueTick: (value: number) => string
  formatTooltipTitle: (time: number) => string
  formatTooltipValue: (value: number, lineId: string) => string
}

const MOST_VALUE_TICKS = 8
/** So many points are drawn in lines of one pixel, which a canvas draws several times faster. */
const DENSE_FROM = 40_000
const TOOLTIP_GAP = 16
const TIME_LABEL_WIDTH = 84
export const MARGINS = { top: 12, right: 40, bottom: 44, left: 52 }

export function buildTimeChartOption(plot: TimePlot, chart: ECharts, theme: Theme) {
  const { times, lines, isStepped } = plot
  const { palette, typography } = theme
  const splitLine = { show: true, lineStyle: { color: palette.grey[60], width: 1, type: [4, 4] } }
  const axisLabel = { color: palette.text.secondary, fontSize: 11 }

  // Asked anew at each change of size: a narrow chart has room for fewer labels.
  function interval(column: number) {
    const width = chart.getWidth()
    const room = Math.floor((width - MARGINS.left - MARGINS.right) / TIME_LABEL_WIDTH) + 1
    return isTick(column, times.length, Math.max(Math.min(plot.timeTickCount, room), 2))
  }
  const lineWidth = times.length * lines.length > DENSE_FROM ? 1 / chart.getDevicePixelRatio() : 1.5
  const { ticks: customValues, min, max } = plot.valueAxis

  function describe(addresses: PointAddress[]) {
    const lineOf = (id: string) => lines.find((line) => line.id === id)
    const points = addresses.flatMap(({ seriesIndex, dataIndex }) => {
      const [line, x = 0] = [lines[seriesIndex], times[dataIndex]]
      return line ? [{ x, y: line.values[dataIndex], groupName: line.id }] : []
    })
    return drawTooltip(
      points,
      {
        title: ({ x }) => plot.formatTooltipTitle(Number(x)),
        formatter: ({ groupName: id, y }) => ({
          name: lineOf(id)?.name ?? '',
          value: plot.formatTooltipValue(y ?? Number.NaN, id),
        }),
      },
      (id) => lineOf(id)?.color,
    )
  }

  const option: EChartsCoreOption = {
    animationDuration: 300,
    textStyle: { fontFamily: typography.fontFamily },
    grid: MARGINS,
    xAxis: {
      type: 'category',
      // By number: in the night when the clocks go back, two columns have the same text.
      data: times.map((_, column) => String(column)),
      boundaryGap: false,
      // On a layer of its own and without marks on the lines, or each move would draw them all again.
      axisPointer: { zlevel: 1, triggerEmphasis: false },
      axisLine: { onZero: false, lineStyle: { color: palette.black[40] } },
      axisTick: { show: true, interval },
      splitLine: { ...splitLine, interval },
      axisLabel: {
        ...axisLabel,
        interval,
        lineHeight: 15,
        showMinLabel: true,
        showMaxLabel: true,
        formatter: (column: string) => plot.formatTimeTick(times[Number(column)] ?? 0),
      },
    },
    yAxis: {
      type: 'value',
      ...(customValues ? { min, max, interval: max - min } : roundScale(min, max)),
      splitLine,
      axisLabel: { ...axisLabel, customValues, formatter: plot.formatValueTick },
    },
    tooltip: {
      trigger: 'axis',
      // With many lines it is higher than the chart.
      appendTo: 'body',
      extraCssText: 'position: fixed',
      position: (pointer: Pair, _: unknown, tip: HTMLElement) => placeTooltip(pointer, tip, chart),
      className: 'chart-tooltip',
      axisPointer: { type: 'line', animation: false },
      formatter: describe,
    },
    series: lines.map(({ id, color, values }) => ({
      type: 'line',
      id,
      color,
      data: values,
      step: isStepped ? 'end' : false,
      showSymbol: false,
      symbol: 'none',
      // A line on the plot's edge would lose half its width.
      clip: false,
      silent: true,
      lineStyle: { width: lineWidth },
      emphasis: { disabled: true },
    })),
  }
  return option
}

type Pair = [x: number, y: number]

/** Beside the pointer, and wholly in the window. Both places count from the chart's corner. */
function placeTooltip([x, y]: Pair, { offsetWidth, offsetHeight }: HTMLElement, chart: ECharts) {
  const { left, top } = chart.getDom().getBoundingClientRect()
  const fitsRight = left + x + TOOLTIP_GAP + offsetWidth <= innerWidth
  return [
    Math.max(fitsRight ? x + TOOLTIP_GAP : x - TOOLTIP_GAP - offsetWidth, -left),
    Math.max(Math.min(y + TOOLTIP_GAP, innerHeight - top - offsetHeight), -top),
  ]
}

/** Ticks stand at even distances, on the first and the last column too. */
function isTick(column: number, columnCount: number, tickCount: number) {
  const distance = (columnCount - 1) / (tickCount - 1) || 1
  return column === Math.round(Math.round(column / distance) * distance)
}

/** The finest scale of round steps that holds the range. */
export function roundScale(low: number, high: number) {
  const span = high - low || 1
  const magnitude = 10 ** Math.floor(Math.log10(span / MOST_VALUE_TICKS))
  // Without the slack, 0.3 / 0.1 would be taken for less than 3.
  const slack = 1e-9
  const scales = [1, 2, 5, 10, 20].map((factor) => {
    const interval = factor * magnitude
    const first = Math.floor(low / interval + slack)
    const last = Math.max(Math.ceil(high / interval - slack), first + 1)
    const at = (steps: number) => Number((steps * interval).toPrecision(12))
    return {
      tickCount: last - first + 1,
      scale: { min: at(first), max: at(last), interval: at(1) },
    }
  })
  return scales.find(({ tickCount }) => tickCount <= MOST_VALUE_TICKS)?.scale
}
