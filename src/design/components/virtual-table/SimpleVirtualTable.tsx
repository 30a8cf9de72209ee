import { type ElementType, useCallback, useId } from 'react'
import { useDimensions } from '../../foundation/hooks/useDimensions'
import { useWindowBreakpoint } from '../../foundation/layout/useWindowBreakpoint'
import { Table, type TableProps } from '../../foundation/table/Table'
import { getScrollbarSize } from '../../foundation/table/TableLayout'
import type { BodyTools, TableColumnConfig } from '../../foundation/table/tableTypes'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'
import { splitWidths } from './columnWidths'
import { layOutColumns } from './gridColumns'
import { type SharedTableProps, VirtualBody } from './VirtualBody'
import { type CellProps, VirtualRow } from './VirtualRow'

export interface SimpleVirtualTableProps<Row>
  extends SharedTableProps<Row>,
    Pick<TableProps<Row>, 'onChange'> {
  /** Keep the `render` callbacks the same between drawings, or every row is drawn again. */
  columns: readonly TableColumnConfig<Row>[]
  /** The table's height, with room for titles of two lines. By default it fills its parent. */
  scroll?: { y: number }
  rowHeight?: number
  rowAs?: ElementType
  rowPropsGetter?: (record: Row) => CellProps
}

const HEADER_ROOM = 71.5

/** A table as wide as its parent, for a list that is all there and has rows of one height. */
export function SimpleVirtualTable<Row extends object>({
  columns,
  scroll,
  rowHeight = 42,
  rowAs,
  rowPropsGetter,
  styles,
  ...tableProps
}: SimpleVirtualTableProps<Row>) {
  const { xxs, sm } = spacingPx(useTheme())
  const { ref, width } = useDimensions()
  // The default test id would give all tables of a page the same element id.
  const ownId = useId()
  const getRowHeight = useCallback(() => rowHeight, [rowHeight])

  const breakpoint = useWindowBreakpoint()
  const layOut = (lastNarrowedBy: number) =>
    layOutColumns(columns, breakpoint, (widths) => splitWidths(widths, width), lastNarrowedBy)
  const { headerColumns, gridColumns } = layOut(0)
  const besideScrollbar = layOut(getScrollbarSize() + 1).gridColumns
  const px = [xxs, sm]

  const body = (rows: readonly Row[], table: BodyTools) => (
    <VirtualBody
      {...{ table, getRowHeight }}
      rowCount={rows.length}
      overscan={5}
      renderRow={(index, hasScrollbar) => {
        const record = rows[index]
        return (
          <VirtualRow
            record={record}
            columns={hasScrollbar ? besideScrollbar : gridColumns}
            rowAs={rowAs}
            cellLook={{ alignItems: 'center', py: xxs, px }}
            cellProps={record && rowPropsGetter?.(record)}
          />
        )
      }}
    />
  )

  return (
    <div ref={ref} style={{ height: '100%' }}>
      {width > 0 && (
        <Table
          testId="tableVirtualized-table"
          id={tableProps.testId ?? ownId}
          {...tableProps}
          aria-rowcount={(tableProps.dataSource?.length ?? 0) + 1}
          columns={headerColumns}
          pagination={false}
          components={{ body }}
          scroll={scroll && { y: Math.max(0, scroll.y - HEADER_ROOM) }}
          styles={{ ...styles, th: { px, ...styles?.th } }}
        />
      )}
    </div>
  )
}
