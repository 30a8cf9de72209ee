import { LineChart } from 'echarts/charts'
import { GridComponent, TooltipComponent } from 'echarts/components'
import { type ECharts, type EChartsInitOpts, init, use as register } from 'echarts/core'
import { CanvasRenderer } from 'echarts/renderers'
import { type PointerEvent, useEffect, useEffectEvent, useRef } from 'react'
import { SIDEWAYS_PULL } from '../../foundation/styling/touch'

register([LineChart, GridComponent, TooltipComponent, CanvasRenderer])

/**
 * Keeps one chart of the renderer in the element that takes `boxProps`, which fills its positioned
 * parent, and calls `draw` whenever it is another function. `settings` are read once, when the chart
 * is made.
 */
export function useRenderer(
  draw: (chart: ECharts, isFirst: boolean) => void,
  { autoFit = true, ...settings }: EChartsInitOpts & { autoFit?: boolean },
) {
  const box = useRef<HTMLDivElement>(null)
  const chart = useRef<ECharts>(undefined)

  const redraw = useEffectEvent(() => {
    const element = box.current
    const isFirst = !chart.current
    // A hidden chart is made once it has room.
    if (!element || (isFirst && !(element.clientWidth && element.clientHeight))) return
    chart.current ??= init(element, null, settings)
    draw(chart.current, isFirst)
  })

  // biome-ignore lint/correctness/useExhaustiveDependencies: `redraw` calls it, and is due when it changes
  useEffect(() => redraw(), [draw])

  const followBox = useEffectEvent(() => {
    const { clientWidth: width, clientHeight: height } = box.current ?? {}
    if (!chart.current) return redraw()
    const isResized = width !== chart.current.getWidth() || height !== chart.current.getHeight()
    if (autoFit && width && isResized) chart.current.resize()
  })

  useEffect(() => {
    const observer = new ResizeObserver(() => followBox())
    if (box.current) observer.observe(box.current)
    return () => {
      observer.disconnect()
      chart.current?.dispose()
      chart.current = undefined
    }
  }, [])

  // The renderer follows a finger also while that scrolls the page, and is not told when it has left.
  // Only the values that were tapped on are to stay.
  const isScroll = useRef(false)
  function noteScroll({ type }: PointerEvent) {
    isScroll.current = type === 'pointercancel'
  }
  function endTouch() {
    if (isScroll.current) chart.current?.dispatchAction(LEAVE)
  }

  const boxProps = {
    ref: box,
    style: FILLING,
    onPointerDown: noteScroll,
    onPointerCancel: noteScroll,
    onTouchEnd: endTouch,
    onTouchCancel: endTouch,
  }
  return { boxProps, chart }
}

const FILLING = { position: 'absolute', inset: 0, touchAction: SIDEWAYS_PULL } as const

/** Hides the line through the values too, which `hideTip` leaves. */
const LEAVE = { type: 'updateAxisPointer', currTrigger: 'leave' }
