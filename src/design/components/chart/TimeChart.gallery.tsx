/*
 * Shows two lines over one day, minute by minute. Brushing sets `span`, from which a plot of just
 * that part is built, and the button restores the full day. A legend click hides one line at a
 * time, or shows it again.
 */
import { useMemo, useState } from 'react'
import { Button } from '../../foundation/buttons/Button'
import { getChartPalette } from './chartPalette'
import { TimeChart } from './TimeChart'
import type { TimePlot } from './timeChartOption'

const WHOLE_DAY = { from: 0, to: 24 * 60 }

/**
 * Reads the minute as UTC time since the epoch, so 90 gives "01:30" in every time zone.
 */
function showClock(minute: number) {
  return new Date(60_000 * minute).toISOString().slice(11, 16)
}

/**
 * Both ends are included, so the whole day has 1441 times. Values are missing from minute 651 to
 * 699 and from 1351 to 1399.
 */
function plotOf({ from, to }: typeof WHOLE_DAY): TimePlot {
  const times = Array.from({ length: to - from + 1 }, (_, step) => from + step)
  const lines = ['Dairy', 'Meat'].map((name, place) => ({
    id: name,
    name,
    color: getChartPalette()[place] ?? '',
    values: times.map((time) => (time % 700 > 650 ? Number.NaN : 3 * place + Math.sin(time / 30))),
  }))
  return {
    ...{ times, lines, timeTickCount: 7, valueAxis: { min: -1, max: 4 } },
    formatTimeTick: showClock,
    formatValueTick: String,
    formatTooltipTitle: showClock,
    formatTooltipValue: (value) => (Number.isNaN(value) ? '' : `${value.toFixed(1)} °C`),
  }
}

/**
 * Plot and hidden ids are memoised because a new object for either makes the chart draw again.
 */
export function BrushAndLegend() {
  const [span, setSpan] = useState(WHOLE_DAY)
  const [hiddenId, setHiddenId] = useState('')
  return (
    <>
      <TimeChart
        plot={useMemo(() => plotOf(span), [span])}
        height={300}
        hiddenIds={useMemo(() => new Set([hiddenId]), [hiddenId])}
        onLegendClick={(id) => setHiddenId(id === hiddenId ? '' : id)}
        onBrush={(from, to) => setSpan({ from, to })}
      />
      <Button onClick={() => setSpan(WHOLE_DAY)}>Whole day</Button>
    </>
  )
}
