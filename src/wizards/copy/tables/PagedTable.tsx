import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { ConfigurationPageSelect } from '@/configuration/list/selectors'
import { SearchInput } from '@/design/components/fields/SearchInput'
import { Div } from '@/design/foundation/styling/primitives'
import { StepTable, type StepTableIds, type StepTableProps } from './StepTable'
import type { PagedList } from './usePagedList'

export interface PagedTableIds extends StepTableIds {
  search: string
  pageSelect: string
}

interface PagedTableProps<Row> extends Pick<StepTableProps<Row>, 'columns'> {
  list: PagedList
  /** Those of `list` that are shown; none while it has nothing to show. */
  rows: readonly Row[] | undefined
  /** A message key. */
  placeholder: string
  testIds: PagedTableIds
  /** Also for a list of which the unit names no number of pages. */
  showsSinglePage?: boolean
  children?: ReactNode
}

/** A table under its search box and page selector. The children stand before the search box. */
export function PagedTable<Row extends object>(props: PagedTableProps<Row>) {
  const { list, rows, columns, testIds, showsSinglePage = true, children } = props
  const { t } = useTranslation()
  const placeholder = t(props.placeholder)
  const hasSelector = list.search === undefined && (showsSinglePage || list.pageCount > 0)

  return (
    <>
      <Div display="flex" flexWrap="wrap" alignItems="center" style={{ gap: '8px 16px' }} mb="8px">
        {children}
        <Div flex="1 1 180px">
          <SearchInput
            testId={testIds.search}
            aria-label={placeholder}
            placeholder={placeholder}
            value={list.search ?? ''}
            onChange={(event) => list.setSearch(event.target.value)}
          />
        </Div>
        {hasSelector && (
          <Div testId={testIds.pageSelect} display="flex" width={120}>
            <ConfigurationPageSelect
              isFullWidth
              multipage={String(list.pageCount || 1)}
              selectedPage={list.page}
              onPageChange={list.choosePage}
            />
          </Div>
        )}
      </Div>
      <StepTable
        // Another page or search starts at its top, and takes over no open menu.
        key={list.search === undefined ? list.page : 'search'}
        testIds={testIds}
        poll={{ ...list.poll, data: rows }}
        columns={columns}
        emptyText="t3402"
        failedText={list.failedText}
      />
    </>
  )
}
