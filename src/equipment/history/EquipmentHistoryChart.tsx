/*
 * Draws a device's history as lines, or a message or spinner in their place, with buttons to older
 * and newer pages if the caller handles them. Series that hold a number are turned into points,
 * and the points settle the rest: whether there are lines, whether they show a switch or measured
 * values, and how tall the section is. The component keeps no state of its own; the page, the data
 * and the failure come from the caller.
 */
import type { TFunction } from 'i18next'
import { memo, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import type { ChartPoint } from '@/design/components/chart/chartConfiguration'
import { LineChart, type LineChartProps } from '@/design/components/chart/LineChart'
import { SpinnerOverlay } from '@/design/components/page-state/Overlay'
import { Button } from '@/design/foundation/buttons/Button'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useIsExtraSmall } from '@/design/foundation/layout/useScreenSize'
import { styled } from '@/design/foundation/styling/styled'
import { SpinnerSize } from '@/design/foundation/theme/spinnerSize'
import { EMPTY_VALUE } from '@/lib/text'
import { StaleWarning } from '@/runtime/page/PollDisplay'
import { useUnitPreferences } from '@/runtime/site/UnitProvider'
import type { HistorySeries } from '@/unit/history/pointHistory'
import { formatDateTime } from '@/unit/site/preferences'
import {
  type HistoryChartPoint,
  hasNumber,
  isOnOff,
  splitSeriesLabel,
  toChartPoints,
} from './historyRules'

interface EquipmentHistoryChartProps {
  /** Absent until the first answer. */
  series: readonly HistorySeries[] | undefined
  deviceLabel?: string
  isOffline?: boolean
  hasFailed?: boolean
  /** What is drawn belongs to the page or the visit before. */
  isRefreshing?: boolean
  isSmall?: boolean
  /**
   * Counts back in time from 0, the newest page.
   */
  page?: number
  /** Without it there are no page buttons. */
  onPageChange?: (page: number) => void
}

/**
 * In pixels. The onOff height also serves a message that stands alone, without page buttons.
 */
const HEIGHT = { full: 400, small: 250, onOff: 200 }

/** The content of the history section: the lines between the page buttons, or why there are none. */
export function EquipmentHistoryChart(props: EquipmentHistoryChartProps) {
  const { series, deviceLabel, isOffline, hasFailed, isRefreshing, page = 0, onPageChange } = props
  const { t } = useTranslation()
  const isCompact = useIsExtraSmall() || props.isSmall
  // The array stays the same while the series and the label do, which lets the memoized Lines skip
  // a redraw when, for example, only isRefreshing changes.
  const points = useMemo(
    () => (series && hasNumber(series) ? toChartPoints(series, deviceLabel) : []),
    [series, deviceLabel],
  )
  const hasLines = points.length > 0
  // A failure before the first answer ends the loading, so that the message can take the spinner's
  // place.
  const isLoading = !series && !hasFailed
  const isSwitch = hasLines && isOnOff(points)
  // An empty page in the past must not be a dead end.
  const hasButtons = onPageChange && (hasLines || page > 0)
  const usualHeight = isCompact ? HEIGHT.small : HEIGHT.full
  // A line chart gets 400, or 250 if compact, and a switch 200. An empty page 2 has buttons and so
  // keeps the usual height, which holds them in place while the user pages on; an empty page 0
  // shrinks to 200.
  const height = isSwitch || !(hasButtons || hasLines || isLoading) ? HEIGHT.onOff : usualHeight
  // Used only if no read failed: a failure without lines shows t66, even for an offline device.
  const emptyKey = isOffline ? 't128' : 't3142'
  const button = { variant: 'tertiary', flex: 'none', padding: '4px' } as const
  const size = isCompact ? 24 : 48

  // Older pages lie to the left, so the left button adds 1 and the right one takes 1 off. The
  // right one is disabled on page 0, which keeps the page from going below it. Lines that remain
  // after a failed read are marked as stale.
  return (
    <div data-testid="history-content" aria-busy={isLoading || isRefreshing}>
      {hasFailed && hasLines && <StaleWarning>{t('t4100')}</StaleWarning>}
      <Row style={{ height }}>
        {hasButtons && (
          <Button
            {...button}
            title={t('t116')}
            aria-label={t('t116')}
            iconProps={{ glyph: ICON.FILLED_ARROW_LEFT, size }}
            toolTip={isOffline ? { message: t('t116'), styles: TOOLTIP_STYLES } : undefined}
            onClick={() => onPageChange(page + 1)}
          />
        )}
        <Plot>
          {hasLines && <Lines points={points} isSwitch={isSwitch} />}
          {!hasLines && !isLoading && <Message>{t(hasFailed ? 't66' : emptyKey)}</Message>}
          {(isLoading || isRefreshing) && <SpinnerOverlay transparent size={SpinnerSize.xSmall} />}
        </Plot>
        {hasButtons && (
          <Button
            {...button}
            title={t('t5341')}
            aria-label={t('t5341')}
            iconProps={{ glyph: ICON.FILLED_ARROW_RIGHT, size }}
            disabled={page === 0}
            keepsFocus
            onClick={() => onPageChange(page - 1)}
          />
        )}
      </Row>
    </div>
  )
}

const Lines = memo(function Lines(props: { points: HistoryChartPoint[]; isSwitch: boolean }) {
  const { points, isSwitch } = props
  const { t } = useTranslation()
  const preferences = useUnitPreferences()
  const showTime = (time: string | number) => formatDateTime(preferences, Number(time))
  // formatter is meant for the tooltip and has to be split off; what remains are props of
  // LineChart itself.
  const { formatter, ...look } = isSwitch ? onOffLook(t) : valueLook(points)

  // Only the first space of an axis label becomes a line break, so in a text like 05/06 3:04 PM
  // the time stays in one piece.
  return (
    <LineChart
      {...look}
      testId="history-chart"
      lines={points}
      padding={5}
      point={{ size: 3 }}
      // The time of day beneath its date: in one line, a phone has room for two labels.
      xAxis={{ label: { formatter: (time) => showTime(time).replace(' ', '\n') } }}
      tooltip={{ showCrosshairs: true, title: ({ x }) => showTime(x), formatter }}
      // Each poll moves the columns on; animated, the whole line would wobble.
      customConfiguration={{ animation: false }}
    />
  )
})

interface Look extends Pick<LineChartProps, 'yAxis' | 'stepType'> {
  formatter: (point: ChartPoint) => { name: string; value: string }
}

/**
 * Two ticks on an axis from 0 to 1 label just the two states, and the line moves in steps, with no
 * slope between them. A value above 0 reads t64; 0 reads t63, and so does NaN, because NaN > 0 is
 * false.
 */
function onOffLook(t: TFunction): Look {
  const showState = (value: unknown) => t(Number(value) > 0 ? 't64' : 't63')
  return {
    stepType: 'vh',
    yAxis: { min: 0, max: 1, tickCount: 2, label: { formatter: showState } },
    formatter: ({ groupName, y }) => ({ name: groupName, value: showState(y) }),
  }
}

/**
 * Gaps are left out, as one NaN would make both limits NaN: the values 2, NaN and 4 give an axis
 * from 2 to 4. reduce has no start value and throws on an empty list, so at least one finite value
 * is required. In the axis labels, Number removes the zeros that toFixed adds, so 2.5 stays 2.5
 * and does not become 2.500.
 */
function valueLook(points: HistoryChartPoint[]): Look {
  const values = points.map(({ y }) => y).filter(Number.isFinite)
  return {
    yAxis: {
      min: values.reduce((a, b) => Math.min(a, b)),
      max: values.reduce((a, b) => Math.max(a, b)),
      label: { formatter: (text) => Number(Number(text).toFixed(3)) },
    },
    // Moves the unit from the series label to the value: 4 with the unit K reads 4 K. Without a
    // unit the join leaves a space at the end, which trim removes. A gap shows EMPTY_VALUE.
    formatter({ groupName, y }) {
      const { name, unit } = splitSeriesLabel(groupName)
      return { name, value: Number.isFinite(y) ? [y, unit].join(' ').trim() : EMPTY_VALUE }
    },
  }
}

const TOOLTIP_STYLES = { root: { width: 'auto' } }

const Row = styled('div')`
  display: flex;
  align-items: center;
  gap: ${({ theme }) => theme.spacing.xxs}px;
`

/**
 * Without min-width 0 this flex item could not become narrower than the chart in it, and the
 * button to its right would be pushed out.
 */
const Plot = styled('div')`
  position: relative;
  flex: 1;
  min-width: 0;
  height: 100%;
`

const Message = styled('div')`
  display: grid;
  place-items: center;
  height: 100%;
  color: ${({ theme }) => theme.palette.text.secondary};
  font-size: 20px;
  font-weight: ${({ theme }) => theme.typography.fontWeightBold};
  text-align: center;
`
