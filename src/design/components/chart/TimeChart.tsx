import { Suspense, useMemo } from 'react'
import { focusRing } from '../../foundation/keyboard/focusRing'
import { styled } from '../../foundation/styling/styled'
import { CodeOnItsWay } from '../page-state/DelayedSpinner'
import { lazyPiece } from '../page-state/lazyPiece'
import type { TimeChartCanvasProps } from './TimeChartCanvas'

interface TimeChartProps extends TimeChartCanvasProps {
  /** With a legend of one or two lines. More lines make the chart higher. */
  height: number
  /** Lines that stand in the legend only. */
  hiddenIds: ReadonlySet<string>
  onLegendClick: (lineId: string) => void
}

const LEGEND_ROOM = 60

// The renderer is large: it is fetched with the first chart that is drawn.
const TimeChartCanvas = lazyPiece(async () => (await loadTimeChart()).TimeChartCanvas)

/** For a screen that knows that it will draw a chart, while it waits for the data. */
export function loadTimeChart() {
  return import('./TimeChartCanvas')
}

/** Long lines over shared times, with a legend to switch them and a brush to choose a span. */
export function TimeChart({ plot, height, hiddenIds, onLegendClick, onBrush }: TimeChartProps) {
  const shown = useMemo(
    () => ({ ...plot, lines: plot.lines.filter(({ id }) => !hiddenIds.has(id)) }),
    [plot, hiddenIds],
  )
  return (
    <Column style={{ minHeight: height }}>
      <Legend>
        {plot.lines.map(({ id, name, color }) => (
          <LegendItem
            key={id}
            type="button"
            aria-pressed={!hiddenIds.has(id)}
            onClick={() => onLegendClick(id)}
          >
            <span style={{ background: color }} />
            {name}
          </LegendItem>
        ))}
      </Legend>
      <Plot style={{ minHeight: height - LEGEND_ROOM }}>
        <Suspense fallback={<CodeOnItsWay />}>
          <TimeChartCanvas plot={shown} onBrush={onBrush} />
        </Suspense>
      </Plot>
    </Column>
  )
}

const Column = styled('div')`
  display: flex;
  flex-direction: column;
`

const Plot = styled('div')`
  position: relative;
  flex: 1;
  overflow: hidden;
`

const Legend = styled('div')`
  display: flex;
  flex-wrap: wrap;
  justify-content: center;
`

const LegendItem = styled('button')`
  display: flex;
  align-items: center;
  gap: 6px;
  padding: 4px 8px;
  border: none;
  border-radius: ${({ theme }) => theme.shape.borderRadius}px;
  background: none;
  color: ${({ theme }) => theme.palette.text.primary};
  font: 13px / 16px ${({ theme }) => theme.typography.fontFamily};
  text-align: left;
  cursor: pointer;

  & > span {
    flex: none;
    width: 14px;
    height: 4px;
    border-radius: 2px;
  }
  &:hover {
    background: ${({ theme }) => theme.palette.action.hover};
  }
  &:focus-visible {
    ${focusRing(1)}
  }
  &[aria-pressed='false'] {
    opacity: 0.5;
    text-decoration: line-through;
  }
`
