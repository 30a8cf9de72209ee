import { type ComponentProps, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ContentEmpty } from '@/design/components/page-state/ContentEmpty'
import { ContentError } from '@/design/components/page-state/ContentError'
import { SpinnerOverlay } from '@/design/components/page-state/Overlay'
import { Div } from '@/design/foundation/styling/primitives'
import { useModal } from '@/runtime/modals/useModal'
import { StaleWarning } from '@/runtime/page/PollDisplay'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import { type AlarmRecord, AlarmState } from '@/unit/alarms/alarms'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { AlarmsCommandBar, BAR_HEIGHT, toFilterId } from './AlarmsCommandBar'
import { AlarmsTable, ROW_HEIGHT } from './AlarmsTable'
import { AlarmsViewFooter } from './AlarmsViewFooter'
import { useAlarmList } from './useAlarmList'

const AlarmInfoModal = lazyComponent(async () => (await import('./AlarmInfoModal')).AlarmInfoModal)
const AlarmExportModal = lazyComponent(
  async () => (await import('./AlarmExportModal')).AlarmExportModal,
)
const AcknowledgeAllAlarmsModal = lazyComponent(
  async () => (await import('./AcknowledgeAllAlarmsModal')).AcknowledgeAllAlarmsModal,
)

interface AlarmListViewProps {
  state: AlarmState
  units: readonly UnitRecord[]
  height: number
}

/** Each list starts anew: without the filters, the sorting and the rows of the former. */
export function AlarmListView(props: AlarmListViewProps) {
  return <AlarmList key={props.state} {...props} />
}

function AlarmList({ state, units, height }: AlarmListViewProps) {
  const { t } = useTranslation()
  const pageSize = Math.max(1, Math.round((height - 2 * BAR_HEIGHT) / ROW_HEIGHT))
  const list = useAlarmList(state, units, pageSize)
  const { alarms, total, unreadUnits, isLoadingDetails } = list

  const [filters, setFilters] = useState<readonly string[]>([])
  const [isSorted, setSorted] = useState(false)
  const [scrollTo, setScrollTo] = useState<{ x: number; y: number }>()
  const scrollToTop = () => setScrollTo({ x: 0, y: 0 })
  function refresh() {
    scrollToTop()
    void list.refresh()
  }

  // A dialog keeps what it was given when it opened, and the site's units may change meanwhile.
  const latestRefresh = useRef(refresh)
  useLayoutEffect(() => {
    latestRefresh.current = refresh
  })
  const onRefresh = () => latestRefresh.current()
  const [openExport] = useModal(AlarmExportModal)
  const [openAcknowledgeAll] = useModal(AcknowledgeAllAlarmsModal, { onRefresh })
  const [shown, setShown] = useState<{ alarm: AlarmRecord; unit: UnitRecord }>()
  function showDetails(alarm: AlarmRecord) {
    const unit = units.find(({ unit_addr }) => unit_addr === alarm.unitNumber)
    setShown(unit && { alarm, unit })
  }

  const isFiltering = filters.length > 0
  const rows = useMemo(
    () =>
      isFiltering ? alarms.filter((each) => filters.includes(each.action_number ?? '')) : alarms,
    [alarms, filters, isFiltering],
  )
  const rowCount = isFiltering ? rows.length : list.reachableCount
  const isWaiting = total === 0 && list.isWaiting
  const isLoading = isWaiting || list.isRefreshing
  const unread = unreadUnits.length > 0 && t('t4121', { units: unreadUnits.join(', ') })

  function drawPlaceholder() {
    if (isLoading) return null
    if (isFiltering && alarms.length > 0) {
      const message = `${t('t4908')} "${filters.map(toFilterId).join(', ')}"`
      return <ContentEmpty title={t('t33')} message={message} />
    }
    // With a unit unread, an empty list is no proof that all is well.
    if (unread) return <ContentError title={t('t17')} message={t('t30')} onRetryClick={refresh} />
    return total === 0 && <ContentEmpty title={t('t33')} />
  }

  return (
    <Div display="flex" flexDirection="column" height="100%" overflow="hidden">
      {list.pollers}
      {shown && (
        <AlarmDetails {...shown} onRefresh={onRefresh} onClose={() => setShown(undefined)} />
      )}
      <AlarmsCommandBar
        selectedActionFilters={filters}
        onActionFilterChange={setFilters}
        isLoading={isLoading}
        isAlarmsAcknowledgeButton={state === AlarmState.ACTIVE && rowCount > 0 && !isLoadingDetails}
        onOpenAlarmsAcknowledgeModal={openAcknowledgeAll}
        onAlarmsExportClick={openExport}
        onRefreshClick={refresh}
      />
      {unread && <StaleWarning>{unread}</StaleWarning>}
      <Div position="relative" flex="1 1 0" minHeight={0} overflow="hidden">
        {total === 0 && drawPlaceholder()}
        {total > 0 && (
          <AlarmsTable
            alarmType={state}
            alarms={rows}
            units={units}
            total={rowCount}
            isLoading={isLoadingDetails}
            scrollTo={scrollTo}
            minimumBatchSize={pageSize}
            emptyPlaceholder={drawPlaceholder()}
            onLoadNextPage={(_, lastIndex) => list.loadUpTo(lastIndex)}
            onAlarmClick={showDetails}
            onSortingChange={setSorted}
          />
        )}
        {/* A unit that hangs must not lock the user out of the others' alarms. */}
        {isLoading && <SpinnerOverlay transparent pointerEvents="none" />}
      </Div>
      <AlarmsViewFooter
        isLoading={isLoading || list.isWaiting || isLoadingDetails}
        hasFailed={list.haveDetailsFailed}
        loadedCount={alarms.length}
        totalCount={total}
        isSorted={isSorted}
        onRefreshClick={refresh}
        onScrollToTop={scrollToTop}
      />
    </Div>
  )
}

/** Holds the dialog open for as long as it is drawn, also when its alarm has left the list. */
function AlarmDetails(props: Omit<ComponentProps<typeof AlarmInfoModal>, 'isOpen'>) {
  const [open] = useModal(AlarmInfoModal, props)
  useEffect(open, [open])
  return null
}
