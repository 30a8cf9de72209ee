import type { ComponentProps, ElementType, ReactNode, RefObject } from 'react'
import type { PaginationProps } from '../pagination/Pagination'
import type { StyleProps } from '../styling/styleProps'
import type { SizeClass } from '../theme/theme'

export type RowKey = string | number
export type RowKeySource<Row> = string | ((record: Row, index: number) => RowKey | undefined)
export type SortOrder = 'ascend' | 'descend'

/**
 * `render` is given the value of the field that `dataIndex` names, with that field's type.
 * `Missing` is `undefined` in a table that draws rows before their records have been loaded.
 */
export type TableColumnConfig<Row, Missing = never> = ColumnSettings<Row> & {
  children?: readonly TableColumnConfig<Row, Missing>[]
} & (
    | {
        [Field in keyof Row & string]: {
          dataIndex: Field
          render?: CellRenderer<Row[Field] | Missing, Row | Missing>
        }
      }[keyof Row & string]
    | { dataIndex?: 'expander'; render?: CellRenderer<undefined, Row | Missing> }
  )

/** A column as the tables themselves read it, whatever its field. */
export interface AnyColumn<Row> extends ColumnSettings<Row> {
  dataIndex?: string
  render?(value: unknown, record: Row | undefined, index: number): ReactNode
  children?: readonly AnyColumn<Row>[]
}

type CellRenderer<Value, Row> = (value: Value, record: Row, index: number) => ReactNode

interface ColumnSettings<Row> {
  /** By default `dataIndex`, else the column's position. */
  key?: RowKey
  title?: ReactNode
  width?: number | string
  fixed?: 'left' | boolean
  ellipsis?: boolean
  className?: string
  sorter?: (a: Row, b: Row) => number
  /** The mere presence of this field on any column leaves the sorting to the owner. */
  sortOrder?: SortOrder | '' | null
  defaultSortOrder?: SortOrder
  sortDirections?: readonly SortOrder[]
  onHeaderCell?: (column: AnyColumn<Row>) => HeaderCellProps
  columnBreakpoints?: readonly SizeClass[]
  titleBreakpoints?: readonly SizeClass[]
}

export type HeaderCellProps = Omit<ComponentProps<'th'>, keyof StyleProps> &
  StyleProps & { isResizable?: boolean }

export type BodyRowProps = Omit<ComponentProps<'tr'>, 'children'> & { testId?: string }

export interface RowCheckboxProps {
  disabled?: boolean
  defaultChecked?: boolean
  /** Wins over the table's own selection. */
  checked?: boolean
  indeterminate?: boolean
  name?: string
  testId?: string
}

export interface RowSelectionConfig<Row> {
  type?: 'radio' | 'checkbox'
  /** The mere presence of this field leaves the selection to the owner. */
  selectedRowKeys?: readonly RowKey[]
  // Methods, so that an owner whose keys are all texts may declare them so.
  onChange?(keys: RowKey[], selectedRows: Row[]): void
  onSelect?(record: Row, ticked: boolean, selectedRows: Row[], event: Event): void
  onSelectMultiple?(ticked: boolean, selectedRows: Row[], changedRows: Row[]): void
  onSelectAll?(ticked: boolean, selectedRows: Row[], changedRows: Row[]): void
  getCheckboxProps?: (record: Row) => RowCheckboxProps
  columnWidth?: number | string
  columnTitle?: ReactNode
  fixed?: 'left' | boolean
}

export type PagingRecord = Omit<PaginationProps, 'onChange'>

/** Empty while nothing is sorted. */
export interface SorterRecord<Row> {
  column?: AnyColumn<Row>
  order?: SortOrder
  field?: string
  columnKey?: RowKey
}

export interface TableComponents<Row> {
  table?: ElementType
  header?: { wrapper?: ElementType; row?: ElementType; cell?: ElementType }
  body?: { wrapper?: ElementType } | ((rows: readonly Row[], tools: BodyTools) => ReactNode)
}

/** What a body that draws itself needs to keep in step with the header. */
export interface BodyTools {
  /** The key of each of the rows. */
  rowKeys: readonly RowKey[]
  scrollbarSize: number
  /** The table sets `scrollLeft` of this when its header is moved. */
  ref: RefObject<{ scrollLeft: number } | null>
  onScroll: (position: { scrollLeft: number }) => void
}
