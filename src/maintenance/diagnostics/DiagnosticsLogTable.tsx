import { memo, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useScreenSize } from '@/design/foundation/layout/useScreenSize'
import { Div } from '@/design/foundation/styling/primitives'
import { Table } from '@/design/foundation/table/Table'
import type { TableColumnConfig } from '@/design/foundation/table/tableTypes'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { breakpointWidths } from '@/design/foundation/theme/theme'
import { toLanguageTag } from '@/lib/languageCodes'
import { getLanguageCode } from '@/lib/languages'
import { useAuth } from '@/runtime/session/AuthProvider'
import { type DiagnosticsLogEntry, LOG_FIELDS, type LogField, orderBy } from './logEntries'

const PAGE_SIZE = 50
const TEST_ID = 'diagnostics-log-table'

/** In a narrow window the message has what the others leave, so that no timestamp is cut. */
const COLUMNS: Record<LogField, { title: string; width: string; narrowWidth?: number }> = {
  applicationname: { title: 't903', width: '15%', narrowWidth: 110 },
  applicationversion: { title: 't904', width: '15%', narrowWidth: 90 },
  logmessage: { title: 't905', width: '40%' },
  eventtypedesc: { title: 't906', width: '15%', narrowWidth: 130 },
  logtimestamp: { title: 't907', width: '15%', narrowWidth: 150 },
}

/** Below these the table scrolls sideways. A phone would else leave the message hardly any room. */
const LEAST_WIDTH = 700
const LEAST_PHONE_WIDTH = 840
const STYLES = { th: { position: 'sticky', top: 0, zIndex: 1 } } as const

/** Other rows, or another order, begin at the first page: the best match and the newest are there. */
export const DiagnosticsLogTable = memo(function DiagnosticsLogTable(props: {
  entries: DiagnosticsLogEntry[]
}) {
  const { entries } = props
  const { t } = useTranslation()
  const language = toLanguageTag(getLanguageCode(useAuth().user?.fullLanguage))
  const { screenIsAtMost } = useScreenSize(breakpointWidths(useTheme()))
  const isNarrow = screenIsAtMost('md')
  const frame = useRef<HTMLDivElement>(null)
  const [turned, setTurned] = useState({ entries, page: 1 })
  const page = turned.entries === entries ? turned.page : 1

  const columns = useMemo(
    () =>
      LOG_FIELDS.map(
        (field): TableColumnConfig<DiagnosticsLogEntry> => ({
          dataIndex: field,
          title: t(COLUMNS[field].title),
          width: COLUMNS[field][isNarrow ? 'narrowWidth' : 'width'],
          ellipsis: true,
          sorter: orderBy(field, language),
        }),
      ),
    [t, language, isNarrow],
  )

  // biome-ignore lint/correctness/useExhaustiveDependencies: each of them brings other rows
  useLayoutEffect(() => {
    frame.current?.querySelector(`#${TEST_ID}`)?.scrollTo({ top: 0 })
  }, [entries, turned])

  return (
    <Div elRef={frame} height="100%">
      <Table
        testId={TEST_ID}
        columns={columns}
        dataSource={entries}
        pagination={{ pageSize: PAGE_SIZE, current: page }}
        // A click on a heading reports the page that is shown.
        onChange={({ current = 1 }) => setTurned({ entries, page: current === page ? 1 : current })}
        minWidth={screenIsAtMost('xs') ? LEAST_PHONE_WIDTH : LEAST_WIDTH}
        styles={STYLES}
      />
    </Div>
  )
})
