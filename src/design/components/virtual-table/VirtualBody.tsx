import { useVirtualizer } from '@tanstack/react-virtual'
import {
  type ReactNode,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
} from 'react'
import { uniqueIds } from '../../foundation/table/records'
import type { TableProps } from '../../foundation/table/Table'
import type { BodyTools } from '../../foundation/table/tableTypes'
import type { RowRange } from './loadRange'

/** What both virtual tables pass on to the `Table` that draws their header. */
export type SharedTableProps<Row> = Pick<
  TableProps<Row>,
  'dataSource' | 'rowKey' | 'sortDirections' | 'styles' | 'style' | 'className' | 'testId'
>

export interface ScrollPosition {
  scrollLeft: number
  scrollTop: number
}

export interface VirtualBodyProps {
  table: BodyTools
  rowCount: number
  overscan: number
  getRowHeight: (index: number) => number
  renderRow: (index: number, hasScrollbar: boolean) => ReactNode
  /** Each new record of this is obeyed, also one that names the same place as the last. */
  scrollTo?: { x: number; y: number }
  onScroll?: (position: ScrollPosition) => void
  /** Called after each drawing that shows any row. */
  onRowsDrawn?: (visible: RowRange) => void
}

/** The scrolling body of both virtual tables: only the rows in view, and a margin, exist. */
export function VirtualBody(props: VirtualBodyProps) {
  const { table, rowCount, overscan, getRowHeight, renderRow, scrollTo } = props
  const grid = useRef<HTMLDivElement>(null)
  useImperativeHandle(table.ref, () => grid.current as HTMLDivElement, [])

  const virtualizer = useVirtualizer({
    count: rowCount,
    overscan,
    getScrollElement: () => grid.current,
    estimateSize: getRowHeight,
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: the kit keeps heights until told
  useLayoutEffect(() => virtualizer.measure(), [virtualizer, getRowHeight])

  useLayoutEffect(() => {
    if (scrollTo) grid.current?.scrollTo(scrollTo.x, scrollTo.y)
  }, [scrollTo])

  // The header may still stand where an earlier body, since replaced by a spinner, left it.
  const alignHeader = useEffectEvent(() => grid.current && table.onScroll(grid.current))
  useLayoutEffect(() => void alignHeader(), [])

  useEffect(() => {
    const { range } = virtualizer
    if (range) props.onRowsDrawn?.({ first: range.startIndex, last: range.endIndex })
  })

  const items = virtualizer.getVirtualItems()
  const totalHeight = virtualizer.getTotalSize()
  const hasScrollbar = totalHeight > (virtualizer.scrollRect?.height ?? 0)
  const ids = uniqueIds(items.map(({ index }) => table.rowKeys[index] ?? index))
  return (
    // biome-ignore lint/a11y/useSemanticElements: rows of a real table cannot be placed freely
    <div
      ref={grid}
      role="rowgroup"
      className="virtual-grid"
      style={SCROLLER}
      onScroll={({ currentTarget: { scrollLeft, scrollTop } }) => {
        table.onScroll({ scrollLeft })
        props.onScroll?.({ scrollLeft, scrollTop })
      }}
    >
      <div style={{ position: 'relative', height: totalHeight }}>
        {items.map(({ index, start, size }, position) => (
          // biome-ignore lint/a11y: as above; the cells take the focus, not the row
          <div
            key={ids[position]}
            role="row"
            // After the header's.
            aria-rowindex={index + 2}
            style={{ position: 'absolute', top: start, height: size, minWidth: '100%' }}
          >
            {renderRow(index, hasScrollbar)}
          </div>
        ))}
      </div>
    </div>
  )
}

const SCROLLER = {
  height: '100%',
  overflow: 'auto',
  // Without anchoring, a row that a poll moves does not drag the scroll position along.
  overflowAnchor: 'none',
  willChange: 'scroll-position',
} as const
