/*
 * Sample charts for the gallery, some of which the tests render as well. The data is computed from
 * the hour, so every render with the same phase draws the same curves. Between them the samples
 * cover gaps, tooltips, the slider, regions, steps and an empty chart.
 */
import { useState } from 'react'
import { Button } from '../../foundation/buttons/Button'
import { colors } from '../../foundation/theme/colors'
import type { ChartPoint } from './chartConfiguration'
import { LineChart } from './LineChart'

/**
 * The texts "00:00" to "23:00" are the x values, and the regions below name their start and end by
 * them.
 */
const hours = Array.from({ length: 24 }, (_, hour) => `${String(hour).padStart(2, '0')}:00`)

function series(groupName: string, valueAt: (hour: number) => number): ChartPoint[] {
  // Rounds to one decimal: Dairy at 04:00 is 4 + sin(2) = 4.909, which becomes 4.9.
  return hours.map((x, hour) => ({ x, y: Math.round(valueAt(hour) * 10) / 10, groupName }))
}

/**
 * Another phase moves both curves but keeps the hours, so new readings replace old ones at the
 * same x values. Meat has no number at 15:00.
 */
function temperatures(phase = 0) {
  return [
    ...series('Dairy', (hour) => 4 + Math.sin(hour / 2 + phase)),
    ...series('Meat', (hour) => (hour === 15 ? Number.NaN : 1 + Math.cos(hour / 3 + phase))),
  ]
}

export function LinesWithGapAndTooltip() {
  const [hovered, setHovered] = useState<ChartPoint>()
  return (
    <>
      <LineChart
        testId="temperatures"
        lines={temperatures()}
        height={260}
        point={{ size: 3 }}
        yAxis={{ label: { formatter: (text) => `${text} °C` } }}
        tooltip={{ showCrosshairs: true }}
        onMouseEnter={setHovered}
        onMouseLeave={() => setHovered(undefined)}
      />
      <output>{hovered ? `${hovered.groupName} at ${hovered.x}` : 'No point'}</output>
    </>
  )
}

/**
 * The second region starts and ends at 18:00, the case of a region one hour wide.
 */
export function SliderAndRegions() {
  const [phase, setPhase] = useState(0)
  return (
    <>
      <LineChart
        testId="defrosts"
        lines={temperatures(phase)}
        height={300}
        showSlider
        sliderFormatter={(time) => `at ${time}`}
        trendCfg={{ isArea: true }}
        legendProps={{ position: 'top-right' }}
        highlightedRegions={[
          { start: '06:00', end: '08:00', color: colors.blue[100], style: { fillOpacity: 0.2 } },
          { start: '18:00', end: '18:00', color: colors.red[100] },
        ]}
      />
      <Button variant="secondary" small onClick={() => setPhase(phase + 1)}>
        New readings
      </Button>
    </>
  )
}

export function Steps() {
  // Takes any value because it serves both the axis ticks and the tooltip. The compressor is 1 in
  // the first two of every five hours and 0 in the other three.
  const stateOf = (value: unknown) => (Number(value) > 0 ? 'On' : 'Off')
  return (
    <LineChart
      lines={series('Compressor', (hour) => Number(hour % 5 < 2))}
      height={200}
      padding={5}
      stepType="vh"
      palette={[colors.darkBlue[100]]}
      yAxis={{ min: 0, max: 1, tickCount: 2, label: { formatter: stateOf } }}
      tooltip={{ formatter: ({ groupName, y }) => ({ name: groupName, value: stateOf(y) }) }}
    />
  )
}

export function WithoutLines() {
  return <LineChart lines={[]} height={120} />
}
