/*
 * Joins the ordinary `Table`, which keeps the header, sorting and selection, to a body that draws
 * only the rows near the view. The width of the table is settled first, from `scroll` or by
 * measuring the parent; it decides the breakpoint, and with it the columns that header and rows
 * share. `Table` then calls `body` with its rows, and `VirtualBody` calls back for the height and
 * content of single rows by index. Indexes run up to `totalCount`, so any of them may lack a
 * record. Open rows are held here by index.
 */
import { type ElementType, type ReactNode, useCallback, useState } from 'react'
import { LoadingOverlay } from '../../foundation/feedback/LoadingOverlay'
import { useDimensions } from '../../foundation/hooks/useDimensions'
import { breakpointForWidth } from '../../foundation/layout/breakpointForWidth'
import { Div } from '../../foundation/styling/primitives'
import { SELECTION_COLUMN } from '../../foundation/table/columns'
import { Table, type TableProps } from '../../foundation/table/Table'
import { getScrollbarSize } from '../../foundation/table/TableLayout'
import type {
  BodyTools,
  PagingRecord,
  SorterRecord,
  TableColumnConfig,
} from '../../foundation/table/tableTypes'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'
import { shareWidths } from './columnWidths'
import { layOutColumns } from './gridColumns'
import { Expander, Expansion, SelectionControl } from './rowControls'
import { type InfiniteLoading, useInfiniteLoading } from './useInfiniteLoading'
import { useVirtualSelection, type VirtualSelectionConfig } from './useVirtualSelection'
import { type SharedTableProps, VirtualBody, type VirtualBodyProps } from './VirtualBody'
import { type CellProps, VirtualRow } from './VirtualRow'

export interface VirtualTableProps<Row>
  extends SharedTableProps<Row>,
    InfiniteLoading,
    Pick<TableProps<Row>, 'loading' | 'emptyPlaceholder' | 'disableHeaderCheckBox'>,
    Pick<VirtualBodyProps, 'scrollTo' | 'onScroll'> {
  /**
   * `render` is also called for rows that are not loaded yet. Keep the callbacks the same between
   * drawings, or every row is drawn again. The `dataIndex` "expander" places the expand toggles.
   */
  columns: readonly TableColumnConfig<Row, undefined>[]
  /** The width of the table and the height of its body. By default it fills its parent. */
  scroll?: { x: number; y: number }
  /** In a narrower parent the table scrolls sideways. */
  minWidth?: number
  overscanRowCount?: number
  /**
   * The height of a closed row with its bottom line. It takes precedence over the defaults for
   * loaded and unloaded rows alike.
   */
  getRowHeight?: (index: number) => number
  /** For rows that are not loaded yet, unless `getRowHeight` knows better. */
  estimatedRowHeight?: number
  expandedRowRender?: (record: Row) => ReactNode
  /**
   * The height of the whole open row, its ordinary part included, not of the added content alone.
   */
  getExpandedRowHeight?: (index: number, record: Row) => number
  rowAs?: ElementType
  /**
   * Called only for loaded rows, and anew each time a row is drawn.
   */
  rowPropsGetter?: (record: Row) => CellProps
  rowSelection?: VirtualSelectionConfig<Row>
  onChange?: (
    paging: PagingRecord,
    filters: Record<string, never>,
    sorter: SorterRecord<Row>,
  ) => void
}

const ROW_HEIGHT = 42
const EXPANDED_ROW_HEIGHT = 200
const SELECTION_WIDTH = 40

/** A table for long lists that are loaded range by range as the user scrolls. */
export function VirtualTable<Row extends object>(props: VirtualTableProps<Row>) {
  // The loading options are taken out here so that they do not reach `Table` with `tableProps`;
  // `useInfiniteLoading` reads them from `props` itself.
  const {
    columns,
    dataSource = NO_ROWS,
    rowKey = 'key',
    totalCount,
    scroll,
    minWidth = 0,
    loading,
    emptyPlaceholder,
    hasNextPage,
    isNextPageLoading,
    onLoadNextPage,
    minimumBatchSize,
    overscanRowCount = 15,
    getRowHeight,
    estimatedRowHeight = ROW_HEIGHT,
    expandedRowRender,
    getExpandedRowHeight,
    rowAs,
    rowPropsGetter,
    rowSelection,
    scrollTo,
    onScroll,
    onChange,
    styles,
    ...tableProps
  } = props
  const theme = useTheme()
  const { xs, sm } = spacingPx(theme)
  const onRowsDrawn = useInfiniteLoading(props, dataSource.length)
  const { tableSelection, onStoreCreated } = useVirtualSelection(rowSelection, dataSource, rowKey)
  // Positions in the current order, not keys, so they mean nothing once the rows are reordered.
  const [expandedRows, setExpandedRows] = useState<readonly number[]>([])
  // The updater form needs no dependencies, so the function stays the same and does not make the
  // expanders of unchanged rows differ.
  const toggleRow = useCallback((index: number) => {
    setExpandedRows((rows) =>
      rows.includes(index) ? rows.filter((row) => row !== index) : [...rows, index],
    )
  }, [])

  // A given `scroll.x` wins over the measurement. Otherwise a parent of 500 pixels with a
  // `minWidth` of 600 gives 600, while an unmeasured room stays 0 or undefined instead of being
  // raised to the minimum.
  const { ref, width: room } = useDimensions()
  // Nothing is drawn before the first measurement, or the columns would jump.
  const width = scroll?.x ?? (room && Math.max(room, minWidth))
  const breakpoint = breakpointForWidth(width, theme)
  const selectionColumn = {
    key: SELECTION_COLUMN,
    width: rowSelection?.columnWidth ?? SELECTION_WIDTH,
  }
  // The scrollbar's width is kept out of the shared room. With a width of 1000 and a scrollbar of
  // 15, the room is 985: a selection column of 40 and one of 20% (197) leave 748 for the columns
  // without a width.
  const { headerColumns, gridColumns } = layOutColumns<Row, undefined>(
    rowSelection ? [selectionColumn, ...columns] : columns,
    breakpoint,
    (widths) => shareWidths(widths, width - getScrollbarSize()),
    getScrollbarSize() + 1,
  )
  const expanderId = gridColumns.find(({ dataIndex }) => dataIndex === 'expander')?.id

  // `rows` comes from `Table` in the order to be shown, so records must be looked up here and not
  // in `dataSource`.
  function body(rows: readonly Row[], table: BodyTools) {
    // Asks for `totalCount`, not for loaded rows: a list of which nothing has arrived yet still
    // draws its rows. The message sits in a row and a cell because the table role around it
    // expects them.
    if (loading || !totalCount) {
      return (
        <Div role="row" height="100%">
          <Div role="cell" position="relative" height="100%">
            {loading ? <LoadingOverlay height="100%" /> : emptyPlaceholder}
          </Div>
        </Div>
      )
    }

    const bandHeight = (index: number) =>
      getRowHeight?.(index) ?? (index < rows.length ? ROW_HEIGHT : estimatedRowHeight)
    // Undefined when the row is closed or has no record, so an open position past the loaded rows
    // counts as closed, both in height and in content.
    const expandedRecord = (index: number) =>
      expandedRows.includes(index) ? rows[index] : undefined

    function fullHeight(index: number) {
      const record = expandedRecord(index)
      if (!record) return bandHeight(index)
      return getExpandedRowHeight?.(index, record) ?? EXPANDED_ROW_HEIGHT
    }

    function renderRow(index: number) {
      const record = rows[index]
      const isExpanded = expandedRecord(index) !== undefined
      // Leaves out the one pixel line at the bottom of the row: 41 of the usual 42.
      const height = bandHeight(index) - 1
      const controls: Record<string, ReactNode> = {}
      if (rowSelection) {
        // There is no record to ask about, so the callback gets `undefined` and must cope with it.
        const unloadedProps = record ? undefined : rowSelection.getCheckboxProps?.(undefined)
        controls[SELECTION_COLUMN] = (
          <SelectionControl rowKey={table.rowKeys[index]} {...{ unloadedProps, height }} />
        )
      }
      // Without an "expander" column there is no id, and no toggle is made.
      if (expanderId) {
        controls[expanderId] = (
          <Expander {...{ index, isExpanded, height }} isLoaded={!!record} onToggle={toggleRow} />
        )
      }
      // The row's background fills the full height, so centred cells of an open row of 200 pixels
      // would slide to its middle, over the expanded content that starts at 42. They are held at
      // the top instead.
      const alignment = isExpanded
        ? { alignItems: 'flex-start', pt: '13px' }
        : { alignItems: 'center', pt: xs }
      return (
        <>
          <VirtualRow
            {...{ record, controls }}
            // A link that leads nowhere would be a trap.
            rowAs={record && rowAs}
            columns={gridColumns}
            cellLook={{ pb: xs, pl: xs, pr: [xs, sm], ...alignment }}
            cellProps={record && rowPropsGetter?.(record)}
          />
          {isExpanded && record && expandedRowRender && (
            <Expansion style={{ top: bandHeight(index) }}>{expandedRowRender(record)}</Expansion>
          )}
        </>
      )
    }

    // Counts unloaded rows too, so the scroll range has its full length from the start.
    return (
      <VirtualBody
        {...{ table, renderRow, scrollTo, onScroll, onRowsDrawn }}
        rowCount={totalCount}
        overscan={overscanRowCount}
        getRowHeight={fullHeight}
      />
    )
  }

  // The outer element is there even while the width is 0, because it is what gets measured;
  // without it the table would never appear. The row count adds one for the header.
  return (
    <div ref={ref} style={{ height: '100%' }}>
      {width > 0 && (
        <Table
          {...tableProps}
          {...{ dataSource, rowKey, loading, onStoreCreated, minWidth }}
          aria-rowcount={totalCount + 1}
          columns={headerColumns}
          columnBreakpoint={breakpoint}
          rowSelection={tableSelection && { ...tableSelection, columnWidth: gridColumns[0]?.width }}
          pagination={false}
          components={{ body }}
          scroll={scroll && { y: scroll.y }}
          style={{ width: scroll?.x, ...tableProps.style }}
          styles={{ ...styles, th: { pl: xs, ...styles?.th } }}
          onChange={(paging, sorter) => {
            onChange?.(paging, {}, sorter)
            // After a sort, the open positions would belong to other records, so all rows are
            // closed.
            setExpandedRows([])
          }}
        />
      )}
    </div>
  )
}

/**
 * One shared array, so that a missing `dataSource` is the same value in each drawing.
 */
const NO_ROWS: readonly never[] = []
