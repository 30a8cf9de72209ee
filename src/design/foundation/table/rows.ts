import { clampPage } from '../pagination/pageList'
import { childrenOf, getRecordValue } from './records'
import type { RowKey, RowKeySource, SortOrder } from './tableTypes'

export interface KeyedRow<Row> {
  record: Row
  key: RowKey
  children?: readonly KeyedRow<Row>[]
}

/** Keys are taken before sorting and paging, so that a key made of an index follows its record. */
export function keyRows<Row>(
  records: readonly Row[],
  rowKey: RowKeySource<Row>,
  childrenKey: string,
): KeyedRow<Row>[] {
  let index = 0
  const keyRow = (record: Row): KeyedRow<Row> => {
    const key = getRecordValue<Row, number, RowKey>(record, index++, rowKey)
    const children = childrenOf(record, childrenKey).map(keyRow)
    return children.length > 0 ? { record, key, children } : { record, key }
  }
  return records.map(keyRow)
}

/** Sorts every level in a copy; equal records keep their order in both directions. */
export function sortRows<Row>(
  rows: readonly KeyedRow<Row>[],
  sorter: ((a: Row, b: Row) => number) | undefined,
  order: SortOrder | undefined,
): readonly KeyedRow<Row>[] {
  if (!sorter || !order) return rows
  const sign = order === 'descend' ? -1 : 1
  return rows
    .toSorted((a, b) => sign * sorter(a.record, b.record))
    .map((row) =>
      row.children ? { ...row, children: sortRows(row.children, sorter, order) } : row,
    )
}

interface Paging {
  current: number
  pageSize: number
  total: number
}

/** The page actually shown: the last one while the chosen page lies beyond the rows. */
export function getMaxCurrent({ current, pageSize, total }: Paging) {
  return clampPage(current, total, pageSize)
}

/** Rows that fit on one page are all shown: their owner may have paged them itself. */
export function getCurrentPageData<Row>(rows: readonly Row[], paging: Paging | undefined) {
  if (!paging || rows.length <= paging.pageSize) return rows
  const end = getMaxCurrent(paging) * paging.pageSize
  return rows.slice(end - paging.pageSize, end)
}
