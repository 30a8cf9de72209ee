import { CustomChart, LineChart } from 'echarts/charts'
import {
  DataZoomSliderComponent,
  GridComponent,
  LegendScrollComponent,
  TooltipComponent,
} from 'echarts/components'
import { type ECharts, init, use as register } from 'echarts/core'
import { CanvasRenderer, SVGRenderer } from 'echarts/renderers'
import { useEffect, useEffectEvent, useRef } from 'react'
import { isDeepEqual } from '@/lib/equality'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import type { Chart, ChartConfiguration, ChartPoint, TooltipEvent } from './chartConfiguration'
import { buildChartOption, type PointAddress, REPLACED_PARTS } from './chartOption'

register([
  LineChart,
  CustomChart,
  GridComponent,
  LegendScrollComponent,
  TooltipComponent,
  DataZoomSliderComponent,
  SVGRenderer,
  CanvasRenderer,
])

/** Keeps one chart of the renderer in step with `configuration`, filling its positioned parent. */
export function ChartCanvas({ configuration }: { configuration: ChartConfiguration }) {
  const theme = useTheme()
  const box = useRef<HTMLDivElement>(null)
  const drawn = useRef<{ chart: ECharts; pointsAt: PointFinder }>(undefined)

  const draw = useEffectEvent(() => {
    const element = box.current
    // A hidden chart is made once it has room.
    if (!element?.clientWidth || !element.clientHeight) return
    const isFirst = !drawn.current
    const chart = drawn.current?.chart ?? init(element, null, { renderer: configuration.renderer })
    const { option, pointsAt } = buildChartOption(configuration, theme)
    drawn.current = { chart, pointsAt }
    chart.setOption(option, { replaceMerge: REPLACED_PARTS })
    if (!isFirst) return
    configuration.onReady?.(watchTooltip(chart, (at) => drawn.current?.pointsAt(at) ?? []))
  })

  // biome-ignore lint/correctness/useExhaustiveDependencies: `draw` reads both, and is due when they change
  useEffect(() => draw(), [configuration, theme])

  const followBox = useEffectEvent(() => {
    if (!drawn.current) draw()
    else if (configuration.autoFit && box.current?.clientWidth) drawn.current.chart.resize()
  })

  useEffect(() => {
    const observer = new ResizeObserver(() => followBox())
    if (box.current) observer.observe(box.current)
    return () => {
      observer.disconnect()
      drawn.current?.chart.dispose()
      drawn.current = undefined
    }
  }, [])

  return <div ref={box} style={{ position: 'absolute', inset: 0 }} />
}

type PointFinder = (addresses: PointAddress[]) => ChartPoint[]

interface ShownTip {
  dataByCoordSys?: { dataByAxis: { seriesDataIndices: PointAddress[] }[] }[]
}

/** The renderer repeats its tooltip events at every pointer move; listeners hear only changes. */
function watchTooltip(chart: ECharts, pointsAt: PointFinder): Chart {
  const listeners: [TooltipEvent['type'], (event: TooltipEvent) => void][] = []
  let shown: ChartPoint | undefined

  function report(items: ChartPoint[]) {
    if (isDeepEqual(items[0], shown)) return
    shown = items[0]
    const type = shown ? 'tooltip:show' : 'tooltip:hide'
    for (const [heard, listener] of listeners) if (heard === type) listener({ type, items })
  }

  chart.on('showTip', (event) => {
    const axis = (event as ShownTip).dataByCoordSys?.[0]?.dataByAxis[0]
    report(pointsAt(axis?.seriesDataIndices ?? []))
  })
  chart.on('hideTip', () => report([]))
  return { on: (type, listener) => listeners.push([type, listener]) }
}
