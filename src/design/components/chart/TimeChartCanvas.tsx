import type { ECharts } from 'echarts/core'
import { type PointerEvent, useCallback, useState } from 'react'
import { styled } from '../../foundation/styling/styled'
import { alpha } from '../../foundation/theme/colors'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { buildTimeChartOption, MARGINS, type TimePlot } from './timeChartOption'
import { useRenderer } from './useRenderer'

export interface TimeChartCanvasProps {
  /** The chart is drawn again whenever this is another object. */
  plot: TimePlot
  /** The user has dragged across some of the times, but not all. */
  onBrush?: (from: number, to: number) => void
}

/** Less is a click with an unsteady hand. */
const LEAST_DRAG = 5

/** Fills its positioned parent. */
export function TimeChartCanvas({ plot, onBrush }: TimeChartCanvasProps) {
  const theme = useTheme()
  const draw = useCallback(
    (chart: ECharts, isFirst: boolean) => {
      const option = buildTimeChartOption(plot, chart, theme)
      chart.setOption({ ...option, animation: isFirst }, { notMerge: true })
    },
    [plot, theme],
  )
  // Twice the pixels at least, so that a snapshot is sharp on paper.
  const { boxProps, chart } = useRenderer(draw, { devicePixelRatio: Math.max(devicePixelRatio, 2) })

  // The renderer's own brush would take every touch, and a phone could not scroll past the chart.
  const [drag, setDrag] = useState<{ from: number; to: number }>()

  function locate({ clientX, clientY, currentTarget }: PointerEvent) {
    const { left, top } = currentTarget.getBoundingClientRect()
    const x = clientX - left
    const [least = x, most = x] = [0, plot.times.length - 1].map((column) =>
      chart.current?.convertToPixel({ xAxisIndex: 0 }, column),
    )
    const isInPlot = chart.current?.containPixel('grid', [x, clientY - top])
    return { x: Math.min(Math.max(x, least), most), isInPlot }
  }

  function startDrag(event: PointerEvent) {
    // A second finger is there to enlarge the page, also when the first has pulled already.
    if (!event.isPrimary) return setDrag(undefined)
    if (!onBrush || event.button !== 0) return
    const { x } = locate(event)
    setDrag({ from: x, to: x })
  }

  function followPointer(event: PointerEvent<HTMLElement>) {
    const { x, isInPlot } = locate(event)
    event.currentTarget.style.cursor = isInPlot || drag ? 'crosshair' : ''
    if (!drag) return
    if (event.buttons === 0) return setDrag(undefined)
    // A finger stays with the renderer's box, which has to hear when it starts to scroll the page.
    if (event.pointerType !== 'touch' && Math.abs(x - drag.from) >= LEAST_DRAG)
      event.currentTarget.setPointerCapture(event.pointerId)
    setDrag({ ...drag, to: x })
  }

  function endDrag(event: PointerEvent) {
    setDrag(undefined)
    const { x } = locate(event)
    if (!drag || Math.abs(x - drag.from) < LEAST_DRAG) return
    const [first = 0, last = 0] = [Math.min(drag.from, x), Math.max(drag.from, x)].map((edge) =>
      chart.current?.convertFromPixel({ xAxisIndex: 0 }, edge),
    )
    const [from, to] = [plot.times[first], plot.times[last]]
    const isPart = last > first && last - first < plot.times.length - 1
    if (isPart && from !== undefined && to !== undefined) onBrush?.(from, to)
  }

  return (
    <Frame
      onPointerDown={startDrag}
      onPointerMove={followPointer}
      onPointerUp={endDrag}
      onPointerCancel={() => setDrag(undefined)}
    >
      <div {...boxProps} />
      {drag && drag.from !== drag.to && (
        <Band
          style={{ left: Math.min(drag.from, drag.to), width: Math.abs(drag.to - drag.from) }}
        />
      )}
    </Frame>
  )
}

const Frame = styled('div')`
  position: absolute;
  inset: 0;
  user-select: none;

  /* The renderer sets one of its own on its box. */
  & div {
    cursor: inherit !important;
  }
`

const Band = styled('div')`
  position: absolute;
  top: ${MARGINS.top}px;
  bottom: ${MARGINS.bottom}px;
  border-inline: 1px solid ${({ theme }) => theme.palette.info.main};
  background: ${({ theme }) => alpha(theme.palette.info.main, 0.15)};
  pointer-events: none;
`
