/*
 * Turns the items of a list into audit trail rows and shows them in a virtual table with four
 * translated columns. Both rows and columns are memoised, so a render with the same list and
 * language hands the table the same arrays.
 */
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { ContentEmpty } from '@/design/components/page-state/ContentEmpty'
import { VirtualTable } from '@/design/components/virtual-table/VirtualTable'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { type AuditTrailRow, toAuditTrailRow } from '@/unit/menus/auditTrail'
import type { ConfigurationItem } from '@/unit/menus/listItem'

/**
 * The titles are translation keys, resolved in the component. The fixed widths add up to 440, so
 * at the least width of 760 about 320 remain for eventInfo, which has none of its own.
 */
const COLUMNS = [
  { title: 't3183', dataIndex: 'eventId', width: 130 },
  { title: 't3184', dataIndex: 'eventTime', width: 180 },
  { title: 't3185', dataIndex: 'eventRole', width: 130 },
  { title: 't3186', dataIndex: 'eventInfo' },
] as const

/** Narrower than this, the details could not be read: the table scrolls sideways instead. */
const LEAST_WIDTH = 760

/**
 * The position keeps keys apart where two rows carry the same eventId.
 */
const rowKey = ({ eventId }: AuditTrailRow, position: number) => `${eventId}-${position}`

export function AuditTrailTable({ list }: { list: readonly ConfigurationItem[] }) {
  const { t } = useTranslation()
  const { sm } = spacingPx(useTheme())
  const rows = useMemo(() => list.map(toAuditTrailRow), [list])
  const columns = useMemo(
    () => COLUMNS.map((column) => ({ ...column, title: t(column.title), ellipsis: true })),
    [t],
  )
  return (
    <Div testId="audit-trail-content" height="100%" boxSizing="border-box" p={sm}>
      <VirtualTable
        testId="configurationItem-contentList-tableVirtualizedInfinite"
        {...{ columns, rowKey }}
        dataSource={rows}
        totalCount={rows.length}
        overscanRowCount={8}
        minWidth={LEAST_WIDTH}
        emptyPlaceholder={<ContentEmpty title={t('t33')} />}
      />
    </Div>
  )
}
