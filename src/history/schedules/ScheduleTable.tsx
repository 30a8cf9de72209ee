/*
 * Lists schedules in a table whose columns depend on the kind of schedule. SCHEDULE_COLUMNS
 * supplies keys and titles, and getCellText supplies the text for display and sorting alike. The
 * table is memoized and draws all rows without pages.
 */
import { memo } from 'react'
import { useTranslation } from 'react-i18next'
import { Table } from '@/design/foundation/table/Table'
import { darken } from '@/design/foundation/theme/colors'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { compareLocaleInsensitive } from '@/lib/text'
import { getCellText, SCHEDULE_COLUMNS } from '@/unit/schedules/scheduleColumns'
import type { ScheduleColumnSet } from '@/unit/schedules/scheduleKinds'
import type { ScheduleRow } from '@/unit/schedules/scheduleRows'

interface ScheduleTableProps {
  rows: ScheduleRow[]
  columns: ScheduleColumnSet
}

export const ScheduleTable = memo(function ScheduleTable({ rows, columns }: ScheduleTableProps) {
  const { t } = useTranslation()
  const theme = useTheme()
  const { palette } = theme
  const { xxs, sm } = spacingPx(theme)

  // The position is part of the row key, so rows that share an id still get different keys. White
  // space is preserved in the cells, so line breaks in a text show as separate lines.
  return (
    <Table<ScheduleRow>
      testId="schedules-table"
      dataSource={rows}
      rowKey={({ id }, position) => `${id}-${position}`}
      pagination={false}
      columns={SCHEDULE_COLUMNS[columns].map(([key, title]) => ({
        key,
        title: t(title),
        width: '8%',
        // The first argument is ignored, as the text is made from the whole row.
        render: (_: undefined, row: ScheduleRow) => getCellText(row, key),
        sorter: getSorter(columns, key),
      }))}
      styles={{
        root: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 },
        th: { position: 'sticky', top: 0, bg: darken(palette.common.bg, 0.015) },
        td: {
          py: xxs,
          px: sm,
          bg: 'none',
          borderRight: `1px solid ${palette.grey[20]}`,
          whiteSpace: 'pre',
          verticalAlign: 'top',
        },
      }}
    />
  )
})

/**
 * Gives the comparison for one column, or undefined for a column that cannot be sorted.
 */
function getSorter(columns: ScheduleColumnSet, key: keyof ScheduleRow) {
  // Opening and closing times are not sortable in the store's table, but the same keys remain
  // sortable in other column sets.
  if (columns === 'store' && (key === 'open' || key === 'close')) return undefined
  // The column of cases is ordered by the name of the schedule, not by the cases it displays.
  const field = key === 'cases' ? 'name' : key
  return (a: ScheduleRow, b: ScheduleRow) =>
    compareLocaleInsensitive(getCellText(a, field), getCellText(b, field))
}
