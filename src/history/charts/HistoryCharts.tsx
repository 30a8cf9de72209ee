import { memo, useCallback, useEffect, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { getChartPalette } from '@/design/components/chart/chartPalette'
import { BottomDrawer } from '@/design/components/drawer/BottomDrawer'
import { Pagination } from '@/design/foundation/pagination/Pagination'
import { styled } from '@/design/foundation/styling/styled'
import { useNotices } from '@/runtime/hooks/useNotices'
import { isDigitalPoint } from '@/unit/history/historyValues'
import { getHistoryPageCount, getHistoryPageWindow, type PageSeries } from '@/unit/history/samples'
import type { Drawing, HistoryFormats } from '../state/drawing'
import { toChartRows, type Zoom, zoomRows } from './chartRows'
import { HistoryLegendTable } from './HistoryLegendTable'
import { HistoryLineChart } from './HistoryLineChart'

interface HistoryChartsProps {
  drawing: Drawing
  formats: HistoryFormats
}

/** One page of a drawing: an analog and a digital chart, and their figures in a drawer. */
export const HistoryCharts = memo(function HistoryCharts(props: HistoryChartsProps) {
  const { drawing, formats } = props
  const { chartData, dateRange } = drawing
  const [page, setPage] = useState(1)
  const [hiddenIds, setHiddenIds] = useState<ReadonlySet<string>>(new Set())
  useEmptySeriesNotice(drawing, page)

  const pageCount = getHistoryPageCount(dateRange)
  const [start, end] = [dateRange.startDate.getTime(), dateRange.endDate.getTime()]
  const pageData = useMemo(
    () => getHistoryPageWindow(chartData, start, end, page, pageCount),
    [chartData, start, end, page, pageCount],
  )
  const colors = useMemo(() => {
    const palette = getChartPalette()
    return new Map(chartData.map(({ param }, place) => [param.id, palette[place % palette.length]]))
  }, [chartData])

  const analog = useChartGroup(pageData, false)
  const digital = useChartGroup(pageData, true)
  const groups = [analog, digital].filter(({ series }) => series.length > 0)
  const zoomData = new Map(groups.flatMap(({ zoom, rows }) => (zoom ? [...rows.values] : [])))

  function changePage(page: number) {
    setPage(page)
    for (const { setZoom } of [analog, digital]) setZoom(undefined)
  }

  const toggleLine = useCallback((id: string) => {
    setHiddenIds((hidden) => {
      const changed = new Set(hidden)
      if (!changed.delete(id)) changed.add(id)
      return changed
    })
  }, [])

  return (
    <>
      <Scroller>
        <Pager>
          <Pagination simple current={page} total={pageCount} pageSize={1} onChange={changePage} />
        </Pager>
        {groups.map((group) => (
          <HistoryLineChart
            key={String(group.isDigital)}
            {...group}
            {...{ formats, colors, hiddenIds }}
            onLegendClick={toggleLine}
          />
        ))}
      </Scroller>
      <BottomDrawer
        testId="history-graphView-drawer"
        shouldRenderInParent
        sneakPeakPercent={1}
        maxOpenPercent={60}
      >
        <HistoryLegendTable {...{ pageData, colors, zoomData }} />
      </BottomDrawer>
    </>
  )
})

function useChartGroup(pageData: readonly PageSeries[], isDigital: boolean) {
  const [zoom, setZoom] = useState<Zoom>()
  const series = useMemo(
    () => pageData.filter(({ param, data }) => data.length && isDigitalPoint(param) === isDigital),
    [pageData, isDigital],
  )
  const allRows = useMemo(() => toChartRows(series), [series])
  const rows = useMemo(() => zoomRows(allRows, zoom), [allRows, zoom])
  return { isDigital, series, rows, zoom, setZoom }
}

function useEmptySeriesNotice({ chartData }: Drawing, page: number) {
  const { t } = useTranslation()
  const { showWarning } = useNotices()
  const names = chartData.flatMap(({ param, data }) => (data.length ? [] : param.name)).join(', ')
  // biome-ignore lint/correctness/useExhaustiveDependencies: said again on every page that lacks them
  useEffect(() => {
    if (names) showWarning(`${t('t3794')} ${names}`, { title: 't3793', seconds: 20 })
  }, [names, page, showWarning, t])
}

// It ends above the drawer's handle, which would cover the times.
const Scroller = styled('div')`
  box-sizing: border-box;
  height: calc(100% - 44px);
  padding: ${({ theme }) => theme.spacing.xxs}px min(20px, 2vw);
  overflow: hidden auto;
`

const Pager = styled('div')`
  display: flex;
  justify-content: center;
`
