/*
 * Reads the log of one unit and shows it as a searchable table. Lines go from the poll through
 * toLogEntry into the fuzzy search, and its hits through the debug filter into the table. The
 * steps made here are memoised, because the table goes back to its first page whenever it gets
 * another array. The search holds its own copy of the lines and must be told of each new log. If a
 * read fails while lines are held, they stay, under a warning.
 */
import { useLayoutEffect, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ColumnPageContainer, TableArea } from '@/design/components/page/PageContainer'
import { ContentEmpty } from '@/design/components/page-state/ContentEmpty'
import { SpinnerOverlay } from '@/design/components/page-state/Overlay'
import { useFuzzySearch } from '@/runtime/hooks/useFuzzySearch'
import { StaleWarning } from '@/runtime/page/PollDisplay'
import { SiteGuard } from '@/runtime/page/SiteGuard'
import { UnitLine } from '@/runtime/page/UnitLine'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { fetchDiagnosticsLog } from '@/unit/files/diagnosticsLog'
import { requireAnswer } from '@/unit/site/absentUnits'
import { DiagnosticsCommandBar } from './DiagnosticsCommandBar'
import { DiagnosticsLogTable } from './DiagnosticsLogTable'
import { LOG_FIELDS, toLogEntry } from './logEntries'
import { useDebugLogExport } from './useDebugLogExport'

/**
 * The log is a component of its own so that its hooks, and with them the read, run only when the
 * guard renders its children.
 */
export function DiagnosticsPage() {
  return (
    <SiteGuard>
      <DiagnosticsLog />
    </SiteGuard>
  )
}

/** The log of the unit that was chosen on the system page, else of the login unit. */
function DiagnosticsLog() {
  const { t } = useTranslation()
  const { user } = useAuth()
  const { units, selectedUnit, getFirstValidUrl } = useUnit()
  const { url: loginUrl } = useXmlUrl()
  const unit = selectedUnit ?? units[0]
  // A selected unit without a valid address does not fall back to the login URL, which would show
  // another unit's log under its name.
  const url = selectedUnit ? getFirstValidUrl(selectedUnit) : loginUrl
  // The order of the key matters: the URL is at index 4, where the reader below picks it up, and
  // the whole key goes on to the fetch.
  const { data, error, isRefreshing, refresh } = usePoll(
    user && url ? ['diagnostics', user.user, user.password, user.language, url] : null,
    (key) => requireAnswer(key[4]).then(() => fetchDiagnosticsLog(key)),
    { skipsRetries: true },
  )
  const { exportFrom, isExporting } = useDebugLogExport()

  // The empty array is made inside the memo so that it stays the same object while there is no
  // data. A fresh one on each render would set off the layout effect below each time.
  const log = useMemo(() => data?.map(toLogEntry) ?? [], [data])
  const { data: hits, updateInitData, ...search } = useFuzzySearch(log, LOG_FIELDS)
  // A unit keeps a fixed number of lines, so a new log is often as long as the old one.
  useLayoutEffect(() => updateInitData(log), [log, updateInitData])

  const [showDebug, setShowDebug] = useState(false)
  // A search covers debug lines even with the filter off. Blanks alone are no search, as they trim
  // to nothing.
  const hidesDebug = !showDebug && !search.searchValue.trim()
  const entries = useMemo(
    () => (hidesDebug ? hits.filter(({ eventtypedesc }) => eventtypedesc !== 'Debug') : hits),
    [hits, hidesDebug],
  )

  // A missing URL counts as a failure. There is no key to read with then, and isLoading would
  // otherwise stay true for good.
  const hasFailed = Boolean(error) || !url
  const isLoading = !data && !hasFailed
  const hasLog = log.length > 0

  // Called when there are no hits. If the log has lines, the search matched none of them; if not,
  // the read failed or the log is empty.
  function describeEmptiness() {
    if (hasLog) return t('t901', { data: t('t4902') })
    return hasFailed ? t('t900') : t('t901', { data: t('t4903') })
  }

  // The isolation keeps the z-index of the command bar within this page.
  return (
    <ColumnPageContainer style={{ isolation: 'isolate' }}>
      <UnitLine unit={unit} />
      <DiagnosticsCommandBar
        {...search}
        {...{ showDebug, isExporting }}
        onShowDebugChange={setShowDebug}
        onExport={() => unit && exportFrom([unit])}
        isReading={isLoading || isRefreshing}
        onRefresh={refresh}
      />
      {hasLog && hasFailed && <StaleWarning>{t('t4100')}</StaleWarning>}
      <TableArea aria-busy={isLoading || isRefreshing}>
        <DiagnosticsLogTable entries={entries} />
        {hits.length === 0 && !isLoading && <ContentEmpty title={describeEmptiness()} />}
        {(isLoading || isRefreshing) && <SpinnerOverlay transparent={!isLoading} />}
      </TableArea>
    </ColumnPageContainer>
  )
}
