import { memo, Suspense, useLayoutEffect, useRef } from 'react'
import { isDeepEqual } from '@/lib/equality'
import { Div } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import { CodeOnItsWay } from '../page-state/DelayedSpinner'
import { lazyPiece } from '../page-state/lazyPiece'
import type {
  Chart,
  ChartConfiguration,
  ChartPoint,
  HighlightRegion,
  LegendSettings,
  SliderSettings,
  TooltipEvent,
} from './chartConfiguration'
import { getChartPalette } from './chartPalette'

type PassedOn = 'xAxis' | 'yAxis' | 'padding' | 'tooltip' | 'point' | 'stepType'

export interface LineChartProps extends Partial<Pick<ChartConfiguration, PassedOn>> {
  /** The points of all series in one list. */
  lines?: ChartPoint[]
  height?: number | string
  width?: number | string
  showSlider?: boolean
  sliderFormatter?: SliderSettings['formatter']
  trendCfg?: SliderSettings['trendCfg']
  legendProps?: LegendSettings
  palette?: string[]
  highlightedRegions?: HighlightRegion[]
  /** The tooltip has appeared for a point. */
  onMouseEnter?: (point: ChartPoint | undefined) => void
  /** The tooltip has gone. */
  onMouseLeave?: (event: TooltipEvent) => void
  /** Replaces built settings key by key, except `stepType`; `legend` and `onReady` add to them. */
  customConfiguration?: Partial<ChartConfiguration>
  testId?: string
}

// The renderer is large: it is fetched with the first chart that is drawn.
const ChartCanvas = lazyPiece(async () => (await import('./ChartCanvas')).ChartCanvas)

export const LineChart = memo(function LineChart({
  lines = [],
  height = '100%',
  width = '100%',
  xAxis = {},
  yAxis = {},
  padding = 10,
  tooltip,
  point,
  stepType,
  showSlider = false,
  sliderFormatter,
  trendCfg,
  legendProps,
  palette = getChartPalette(),
  highlightedRegions = [],
  onMouseEnter,
  onMouseLeave,
  customConfiguration = {},
  testId,
}: LineChartProps) {
  // The chart is wired once, and must still reach the latest callbacks.
  const callbacks = useRef({ onMouseEnter, onMouseLeave })
  useLayoutEffect(() => {
    callbacks.current = { onMouseEnter, onMouseLeave }
  })

  function onReady(chart: Chart) {
    chart.on('tooltip:show', ({ items }) => callbacks.current.onMouseEnter?.(items[0]))
    chart.on('tooltip:hide', (event) => callbacks.current.onMouseLeave?.(event))
    customConfiguration.onReady?.(chart)
  }

  const configuration: ChartConfiguration = {
    renderer: 'svg',
    autoFit: true,
    data: lines,
    xField: 'x',
    yField: 'y',
    seriesField: 'groupName',
    colors: palette,
    xAxis,
    yAxis,
    padding,
    tooltip,
    point,
    slider: showSlider ? { formatter: sliderFormatter, trendCfg } : undefined,
    animation: !showSlider,
    annotations: highlightedRegions,
    ...customConfiguration,
    legend: { position: 'bottom-left', ...legendProps, ...customConfiguration.legend },
    onReady,
    stepType,
  }

  return (
    <ChartBox testId={testId} style={{ width, height }}>
      <Suspense fallback={<CodeOnItsWay />}>
        <ChartCanvas configuration={configuration} />
      </Suspense>
    </ChartBox>
  )
}, isDeepEqual)

// In a parent without a height of its own, "100%" comes to the intrinsic size instead of nothing.
const ChartBox = styled(Div)`
  position: relative;
  contain: size;
  contain-intrinsic-size: 300px 400px;
  min-width: 0;
`
