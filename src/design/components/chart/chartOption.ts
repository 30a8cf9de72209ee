/*
 * Turns a chart configuration into an ECharts option, without touching a chart itself. The records
 * are first grouped into columns, one for each distinct x value, and lines, one for each series
 * name; axis labels, legend entries, colours, series data and shaded regions are all read from
 * these two maps. Their insertion order therefore serves as the index shared by the option and the
 * points. Along with the option goes a lookup bound to the same grouping, which the tooltip also
 * uses to get from the renderer's addresses back to whole records.
 */
import type { CustomSeriesOption, LineSeriesOption } from 'echarts/charts'
import type { EChartsCoreOption } from 'echarts/core'
import { alpha } from '../../foundation/theme/colors'
import type { Theme } from '../../foundation/theme/theme'
import type {
  AxisSettings,
  ChartConfiguration,
  ChartPadding,
  ChartPoint,
  HighlightRegion,
  SliderSettings,
  ValueAxisSettings,
} from './chartConfiguration'
import { drawTooltip } from './drawTooltip'

/** Where the renderer holds a point. */
export interface PointAddress {
  seriesIndex: number
  /**
   * The place in that line's own data, which need not be the column when the line lacks some x
   * values.
   */
  dataIndex: number
}

/**
 * The parts of which an update drops what it no longer names. Legend and slider are merged by
 * their ids, so that new data keeps the hidden lines hidden and the chosen range chosen.
 */
export const REPLACED_PARTS = ['series', 'xAxis', 'yAxis', 'dataZoom']

const STEPS = { vh: 'start', hv: 'end', hvh: 'middle' } as const
const LEGEND_HEIGHT = 16
/** The renderer would measure a Chinese character for it, which not every system has. */
const LINE_HEIGHT = 15
const SLIDER_HEIGHT = 25
const LETTER_WIDTH = 6
const GAP = 10

/** Translates a configuration into the renderer's own settings. */
export function buildChartOption(configuration: ChartConfiguration, theme: Theme) {
  const { colors, legend, slider, annotations, tooltip } = configuration
  const { palette, typography } = theme
  const { columns, lines } = arrangePoints(configuration)
  const labels = [...columns.keys()]
  // The lines stand first in `series` and in this order, so a series index finds its list here;
  // the index of a shaded region lies past the end and yields no point.
  const pointLists = [...lines.values()]
  const pointsAt = (addresses: PointAddress[]) =>
    addresses.flatMap(({ seriesIndex, dataIndex }) => pointLists[seriesIndex]?.[dataIndex] ?? [])
  // Colours repeat when there are more lines than colours: with 18 of them, the line at index 18
  // gets the first again.
  const colorOf = (name: string) => colors[[...lines.keys()].indexOf(name) % colors.length]

  const [top, right, bottom, left] = fourSides(configuration.padding)
  // A position without a side, such as "top", splits into one part and is centred, while no
  // position at all means bottom left.
  const [legendEdge, legendSide = 'center'] = (legend.position ?? 'bottom-left').split('-')
  const legendPadding = fourSides(legend.padding ?? 0)
  const legendRoom = legendPadding[0] + LEGEND_HEIGHT + legendPadding[2] + GAP
  // Upwards from the edge come legend, slider and plot. With a bottom padding of 10, a legend
  // without padding takes 16 + 10 = 26, so the slider starts at 36 and the plot at 36 + 25 + 10 =
  // 71.
  const sliderBottom = bottom + (legendEdge === 'bottom' ? legendRoom : 0)
  const plotMargins = {
    top: top + (legendEdge === 'top' ? legendRoom : 0),
    right,
    bottom: sliderBottom + (slider ? SLIDER_HEIGHT + GAP : 0),
    left,
  }

  const option: EChartsCoreOption = {
    animation: configuration.animation,
    animationDuration: 300,
    textStyle: { fontFamily: typography.fontFamily },
    grid: { ...plotMargins, outerBoundsMode: 'same' },
    xAxis: timeAxis(configuration.xAxis, labels, theme),
    yAxis: valueAxis(configuration.yAxis, theme),
    legend: {
      type: 'scroll',
      data: [...lines.keys()],
      top: legendEdge === 'top' ? top : null,
      bottom: legendEdge === 'bottom' ? bottom : null,
      left: legendSide === 'left' ? left : null,
      right: legendSide === 'right' ? right : null,
      ...(legendSide === 'center' && { left: 'center' }),
      padding: legendPadding,
      icon: 'roundRect',
      itemWidth: 14,
      itemHeight: 4,
      itemGap: 16,
      textStyle: { color: palette.text.primary, lineHeight: LINE_HEIGHT },
    },
    tooltip: {
      trigger: 'axis',
      confine: true,
      axisPointer: { type: tooltip?.showCrosshairs === false ? 'none' : 'line' },
      formatter: (addresses: PointAddress[]) => drawTooltip(pointsAt(addresses), tooltip, colorOf),
    },
    dataZoom: slider ? [rangeSlider(slider, labels, sliderBottom, theme)] : [],
    series: [
      ...Array.from(lines, ([name, points]) => ({
        ...lineLook(configuration, columns.size),
        id: name,
        name,
        color: colorOf(name),
        data: points.map(({ x, y }) => [columns.get(String(x)), Number.isFinite(y) ? y : null]),
      })),
      ...annotations.flatMap((region) => regionSeries(region, columns)),
    ],
  }
  // `pointsAt` knows only the points of this build, so it has to be replaced together with the
  // option.
  return { option, pointsAt }
}

/** The x values and the series, each in the order of their first appearance. */
function arrangePoints({ data, xField, yField, seriesField }: ChartConfiguration) {
  const columns = new Map<string, number>()
  const lines = new Map<string, ChartPoint[]>()
  for (const record of data as Record<string, unknown>[]) {
    // The whole record is kept, so formatters can read its other fields; `x`, `y` and `groupName`
    // come after the spread and win over fields of the same name.
    const point = {
      ...record,
      x: record[xField],
      y: record[yField],
      groupName: record[seriesField],
    } as ChartPoint
    // As text, the number 1 and the string "1" fall into one column, and a region's ends are
    // looked up the same way.
    const x = String(point.x)
    if (!columns.has(x)) columns.set(x, columns.size)
    if (!lines.has(point.groupName)) lines.set(point.groupName, [])
    lines.get(point.groupName)?.push(point)
  }
  return { columns, lines }
}

/** Beyond it, dots would hide the line, and slow down each update. */
const MOST_DOTS = 100

/**
 * Dots need a `point` setting and at most 100 columns. Its size is a radius, 3 by default, which
 * doubles to a symbol 6 pixels wide.
 */
function lineLook({ stepType, point }: ChartConfiguration, columnCount: number): LineSeriesOption {
  return {
    type: 'line',
    step: stepType ? STEPS[stepType] : false,
    showSymbol: point !== undefined && columnCount <= MOST_DOTS,
    // By default a narrow chart has dots only above the labels of its axis, as if they meant something.
    showAllSymbol: true,
    symbol: 'circle',
    symbolSize: 2 * (point?.size ?? 3),
  }
}

/**
 * The interval is the number of labels skipped between two shown: 50 labels with a tick count of
 * 10 give 5 - 1 = 4, so every fifth stands. The lower bound of 0 covers an axis without labels.
 */
function timeAxis({ tickCount, label }: AxisSettings, labels: string[], { palette }: Theme) {
  return {
    type: 'category',
    data: labels,
    axisLine: { onZero: false, lineStyle: { color: palette.black[40] } },
    axisLabel: {
      ...labelLook(palette),
      interval: tickCount ? Math.max(Math.ceil(labels.length / tickCount) - 1, 0) : 'auto',
      formatter: label?.formatter && ((text: string) => String(label.formatter?.(text))),
    },
  }
}

function valueAxis({ min, max, tickCount, label }: ValueAxisSettings, { palette }: Theme) {
  const span = min === undefined || max === undefined ? undefined : max - min
  // A constant value gives no range to draw in; the renderer then finds one around it.
  const isUsable = span === undefined || span > 0
  // Ticks enclose the intervals, so 5 ticks from 0 to 100 make 4 intervals of 25. A single tick
  // still counts as one interval, which avoids a division by zero.
  const intervals = tickCount && Math.max(tickCount - 1, 1)
  return {
    type: 'value',
    scale: true,
    ...(isUsable && { min, max }),
    ...(intervals && { splitNumber: intervals }),
    ...(intervals && span && isUsable && { interval: span / intervals }),
    splitLine: { lineStyle: { color: palette.divider } },
    axisLabel: {
      ...labelLook(palette),
      formatter: label?.formatter && ((value: number) => String(label.formatter?.(String(value)))),
    },
  }
}

function labelLook({ text }: Theme['palette']) {
  return {
    color: text.secondary,
    hideOverlap: true,
    lineHeight: LINE_HEIGHT,
  }
}

/**
 * The filter mode "none" leaves points outside the chosen range in the data, so the lines run on
 * to the edges of the plot. A label of 10 letters reserves 2 * 10 + 6 * 10 = 80 pixels at its
 * side.
 */
function rangeSlider(
  { formatter, trendCfg }: SliderSettings,
  labels: string[],
  bottom: number,
  { palette }: Theme,
) {
  const { isArea = false, color = palette.primary.main } = trendCfg ?? {}
  const trend = { lineStyle: { color, width: 1 }, areaStyle: { color, opacity: isArea ? 0.25 : 0 } }
  const handleStyle = { color: palette.common.white, borderColor: palette.grey[100] }
  const labelOf = (x = '') => formatter?.(x) ?? x
  // The ends' labels stand outside the slider.
  const roomFor = (x?: string) => 2 * GAP + LETTER_WIDTH * labelOf(x).length
  return {
    id: 'slider',
    type: 'slider',
    filterMode: 'none',
    brushSelect: false,
    bottom,
    left: roomFor(labels[0]),
    right: roomFor(labels.at(-1)),
    height: SLIDER_HEIGHT,
    labelFormatter: (_: number, x: string) => labelOf(x),
    handleLabel: { show: true },
    textStyle: { color: palette.black[80] },
    backgroundColor: palette.grey[60],
    borderColor: 'transparent',
    fillerColor: alpha(palette.grey[100], 0.6),
    dataBackground: trend,
    selectedDataBackground: trend,
    handleIcon: 'path://M0,0h10v15h-10z',
    handleSize: 15,
    handleStyle,
    emphasis: { handleStyle },
  }
}

/** Shades the whole bands of `start` through `end`; a region off the axis is not drawn. */
function regionSeries(region: HighlightRegion, columns: Map<string, number>): CustomSeriesOption[] {
  const [first, last] = [columns.get(String(region.start)), columns.get(String(region.end))]
  if (first === undefined || last === undefined) return []
  const style = { fill: region.color, opacity: 1, fillOpacity: 0.1, ...region.style }
  const series: CustomSeriesOption = {
    type: 'custom',
    silent: true,
    clip: true,
    z: 1,
    tooltip: { show: false },
    data: [[first, null]],
    // A region from column 2 through 4 with bands of 30 is 3 * 30 = 90 wide and starts half a band
    // left of the centre of column 2. Ends given in reverse order shade the same bands.
    renderItem({ coordSys }, { coord, size }) {
      const { y, height } = coordSys as unknown as { y: number; height: number }
      const [band = 0] = [size?.([1, 0]) ?? 0].flat()
      const [centre = 0] = coord([Math.min(first, last), 0])
      const width = (Math.abs(last - first) + 1) * band
      return { type: 'rect', shape: { x: centre - band / 2, y, width, height }, style }
    },
  }
  return [series]
}

function fourSides(padding: ChartPadding) {
  return typeof padding === 'number' ? ([padding, padding, padding, padding] as const) : padding
}
