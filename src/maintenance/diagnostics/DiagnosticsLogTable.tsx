import { memo, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useIsExtraSmall } from '@/design/foundation/layout/useScreenSize'
import { Div } from '@/design/foundation/styling/primitives'
import { Table } from '@/design/foundation/table/Table'
import type { TableColumnConfig } from '@/design/foundation/table/tableTypes'
import { toLanguageTag } from '@/lib/languageCodes'
import { getLanguageCode } from '@/lib/languages'
import { useAuth } from '@/runtime/session/AuthProvider'
import { type DiagnosticsLogEntry, LOG_FIELDS, type LogField, orderBy } from './logEntries'

const PAGE_SIZE = 50
const TEST_ID = 'diagnostics-log-table'

/** On a phone the table scrolls sideways, and the message has to begin within sight. */
const COLUMNS: Record<LogField, { title: string; width: string; phoneWidth: number }> = {
  applicationname: { title: 't903', width: '15%', phoneWidth: 110 },
  applicationversion: { title: 't904', width: '15%', phoneWidth: 100 },
  logmessage: { title: 't905', width: '40%', phoneWidth: 370 },
  eventtypedesc: { title: 't906', width: '15%', phoneWidth: 110 },
  logtimestamp: { title: 't907', width: '15%', phoneWidth: 170 },
}

/** Below this, the timestamps would be cut. */
const LEAST_WIDTH = 1040
const STYLES = { th: { position: 'sticky', top: 0, zIndex: 1 } } as const

/** Other rows, or another order, begin at the first page: the best match and the newest are there. */
export const DiagnosticsLogTable = memo(function DiagnosticsLogTable(props: {
  entries: DiagnosticsLogEntry[]
}) {
  const { entries } = props
  const { t } = useTranslation()
  const language = toLanguageTag(getLanguageCode(useAuth().user?.fullLanguage))
  const isPhone = useIsExtraSmall()
  const frame = useRef<HTMLDivElement>(null)
  const [turned, setTurned] = useState({ entries, page: 1 })
  const page = turned.entries === entries ? turned.page : 1

  const columns = useMemo(
    () =>
      LOG_FIELDS.map(
        (field): TableColumnConfig<DiagnosticsLogEntry> => ({
          dataIndex: field,
          title: t(COLUMNS[field].title),
          width: COLUMNS[field][isPhone ? 'phoneWidth' : 'width'],
          ellipsis: true,
          sorter: orderBy(field, language),
        }),
      ),
    [t, language, isPhone],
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
        minWidth={isPhone ? undefined : LEAST_WIDTH}
        styles={STYLES}
      />
    </Div>
  )
})
