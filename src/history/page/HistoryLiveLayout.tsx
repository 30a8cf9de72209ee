import { type ReactNode, useEffect, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { ContentError } from '@/design/components/page-state/ContentError'
import { SpinnerOverlay } from '@/design/components/page-state/Overlay'
import type { Poll } from '@/runtime/request-cache/usePoll'
import type { HistoryConfig, HistoryPointConfig } from '@/unit/history/pointConfig'
import {
  beganLoggingAfter,
  findSelectedConfigs,
  toHistoryQueryPoints,
} from '@/unit/history/pointSelection'
import { getUnitLabelText, type UnitRecord } from '@/unit/site/unitRecord'
import { HistoryChartArea } from '../charts/HistoryChartArea'
import { useHistoryExportItem } from '../export/useHistoryExportItem'
import { HistoryLeftMenu } from '../panel/HistoryLeftMenu'
import { useHistoryContext } from '../state/HistoryContext'
import { HistoryLayout } from './HistoryLayout'
import { HistoryWarningAlert } from './HistoryWarningAlert'
import { useHistoryDraw } from './useHistoryDraw'

interface HistoryLiveLayoutProps {
  url: string
  unit: UnitRecord | undefined
  /** Absent where there is no unit to ask. */
  pointList: Poll<HistoryConfig> | undefined
  unitSelect?: ReactNode
  /** Names the group, when all points form one. */
  deviceName?: string
}

const NO_POINTS: HistoryPointConfig[] = []

export function HistoryLiveLayout(props: HistoryLiveLayoutProps) {
  const { url, unit, pointList, unitSelect, deviceName } = props
  const { t } = useTranslation()
  const { live } = useHistoryContext()
  const { dateRange, selectedItemsToDraw, update } = live
  const unitLabel = unit ? getUnitLabelText(unit) : ''
  const { draw, loadProgress } = useHistoryDraw(url, unitLabel)
  useEffect(() => () => update({ drawing: undefined, filterValue: '', openSections: [] }), [update])

  // What an earlier visit left may lack points, and holds the difference of the clocks as it was.
  const { data, error, isRefreshing } = pointList ?? {}
  const isLoading = pointList !== undefined && (isRefreshing || !(data || error))
  const config = isLoading || error ? undefined : data
  const cfgs = config?.cfgs ?? NO_POINTS
  const exportItem = useHistoryExportItem(url, cfgs)

  const lateNames = useMemo(
    () =>
      findSelectedConfigs(selectedItemsToDraw, cfgs)
        .filter((cfg) => beganLoggingAfter(cfg, dateRange.startDate))
        .map(({ name }) => name),
    [selectedItemsToDraw, cfgs, dateRange],
  )

  function drawMenu() {
    if (isLoading) return <SpinnerOverlay label={t('t3835')} />
    if (error) {
      const message = t('t4110', { units: unitLabel })
      return <ContentError title={t('t17')} message={message} onRetryClick={pointList?.refresh} />
    }
    return (
      <HistoryLeftMenu
        {...{ cfgs, deviceName }}
        view={live}
        onDraw={() => draw(toHistoryQueryPoints(selectedItemsToDraw, cfgs, url), dateRange)}
      />
    )
  }

  return (
    <HistoryLayout
      testId="history-page"
      banner={<HistoryWarningAlert {...{ dateRange, lateNames }} />}
      panelHeader={unitSelect}
      panel={drawMenu()}
    >
      <HistoryChartArea view={live} loadProgress={loadProgress} farItems={[exportItem]} />
    </HistoryLayout>
  )
}
