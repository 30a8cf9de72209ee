/*
 * Shows the HACCP report of one chosen day, with a date picker, an export button, a legend and the
 * table. The chosen day is the state that drives everything: it goes into the key of the poll in
 * useHaccpDay, whose raw records are turned into rows. The table draws the rows, while the export
 * dialog gets both rows and records, since its headings are taken from the records.
 */
import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ColumnPageContainer, TableArea } from '@/design/components/page/PageContainer'
import { CommandBar } from '@/design/foundation/buttons/CommandBar'
import { ICON } from '@/design/foundation/icons/glyphs'
import { addUtcDays } from '@/lib/dates'
import { useModal } from '@/runtime/modals/useModal'
import { PollDisplay } from '@/runtime/page/PollDisplay'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { ReplacedQueryError } from '@/unit/history/queries'
import { fetchHaccpReport } from '@/unit/reports/haccpQuery'
import { buildHaccpRows } from '@/unit/reports/haccpRows'
import { requireAnswer } from '@/unit/site/absentUnits'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { HaccpDatePicker } from './HaccpDatePicker'
import { HaccpExportModal } from './HaccpExportModal'
import { HaccpLegendBar } from './HaccpLegendBar'
import { HaccpTable } from './HaccpTable'

interface HaccpPageProps {
  loginUnit: UnitRecord | undefined
  onGoToConfigClicked: (() => void) | undefined
}

export function HaccpPage({ loginUnit, onGoToConfigClicked }: HaccpPageProps) {
  const { t } = useTranslation()
  // Starts at yesterday. The function form computes this once, so a page left open past midnight
  // does not jump to another day.
  const [day, setDay] = useState(() => addUtcDays(new Date(), -1))
  const { records, poll, isLoading } = useHaccpDay(day)
  const rows = poll.data ?? []
  const { error } = poll
  // This kind of error carries a translation key as its message. For other errors the text stays
  // undefined and PollDisplay has to do without it.
  const failedText = error instanceof ReplacedQueryError ? t(error.message) : undefined
  const [openExport] = useModal(HaccpExportModal, { rows, records, day, unit: loginUnit })

  return (
    <ColumnPageContainer>
      <CommandBar
        farItems={[
          {
            key: 'day',
            // A unit runs one query at a time, and each writes the same file.
            onRender: () => <HaccpDatePicker day={day} onChange={setDay} disabled={isLoading} />,
          },
          {
            key: 'export',
            text: t(rows.length > 0 ? 't2214' : 't3656'),
            iconProps: { glyph: ICON.SHARE },
            iconOnly: true,
            tooltipProps: { message: t('t2214'), placement: 'left' },
            disabled: rows.length === 0,
            onClick: openExport,
          },
        ]}
      />
      <HaccpLegendBar onGoToConfigClicked={onGoToConfigClicked} />
      <TableArea>
        <PollDisplay poll={poll} emptyText={t('t3129')} failedText={failedText}>
          {(rows) => <HaccpTable rows={rows} />}
        </PollDisplay>
      </TableArea>
    </ColumnPageContainer>
  )
}

/** Gives only what this visit has read: an earlier report of today lacks the hours since. */
function useHaccpDay(day: Date) {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  // The query takes Unix seconds. For midnight UTC of 5 March 2024 that is 1709596800 to
  // 1709683200. Adding 86,400 covers exactly that day because day is a midnight in UTC, which has
  // no summer time.
  const start = day.getTime() / 1000
  // User, address and both limits are part of the key, so a change of day asks for a new report
  // instead of showing the former one.
  const { data, error, isRefreshing, refresh } = usePoll(
    user && ['haccp report', user, url, String(start), String(start + 86_400)],
    async ([, ...key]) => {
      // Once the label is dropped, the key is user, url, start, end, so key[1] is the url. A
      // rejection here ends the request before the report is asked for.
      await requireAnswer(key[1])
      // A missing report becomes an empty list. Left undefined, it would look like one that is
      // still loading.
      return (await fetchHaccpReport(...key))?.jsonFile ?? []
    },
    { skipsRetries: true },
  )

  // Data from the cache is held back during a refresh and after an error, so that old rows are
  // neither shown nor exported.
  const records = isRefreshing || error ? undefined : data
  const rows = useMemo(() => records && buildHaccpRows({ jsonFile: records }), [records])
  const failure = isRefreshing ? undefined : error
  // Loading means neither records nor a failure. An empty list is truthy and so counts as loaded,
  // which enables the date picker again.
  return {
    records: records ?? [],
    poll: { data: rows, error: failure, isRefreshing, refresh },
    isLoading: !records && !failure,
  }
}
