/*
 * Holds the sort of a table, unless a column carries `sortOrder`, in which case the columns decide
 * and a click is only reported back to the caller.
 */
import { useState } from 'react'
import { allColumns, type Column } from './columns'
import { isSortControlled, nextSort, sorterRecord, sortFromColumns } from './sorting'
import type { SortOrder } from './tableTypes'

export function useSorting<Row>(topColumns: Column<Row>[], directions: readonly SortOrder[]) {
  const columns = allColumns(topColumns)
  // The default is read at the first render only; columns that change later do not bring their
  // defaults back.
  const [ownSort, setOwnSort] = useState(() => sortFromColumns(columns, 'defaultSortOrder'))
  const isControlled = isSortControlled(columns)
  const sort = isControlled ? sortFromColumns(columns, 'sortOrder') : ownSort

  return {
    sort,
    sorter: sorterRecord(columns, sort),
    /** Returns what the click asks for, also where it is for the owner to grant it. */
    toggleSortOrder(column: Column<Row>) {
      const next = nextSort(sort, column, directions)
      if (!isControlled) setOwnSort(next)
      return sorterRecord(columns, next)
    },
  }
}
