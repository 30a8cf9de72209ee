import { memo, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { TimeChart } from '@/design/components/chart/TimeChart'
import type { TimePlot } from '@/design/components/chart/timeChartOption'
import { Button } from '@/design/foundation/buttons/Button'
import { styled } from '@/design/foundation/styling/styled'
import { Heading5 } from '@/design/foundation/text/Headings'
import { formatStatValue, getPtypeUnitLabel } from '@/unit/history/historyValues'
import type { PointSeries } from '@/unit/history/samples'
import { formatDateTime } from '@/unit/site/preferences'
import type { HistoryFormats } from '../state/drawing'
import { type ChartRows, fitChartValueRange, type Zoom } from './chartRows'

interface HistoryLineChartProps {
  isDigital: boolean
  series: readonly PointSeries[]
  /** Those that the zoom has left. */
  rows: ChartRows
  zoom: Zoom | undefined
  setZoom: (zoom: Zoom | undefined) => void
  formats: HistoryFormats
  /** By `param.id`. */
  colors: ReadonlyMap<string, string | undefined>
  hiddenIds: ReadonlySet<string>
  onLegendClick: (id: string) => void
}

export const HistoryLineChart = memo(function HistoryLineChart(props: HistoryLineChartProps) {
  const { isDigital, series, rows, zoom, setZoom, formats, colors, hiddenIds } = props
  const { t } = useTranslation()
  const label = t(isDigital ? 't42' : 't120')

  const plot = useMemo((): TimePlot => {
    const lines = series.map(({ param: { id, name } }) => ({
      id,
      name,
      color: colors.get(id) ?? '#000000',
      values: rows.values.get(id) ?? [],
    }))
    const unitLabels = new Map(
      series.map(({ param }) => [param.id, getPtypeUnitLabel(param.ptype, formats)]),
    )
    const shown = lines.filter(({ id }) => !hiddenIds.has(id)).map(({ values }) => values)
    return {
      times: rows.times,
      lines,
      isStepped: isDigital,
      timeTickCount: Math.max(4, Math.min(12, Math.floor((rows.times.length * lines.length) / 30))),
      formatTimeTick: (time) => formatDateTime(formats, time).replace(' ', '\n'),
      valueAxis: isDigital
        ? { ...fitChartValueRange([...shown, STATES]), ticks: STATES }
        : fitChartValueRange(shown),
      formatValueTick: formatStatValue,
      formatTooltipTitle: (time) => formatDateTime(formats, time),
      formatTooltipValue: (value, id) =>
        Number.isNaN(value) ? '' : `${formatStatValue(value)} ${unitLabels.get(id)}`.trim(),
    }
  }, [isDigital, series, rows, formats, colors, hiddenIds])

  return (
    <section id={isDigital ? 'status-chart' : 'analog-chart'} aria-label={label}>
      <div data-testid="history-chart-container">
        <Head>
          <Hint data-no-snapshot>{t('t4411')}</Hint>
          <Heading5>{label}</Heading5>
          <Button
            data-no-snapshot
            testId="chart-reset-slider-button"
            variant={zoom ? 'primary' : 'secondary'}
            small
            height={35}
            disabled={!zoom}
            keepsFocus
            onClick={() => setZoom(undefined)}
          >
            {t('t3787')}
          </Button>
        </Head>
        <Frame data-testid="cursor-control-wrapper">
          <TimeChart
            {...{ plot, hiddenIds }}
            height={isDigital ? 200 : 500}
            onLegendClick={props.onLegendClick}
            onBrush={(left, right) => setZoom({ left, right })}
          />
        </Frame>
      </div>
    </section>
  )
})

const STATES = [0, 1]

const Head = styled('div')`
  display: grid;
  grid-template-columns: 1fr auto minmax(max-content, 1fr);
  align-items: center;
  gap: ${({ theme }) => theme.spacing.xs}px;
  margin: ${({ theme }) => theme.spacing.xs}px 0;

  & > h5 {
    grid-column: 2;
  }
  & > button {
    justify-self: end;
  }
`

const Hint = styled('span')`
  color: ${({ theme }) => theme.palette.text.secondary};
  font-size: 12px;
`

const Frame = styled('div')`
  padding: 6px;
  border: 1px solid ${({ theme }) => theme.palette.grey[60]};
  border-radius: 6px;
  background: ${({ theme }) => theme.palette.common.white};
`
