/*
 * Draws records as a table with optional sorting, paging, selection, expansion and column
 * resizing. On each render the columns are identified, narrowed to those shown at the size class
 * and joined by the selection and expand columns, while the records are keyed, sorted and only
 * then cut to the current page. Both meet in `TableLayout`, which gets a header and either the
 * standard rows or the owner's own drawing function. Dragged widths and expanded keys are held
 * here; sort, page and selection come from hooks, and the owner hears of changes through
 * callbacks.
 */
import {
  type AriaAttributes,
  type CSSProperties,
  type ReactNode,
  useMemo,
  useRef,
  useState,
} from 'react'
import { LoadingOverlay } from '../feedback/LoadingOverlay'
import { useWindowBreakpoint } from '../layout/useWindowBreakpoint'
import { Pagination, type PaginationProps } from '../pagination/Pagination'
import { Div } from '../styling/primitives'
import type { PartStyles } from '../styling/styleProps'
import type { SizeClass } from '../theme/theme'
import { withAddedColumns } from './addedColumns'
import { identifyColumns, isShownAt, leafColumns } from './columns'
import { RowSelectionContext, useRowSelection, useTableStore } from './rowSelection'
import { getCurrentPageData, getMaxCurrent, keyRows, sortRows } from './rows'
import { DEFAULT_SORT_DIRECTIONS } from './sorting'
import { columnsFromElements } from './TableColumn'
import { TableHeader } from './TableHeader'
import { TableLayout, type TableScroll } from './TableLayout'
import { TableRows } from './TableRows'
import {
  PAGING_BAR_HEIGHT,
  PagingBar,
  TableBodyCell,
  TableBodyRow,
  TableRoot,
  tableClasses,
} from './tableParts'
import type { TableStore } from './tableStore'
import type {
  BodyRowProps,
  PagingRecord,
  RowKey,
  RowKeySource,
  RowSelectionConfig,
  SorterRecord,
  SortOrder,
  TableColumnConfig,
  TableComponents,
} from './tableTypes'
import { useFixedColumns } from './useFixedColumns'
import { usePaging } from './usePaging'
import { useSorting } from './useSorting'

export interface TableProps<Row> extends AriaAttributes {
  /**
   * Goes before `children` whenever it is given, even as an empty list.
   */
  columns?: readonly TableColumnConfig<Row>[]
  /** `TableColumn` elements, in place of `columns`. */
  children?: ReactNode
  dataSource?: readonly Row[]
  /** A record without a value here is known by its index in `dataSource`. */
  rowKey?: RowKeySource<Row>
  childrenColumnName?: string
  pagination?: PaginationProps | false
  rowSelection?: RowSelectionConfig<Row>
  disableHeaderCheckBox?: boolean
  sortDirections?: readonly SortOrder[]
  onChange?: (paging: PagingRecord, sorter: SorterRecord<Row>) => void
  onRow?: (record: Row, index: number) => BodyRowProps
  /**
   * Draws the overlay only while there are no rows to show; rows already there stay, and just
   * `aria-busy` tells of the loading.
   */
  loading?: boolean
  emptyPlaceholder?: ReactNode
  expandedRowRender?: (record: Row, index: number) => ReactNode
  expandRowByClick?: boolean
  /**
   * Read on the first render only; the table then keeps the keys itself.
   */
  defaultExpandedRowKeys?: readonly RowKey[]
  onExpandedRowsChange?: (keys: RowKey[]) => void
  components?: TableComponents<Row>
  scroll?: TableScroll
  minWidth?: number | string
  /** The size class that `columnBreakpoints` are held against; by default the window's. */
  columnBreakpoint?: SizeClass
  onStoreCreated?: (store: TableStore) => void
  styles?: PartStyles<'root' | 'pagination' | 'th' | 'td'>
  className?: string
  style?: CSSProperties
  /** By default the `testId`. */
  id?: string
  testId?: string
}

/** Fills its parent; in a parent without a height of its own it is as high as its rows. */
export function Table<Row extends object>(props: TableProps<Row>) {
  // What is not picked out here lands in `rootProps` and so on `TableRoot`; a new prop of the
  // table has to be named in this list unless it is meant for the root.
  const {
    columns: columnConfigs,
    children,
    dataSource = NO_ROWS,
    rowKey = 'key',
    childrenColumnName = 'children',
    pagination = {},
    rowSelection,
    disableHeaderCheckBox,
    sortDirections = DEFAULT_SORT_DIRECTIONS,
    onChange,
    onRow,
    loading,
    emptyPlaceholder,
    expandedRowRender,
    expandRowByClick,
    defaultExpandedRowKeys = [],
    onExpandedRowsChange,
    components = {},
    scroll,
    minWidth = 'auto',
    columnBreakpoint,
    onStoreCreated,
    styles,
    ...rootProps
  } = props
  const breakpoint = useWindowBreakpoint()
  const [draggedWidths, setDraggedWidths] = useState<Record<string, number>>({})
  const [expandedKeys, setExpandedKeys] = useState(defaultExpandedRowKeys)

  // Ids are given before the filter, so a column with neither `key` nor `dataIndex` keeps its id,
  // drawn from its position, when another one is hidden.
  const ownColumns = identifyColumns(columnConfigs ?? columnsFromElements<Row>(children))
  // Only top-level columns are held against the size class, and a group leaves with all its
  // children. The added columns come after the filter, so it cannot hide them.
  const columns = withAddedColumns(
    ownColumns.filter((column) =>
      isShownAt(column.columnBreakpoints, columnBreakpoint ?? breakpoint),
    ),
    {
      rowSelection,
      disableHeaderCheckBox,
      hasExpandColumn: !!expandedRowRender && !expandRowByClick,
    },
  )
  const leaves = leafColumns(columns)
  const container = useRef<HTMLDivElement>(null)
  const placeCell = useFixedColumns(leaves, container)

  const { sort, sorter, toggleSortOrder } = useSorting(ownColumns, sortDirections)
  const { paging, record: pagingRecord, turnTo } = usePaging(pagination, dataSource.length)
  // A `rowKey` function written inline is new on each render and causes all the records to be
  // keyed again.
  const keyedRows = useMemo(
    () => keyRows(dataSource, rowKey, childrenColumnName),
    [dataSource, rowKey, childrenColumnName],
  )
  // Taken out of the column because `identifyColumns` builds new column objects on each render;
  // the comparer can stay the same and spare a new sort.
  const compare = sorter.column?.sorter
  const allRows = useMemo(
    () => sortRows(keyedRows, compare, sorter.order),
    [keyedRows, compare, sorter.order],
  )
  const rows = getCurrentPageData(allRows, paging)

  const store = useTableStore(rowSelection, dataSource, onStoreCreated)
  const selection = useRowSelection(store, rowSelection, {
    unsorted: keyedRows,
    all: allRows,
    page: rows,
  })

  // `turnTo` comes first because `onChange` needs the record it returns; `pagingRecord` still
  // belongs to the render before the turn.
  function handlePageChange(page: number) {
    const record = turnTo(page)
    store.setState({ selectionDirty: false })
    onChange?.(record, sorter)
  }

  // A list made shorter by the filter held the key, so the row closes; otherwise the key is added.
  // With [1, 2], toggling 2 gives [1], and toggling 3 gives [1, 2, 3]. The owner gets the whole
  // new list.
  function toggleRow(key: RowKey) {
    const others = expandedKeys.filter((expanded) => expanded !== key)
    const keys = others.length < expandedKeys.length ? others : [...others, key]
    setExpandedKeys(keys)
    onExpandedRowsChange?.(keys)
  }

  const { body: ownBody = {} } = components
  const isSplit = typeof ownBody === 'function' || scroll?.y !== undefined
  const Body = (typeof ownBody !== 'function' && ownBody.wrapper) || 'tbody'
  // A body function gets the rows but not this element, so the placeholder and the overlay are
  // then built without being drawn.
  const body = (
    <Body role="rowgroup">
      <TableRows
        {...{ rows, leaves, expandedKeys, expandRowByClick, expandedRowRender, onRow, placeCell }}
        cellStyles={styles?.td}
        onToggleRow={toggleRow}
      />
      {rows.length === 0 && (
        <TableBodyRow className={tableClasses('placeholder')}>
          <TableBodyCell {...styles?.td} colSpan={leaves.length} height={loading && LOADING_HEIGHT}>
            {loading ? <LoadingOverlay height="100%" /> : emptyPlaceholder}
          </TableBodyCell>
        </TableBodyRow>
      )}
    </Body>
  )

  // A dragged width goes before the configured one: 180 held for a column of 120 gives 180. The
  // filler below needs every width to be a number, since a column without one takes the spare room
  // itself.
  const widths = leaves.map(({ id, width }) => ({ id, width: draggedWidths[id] ?? width }))
  // A body that draws itself keeps to the widths exactly, so the header must not stretch them.
  const hasFiller =
    typeof ownBody === 'function' && widths.every(({ width }) => typeof width === 'number')
  const hasPagingBar = paging !== undefined && paging.total > 0

  return (
    <Div position="relative" width="100%" height="100%">
      <TableRoot
        id={props.testId}
        height={hasPagingBar ? `calc(100% - ${PAGING_BAR_HEIGHT}px)` : '100%'}
        // Header and body are then drawn apart, and yet one table to a screen reader.
        role={isSplit ? 'table' : undefined}
        aria-busy={loading}
        {...rootProps}
        {...styles?.root}
      >
        <RowSelectionContext value={selection}>
          <div
            ref={container}
            className={tableClasses(
              'container',
              leaves.some(({ fixed }) => fixed) && 'has-fix-left',
            )}
            style={{ minWidth, ...(typeof ownBody === 'function' && COLUMN) }}
          >
            <TableLayout
              as={components.table ?? 'table'}
              columns={hasFiller ? [...widths, { id: 'filler' }] : widths}
              isRigid={leaves.some(
                (leaf) => leaf.ellipsis || leaf.fixed || leaf.onHeaderCell?.(leaf).isResizable,
              )}
              {...{ isSplit, scroll }}
              header={
                <TableHeader
                  {...{ columns, breakpoint, sort, hasFiller, placeCell }}
                  components={components.header}
                  cellStyles={styles?.th}
                  onSort={(column) => {
                    // `next` is handed on because `sorter` still holds the order from before this
                    // click.
                    const next = toggleSortOrder(column)
                    onChange?.(pagingRecord, next)
                  }}
                  onResize={({ id }, width) =>
                    setDraggedWidths((held) => ({ ...held, [id]: width }))
                  }
                />
              }
              body={
                typeof ownBody === 'function'
                  ? (tools) =>
                      ownBody(
                        rows.map(({ record }) => record),
                        { ...tools, rowKeys: rows.map(({ key }) => key) },
                      )
                  : body
              }
            />
          </div>
        </RowSelectionContext>
      </TableRoot>
      {hasPagingBar && (
        <PagingBar {...styles?.pagination}>
          <Pagination
            {...pagingRecord}
            {...paging}
            current={getMaxCurrent(paging)}
            onChange={handlePageChange}
          />
        </PagingBar>
      )}
    </Div>
  )
}

/**
 * Lets the header keep its height while a body that draws itself takes what is left.
 */
const COLUMN = { display: 'flex', flexDirection: 'column', height: '100%' } as const
/**
 * One list for all renders: a new one each time would change the dependencies of the memo around
 * `keyRows` and key again.
 */
const NO_ROWS: readonly never[] = []
const LOADING_HEIGHT = 100
