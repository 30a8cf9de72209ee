// What screens may ask of a `LineChart`. Only this folder knows the renderer.

export interface ChartPoint {
  x: string | number
  /** Not-a-number or none leaves a gap in the line. */
  y: number | null | undefined
  /** Each distinct name is one line and one legend entry. */
  groupName: string
}

export interface HighlightRegion {
  start: ChartPoint['x']
  end: ChartPoint['x']
  color: string
  style?: {
    fill?: string
    fillOpacity?: number
    opacity?: number
    stroke?: string
    lineWidth?: number
  }
}

export interface AxisSettings {
  tickCount?: number
  label?: { formatter?: (text: string) => string | number }
}

export interface ValueAxisSettings extends AxisSettings {
  min?: number
  max?: number
}

export interface TooltipSettings {
  /** By default the x value under the pointer. */
  title?: (point: ChartPoint) => string
  showCrosshairs?: boolean
  formatter?: (point: ChartPoint) => { name: string; value: string | number }
}

/** One number for all sides, or top, right, bottom, left. */
export type ChartPadding = number | readonly [number, number, number, number]

export interface LegendSettings {
  position?: `${'top' | 'bottom'}${'' | '-left' | '-right'}`
  padding?: ChartPadding
}

export interface SliderSettings {
  formatter?: (x: string) => string
  /** The overview drawn inside the slider. */
  trendCfg?: { isArea?: boolean; color?: string }
}

/** "vh" goes vertically first, "hv" horizontally, "hvh" turns halfway. */
export type StepType = 'vh' | 'hv' | 'hvh' | ''

/** A drawn chart. */
export interface Chart {
  on(event: 'tooltip:show' | 'tooltip:hide', listener: (event: TooltipEvent) => void): void
}

export interface TooltipEvent {
  type: 'tooltip:show' | 'tooltip:hide'
  items: ChartPoint[]
}

export interface ChartConfiguration {
  /** Read once, when the chart is made. */
  renderer: 'svg' | 'canvas'
  /** Off, the chart keeps the size at which it was first drawn. */
  autoFit: boolean
  data: readonly object[]
  /** The fields of a record of `data` that make its point. */
  xField: string
  yField: string
  seriesField: string
  colors: string[]
  xAxis: AxisSettings
  yAxis: ValueAxisSettings
  padding: ChartPadding
  tooltip?: TooltipSettings
  point?: { size?: number }
  slider?: SliderSettings
  animation: boolean
  annotations: HighlightRegion[]
  legend: LegendSettings
  stepType?: StepType
  /** Called once, after the first drawing. */
  onReady?: (chart: Chart) => void
}
