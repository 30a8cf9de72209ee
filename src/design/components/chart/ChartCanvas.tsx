/*
 * Connects a chart configuration to ECharts. `useRenderer` is given `draw`, which builds the
 * option, keeps its point lookup in a ref and passes the option to the chart. Tooltip events are
 * wired on the first draw only and read the lookup through the ref, so later draws change the
 * reported points without adding listeners.
 */
import { CustomChart } from 'echarts/charts'
import { DataZoomSliderComponent, LegendScrollComponent } from 'echarts/components'
import { type ECharts, use as register } from 'echarts/core'
import { SVGRenderer } from 'echarts/renderers'
import { useCallback, useRef } from 'react'
import { isDeepEqual } from '@/lib/equality'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import type { Chart, ChartConfiguration, ChartPoint, TooltipEvent } from './chartConfiguration'
import { buildChartOption, type PointAddress, REPLACED_PARTS } from './chartOption'
import { useRenderer } from './useRenderer'

// The core build knows only what is registered here; an option that uses another part needs it in
// this list.
register([CustomChart, LegendScrollComponent, DataZoomSliderComponent, SVGRenderer])

/** Keeps one chart of the renderer in step with `configuration`, filling its positioned parent. */
export function ChartCanvas({ configuration }: { configuration: ChartConfiguration }) {
  const theme = useTheme()
  const findPoints = useRef<PointFinder>(() => [])

  const draw = useCallback(
    (chart: ECharts, isFirst: boolean) => {
      const { option, pointsAt } = buildChartOption(configuration, theme)
      // Set before the option, so a tooltip event raised by the update is looked up among the new
      // points.
      findPoints.current = pointsAt
      chart.setOption(option, { replaceMerge: REPLACED_PARTS })
      if (isFirst) configuration.onReady?.(watchTooltip(chart, (at) => findPoints.current(at)))
    },
    [configuration, theme],
  )
  const { renderer, autoFit } = configuration
  const { boxProps } = useRenderer(draw, { renderer, autoFit })

  return <div {...boxProps} />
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
    // Only the first point is compared. With no point found it is undefined, so a shown tooltip is
    // reported as hidden once, and further empty events are dropped.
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
