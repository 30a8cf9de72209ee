/*
 * Draws the header from the column tree, one line per level of grouping. `headingRows` works out
 * the spans, `placeCell` adds class and style for the position, and the column's `onHeaderCell`
 * supplies attributes of the owner's. Clicks and drags are only reported upwards through `onSort`
 * and `onResize`; no sort order or width is held here.
 */
import type { MouseEvent, ReactNode } from 'react'
import { FadeIn } from '../feedback/FadeIn'
import { ICON } from '../icons/glyphs'
import { Icon } from '../icons/Icon'
import { keyboardClick } from '../keyboard/keyboardClick'
import { Div, Span } from '../styling/primitives'
import type { StyleProps } from '../styling/styleProps'
import type { SizeClass } from '../theme/theme'
import { type Column, type HeadingCell, headingRows, isShownAt, SELECTION_COLUMN } from './columns'
import { ResizeHandle } from './ResizeHandle'
import type { Sort } from './sorting'
import { TableHeaderCell, tableClasses } from './tableParts'
import type { SortOrder, TableComponents } from './tableTypes'
import type { CellPlacer } from './useFixedColumns'

interface TableHeaderProps<Row> {
  columns: Column<Row>[]
  breakpoint: SizeClass
  sort: Sort | undefined
  /** Ends the header with an empty cell for the room that the columns leave. */
  hasFiller: boolean
  components: TableComponents<Row>['header']
  cellStyles: StyleProps | undefined
  placeCell: CellPlacer<Row>
  onSort: (column: Column<Row>) => void
  onResize: (column: Column<Row>, width: number) => void
}

export function TableHeader<Row>(props: TableHeaderProps<Row>) {
  const { wrapper: Wrapper = 'thead', row: HeaderRow = 'tr' } = props.components ?? {}
  // For a column A beside a group G of B and C this gives two lines: A with a `rowSpan` of 2 and G
  // with a `colSpan` of 2, then B and C. The filler cell is put in the first line only and spans
  // both.
  const rows = headingRows(props.columns)
  return (
    <Wrapper role="rowgroup" className={tableClasses('thead')}>
      {rows.map((cells, level) => (
        <HeaderRow key={cells[0]?.column.id} role="row">
          {cells.map((cell) => (
            <Heading key={cell.column.id} {...props} {...cell} />
          ))}
          {props.hasFiller && level === 0 && (
            <TableHeaderCell
              as="td"
              aria-hidden
              {...props.cellStyles}
              rowSpan={rows.length}
              style={{ padding: 0 }}
            />
          )}
        </HeaderRow>
      ))}
    </Wrapper>
  )
}

const ARIA_SORT = { ascend: 'ascending', descend: 'descending' } as const

/**
 * The order of the spreads matters: what sorting needs replaces the owner's attributes, and the
 * spans and the placing style replace both. `cellStyles` goes to the standard cell only, as a cell
 * of the owner's need not know style props.
 */
function Heading<Row>(props: TableHeaderProps<Row> & HeadingCell<Row>) {
  const { column, start, colSpan, rowSpan, sort, components } = props
  const Cell = components?.cell ?? TableHeaderCell
  // `isResizable` is taken out because it is a setting for this component and no attribute of a
  // cell.
  const { isResizable, ...own } = column.onHeaderCell?.(column) ?? {}
  const { className, style } = props.placeCell(column, start, colSpan)
  const order = sort?.columnId === column.id ? sort.order : undefined
  const title = isShownAt(column.titleBreakpoints, props.breakpoint) ? column.title : undefined
  // Without a sorter nothing is spread, so the heading has no `aria-sort` and keeps the owner's
  // `onClick`. With one, that handler would be replaced, which is why it is called from within,
  // after the sort.
  const sorting = column.sorter && {
    ...keyboardClick,
    'aria-sort': order ? ARIA_SORT[order] : 'none',
    onClick(event: MouseEvent<HTMLTableCellElement>) {
      props.onSort(column)
      own.onClick?.(event)
    },
  }

  return (
    <Cell
      scope="col"
      role="columnheader"
      {...own}
      {...sorting}
      {...(!components?.cell && props.cellStyles)}
      colSpan={colSpan}
      rowSpan={rowSpan}
      className={own.className ? `${className} ${own.className}` : className}
      style={{ ...own.style, ...style }}
      data-fixed-column={style && !column.children ? start : undefined}
    >
      <Div
        display="flex"
        alignItems="center"
        justifyContent={own.textAlign}
        minHeight="16px"
        lineHeight={1}
        userSelect="none"
      >
        {column.key === SELECTION_COLUMN ? title : <Title>{title}</Title>}
        {column.sorter && <SortIndicator order={order} />}
      </Div>
      {isResizable && !column.sorter && column.width !== undefined && (
        <ResizeHandle width={column.width} onResize={(width) => props.onResize(column, width)} />
      )}
    </Cell>
  )
}

/**
 * Only a string can serve as the tooltip that shows a cut-off title in full.
 */
function Title({ children }: { children: ReactNode }) {
  return (
    <Span
      title={typeof children === 'string' ? children : undefined}
      overflow="hidden"
      textOverflow="ellipsis"
      // Room for the accents of capitals, which a line as high as its font would cut off.
      lineHeight="16px"
    >
      {children}
    </Span>
  )
}

/**
 * The box keeps its 16 pixels without an arrow, so the title does not move when sorting starts.
 * The key mounts the arrow anew when the order turns, and with it the fade.
 */
function SortIndicator({ order }: { order: SortOrder | undefined }) {
  return (
    <Div size={16} flex="none" lineHeight={0} aria-hidden>
      {order && (
        <FadeIn key={order}>
          <Icon
            glyph={order === 'ascend' ? ICON.ARROW_UP : ICON.ARROW_DOWN}
            size={16}
            role="button"
          />
        </FadeIn>
      )}
    </Div>
  )
}
