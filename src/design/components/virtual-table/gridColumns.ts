import {
  type Column,
  identifyColumns,
  isShownAt,
  leafColumns,
} from '../../foundation/table/columns'
import type { AnyColumn, TableColumnConfig } from '../../foundation/table/tableTypes'
import type { SizeClass } from '../../foundation/theme/theme'

/** No more than a row needs, so that a change of a title or a sorter redraws no row. */
export type GridColumn<Row> = Pick<
  Column<Row>,
  'id' | 'dataIndex' | 'render' | 'ellipsis' | 'className'
> & {
  width: number
}

/** The same columns in pixels, once for the table's header and once for the rows. */
export function layOutColumns<Row, Missing>(
  configs: readonly (TableColumnConfig<Row, Missing> | AnyColumn<Row>)[],
  breakpoint: SizeClass,
  toPixels: (widths: AnyColumn<Row>['width'][]) => number[],
  lastNarrowedBy: number,
) {
  const columns = identifyColumns(configs)
  const leaves = leafColumns(
    columns.filter((column) => isShownAt(column.columnBreakpoints, breakpoint)),
  )
  const pixels = toPixels(leaves.map(({ width }) => width))
  const widths = new Map(leaves.map(({ id }, position) => [id, pixels[position]]))

  // Hidden columns stay in the header's list, where they may still decide the order of the rows.
  // The rows can neither hold a column in place nor follow a dragged width.
  const forHeader = (column: Column<Row>): Column<Row> => ({
    ...column,
    width: widths.get(column.id),
    fixed: false,
    onHeaderCell: (own) => ({ ...column.onHeaderCell?.(own), isResizable: false }),
    children: column.children?.map(forHeader),
  })

  return {
    headerColumns: columns.map(forHeader) as TableColumnConfig<Row>[],
    gridColumns: leaves.map(
      ({ id, dataIndex, render, ellipsis, className }, position): GridColumn<Row> => {
        const narrowing = position === leaves.length - 1 ? lastNarrowedBy : 0
        const width = Math.max(0, (widths.get(id) ?? 0) - narrowing)
        return { id, dataIndex, render, ellipsis, className, width }
      },
    ),
  }
}
