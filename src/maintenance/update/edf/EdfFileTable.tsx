import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { SearchInput } from '@/design/components/fields/SearchInput'
import { ContentEmpty } from '@/design/components/page-state/ContentEmpty'
import { VirtualTable } from '@/design/components/virtual-table/VirtualTable'
import { Div } from '@/design/foundation/styling/primitives'
import type { TableColumnConfig } from '@/design/foundation/table/tableTypes'
import { useFuzzySearch } from '@/runtime/hooks/useFuzzySearch'
import type { EdfFileRow } from '@/unit/updates/edfFileLists'

interface EdfFileTableProps {
  rows: EdfFileRow[]
  /** Also those that a search hides. */
  chosen: readonly string[]
  onChoose: (names: string[]) => void
  /** Draws nothing, but keeps the search. */
  hide: boolean
  testIds: { search: string; table: string }
}

/** Below this the dates could not be compared; a phone scrolls sideways instead. */
const MIN_WIDTH = 640

export function EdfFileTable({ rows, chosen, onChoose, hide, testIds }: EdfFileTableProps) {
  const { t } = useTranslation()
  const { data, searchValue, onSearchInputChange } = useFuzzySearch(rows, ['filename'])
  const columns = useMemo<TableColumnConfig<EdfFileRow, undefined>[]>(
    () => [
      { title: t('t76'), dataIndex: 'filename', ellipsis: true },
      { title: t('t3161'), dataIndex: 'sizeInstalled', width: 120 },
      { title: t('t3162'), dataIndex: 'sizeUpdate', width: 106 },
      { title: t('t3163'), dataIndex: 'dateInstalled', width: '20%', ellipsis: true },
      { title: t('t3164'), dataIndex: 'dateUpdate', width: '20%', ellipsis: true },
    ],
    [t],
  )
  if (hide) return null

  return (
    <>
      <SearchInput
        testId={testIds.search}
        aria-label={t('t594')}
        placeholder={t('t594')}
        value={searchValue}
        onChange={onSearchInputChange}
      />
      <Div position="relative" flex="1" minHeight={240}>
        <Div position="absolute" size="100%">
          <VirtualTable
            testId={testIds.table}
            rowKey="filename"
            columns={columns}
            dataSource={data}
            totalCount={data.length}
            minWidth={MIN_WIDTH}
            getRowHeight={getRowHeight}
            overscanRowCount={6}
            emptyPlaceholder={<ContentEmpty message={t('t3341')} />}
            rowSelection={{ selectedRowKeys: chosen, onChange: onChoose, getCheckboxProps }}
          />
        </Div>
      </Div>
    </>
  )
}

function getRowHeight() {
  return 30
}

function getCheckboxProps(row: EdfFileRow | undefined) {
  return { disabled: !row?.dateUpdate }
}
