/*
 * Lists the discovered devices in a virtual table with sortable columns. A constant describes the
 * columns; the component turns it into table configuration, adding translated titles, sorters for
 * the user's language and the status icon.
 */
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { SimpleVirtualTable } from '@/design/components/virtual-table/SimpleVirtualTable'
import { Div } from '@/design/foundation/styling/primitives'
import type { TableColumnConfig } from '@/design/foundation/table/tableTypes'
import { getLanguageCode } from '@/lib/languages'
import { compareLocaleInsensitive } from '@/lib/text'
import { useAuth } from '@/runtime/session/AuthProvider'
import type { DiscoveryTableRow } from '@/unit/layout/layoutRow'
import { FillingFrame } from '../cells/FillingFrame'
import { DeviceStatusIcon } from './DeviceStatusIcon'

/**
 * Row field, title key and width. The widths add up to 100%, so widening one column means
 * narrowing another.
 */
const COLUMNS = [
  ['status', 't42', '9%'],
  ['name', 't76', '18%'],
  ['address', 't57', '10%'],
  ['model', 't355', '12%'],
  ['type', 't34', '14%'],
  ['code', 't500', '14%'],
  ['version', 't311', '10%'],
  ['deviceBus', 't514', '13%'],
] as const

export function DiscoveryTable({ rows, isHvac }: { rows: DiscoveryTableRow[]; isHvac: boolean }) {
  const { t } = useTranslation()
  const locale = getLanguageCode(useAuth().user?.fullLanguage)
  const lastIndex = rows.length - 1

  const columns = useMemo(() => {
    // HVAC layouts go without the type column, which leaves widths adding up to 86%.
    const shown = COLUMNS.filter(([field]) => !isHvac || field !== 'type')
    return shown.map(([field, title, width]): TableColumnConfig<DiscoveryTableRow> => {
      // A missing value sorts as empty text. The status column is compared the same way, by its
      // value and not by its icon.
      const sorter = (a: DiscoveryTableRow, b: DiscoveryTableRow) =>
        compareLocaleInsensitive(a[field] ?? '', b[field] ?? '', locale)
      const column = { title: t(title), width, sorter }
      if (field !== 'status') return { ...column, dataIndex: field, ellipsis: true }
      return {
        ...column,
        dataIndex: field,
        // The last row puts its tooltip to the right instead of below. With 20 rows `lastIndex` is
        // 19, and it is a dependency of the memo because this closure would otherwise keep an old
        // value.
        render: (status, _row, index) => (
          <DeviceStatusIcon status={status} isLastRow={index === lastIndex} />
        ),
      }
    })
  }, [isHvac, lastIndex, locale, t])

  return (
    <Div display="flex" flexDirection="column" height="100%">
      <FillingFrame minWidth={1050}>
        <SimpleVirtualTable
          testId="discovery-table"
          rowKey="deviceId"
          columns={columns}
          dataSource={rows}
        />
      </FillingFrame>
    </Div>
  )
}
