import type { Column } from './columns'
import type { SorterRecord, SortOrder } from './tableTypes'

export interface Sort {
  columnId: string
  order: SortOrder
}

export const DEFAULT_SORT_DIRECTIONS: readonly SortOrder[] = ['ascend', 'descend']

export function isSortControlled<Row>(columns: readonly Column<Row>[]) {
  return columns.some((column) => 'sortOrder' in column)
}

/** The sort that the first column with an order in this field asks for. */
export function sortFromColumns<Row>(
  columns: readonly Column<Row>[],
  field: 'sortOrder' | 'defaultSortOrder',
): Sort | undefined {
  for (const { id, [field]: order } of columns) if (order) return { columnId: id, order }
}

/** The sort after a click on a heading: its directions one after another, then none. */
export function nextSort<Row>(
  sort: Sort | undefined,
  column: Column<Row>,
  tableDirections: readonly SortOrder[],
): Sort | undefined {
  const directions = column.sortDirections ?? tableDirections
  const order = directions[sort?.columnId === column.id ? directions.indexOf(sort.order) + 1 : 0]
  return order && { columnId: column.id, order }
}

export function sorterRecord<Row>(
  columns: readonly Column<Row>[],
  sort: Sort | undefined,
): SorterRecord<Row> {
  const column = columns.find(({ id }) => id === sort?.columnId)
  if (!column || !sort) return {}
  return { column, order: sort.order, field: column.dataIndex, columnKey: column.key }
}
