import { isValidElement, type ReactNode } from 'react'
import type { SizeClass } from '../theme/theme'
import { fieldOf, uniqueIds } from './records'
import type { AnyColumn, RowKey, TableColumnConfig } from './tableTypes'

export const SELECTION_COLUMN = 'selection-column'
export const EXPAND_COLUMN = 'expand-column'

export interface Column<Row> extends AnyColumn<Row> {
  key: RowKey
  /** Unlike `key`, never shared by two columns that show the same field. */
  id: string
  children?: readonly Column<Row>[]
}

export interface HeadingCell<Row> {
  column: Column<Row>
  /** Position of the first of the body's columns under this heading. */
  start: number
  colSpan: number
  rowSpan: number
}

export function identifyColumns<Row, Missing>(
  configs: readonly (TableColumnConfig<Row, Missing> | AnyColumn<Row>)[],
  idPrefix = '',
): Column<Row>[] {
  const columns = configs as readonly AnyColumn<Row>[]
  const keys = columns.map((column, position) => column.key ?? column.dataIndex ?? position)
  const ids = uniqueIds(keys)
  return columns.map((column, position) => {
    const id = idPrefix + ids[position]
    const children = column.children?.length
      ? identifyColumns(column.children, `${id}/`)
      : undefined
    return { ...column, key: keys[position] ?? position, id, children }
  })
}

export function isShownAt(breakpoints: readonly SizeClass[] | undefined, breakpoint: SizeClass) {
  return !breakpoints?.length || breakpoints.includes(breakpoint)
}

/** Group headings and their columns, depth first. */
export function allColumns<Row>(columns: readonly Column<Row>[]): Column<Row>[] {
  return columns.flatMap((column) => [column, ...allColumns(column.children ?? [])])
}

/** The columns that have cells. Those of a fixed group are fixed. */
export function leafColumns<Row>(columns: readonly Column<Row>[]): Column<Row>[] {
  return columns.flatMap((column) =>
    column.children
      ? leafColumns(column.children).map((leaf) => ({ fixed: column.fixed, ...leaf }))
      : [column],
  )
}

/** One list of cells per line of the header. */
export function headingRows<Row>(columns: readonly Column<Row>[]): HeadingCell<Row>[][] {
  const rows = Array.from({ length: depthOf(columns) }, (): HeadingCell<Row>[] => [])
  const place = (siblings: readonly Column<Row>[], level: number, first: number) => {
    let start = first
    for (const column of siblings) {
      const colSpan = leafColumns([column]).length
      const rowSpan = column.children ? 1 : rows.length - level
      rows[level]?.push({ column, start, colSpan, rowSpan })
      place(column.children ?? [], level + 1, start)
      start += colSpan
    }
  }
  place(columns, 0, 0)
  return rows
}

export function cellContent<Row>(
  column: Pick<AnyColumn<Row>, 'dataIndex' | 'render'>,
  record: Row | undefined,
  index: number,
): ReactNode {
  const value = fieldOf(record, column.dataIndex)
  if (column.render) return column.render(value, record, index)
  // A field that a unit sent as a record, where a text was expected, must not crash the screen.
  const isDrawable = [value]
    .flat()
    .every((part) => typeof part !== 'object' || isValidElement(part))
  return isDrawable ? (value as ReactNode) : null
}

function depthOf<Row>(columns: readonly Column<Row>[]): number {
  return Math.max(0, ...columns.map((column) => 1 + depthOf(column.children ?? [])))
}
