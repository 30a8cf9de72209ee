/*
 * Flattens the open part of a tree into one list and draws only the rows near the visible area.
 * `listRows` gives each row its level and open state, and the virtualizer places it by index in a
 * list as tall as all rows together. The open ids belong to the caller; nothing here changes them.
 */
import { useVirtualizer } from '@tanstack/react-virtual'
import { type ReactNode, useMemo, useRef } from 'react'
import { Div } from '../../foundation/styling/primitives'
import { uniqueIds } from '../../foundation/table/records'
import type { TreeId } from './treeItem'

interface Branch {
  id: TreeId
  items?: readonly this[]
}

export interface VirtualTreeRow<Item> {
  item: Item
  level: number
  isOpen: boolean
}

interface VirtualTreeViewProps<Item> {
  data: readonly Item[]
  openSections: readonly TreeId[]
  rowHeight: number
  /** Draws the one row, without those nested in it. */
  rowTemplate: (row: VirtualTreeRow<Item>) => ReactNode
  emptyPlaceholder?: ReactNode
  testId?: string
}

/** A tree of any size: it fills its parent, scrolls, and draws only the rows in view. */
export function VirtualTreeView<Item extends Branch>(props: VirtualTreeViewProps<Item>) {
  const { data, openSections, rowHeight, rowTemplate, emptyPlaceholder, testId } = props
  // A new `data` or `openSections` array flattens the tree again, so callers should keep both the
  // same between renders.
  const rows = useMemo(() => listRows(data, new Set(openSections), 0), [data, openSections])
  const keys = useMemo(() => uniqueIds(rows.map(({ item }) => item.id)), [rows])
  const scroller = useRef<HTMLDivElement>(null)
  const virtualizer = useVirtualizer({
    count: rows.length,
    getScrollElement: () => scroller.current,
    // Rows are not measured, so this is their real height: 1,500 rows of 30 make a list of 45,000
    // pixels.
    estimateSize: () => rowHeight,
    // Tab needs a row to go on to, before the scrolling has drawn more.
    overscan: 4,
  })

  return (
    <Div testId={testId} elRef={scroller} height="100%" overflowY="auto" overflowX="hidden">
      {rows.length === 0 && emptyPlaceholder}
      <ul style={{ ...LIST, height: virtualizer.getTotalSize() }}>
        {virtualizer.getVirtualItems().map(({ index, start }) => (
          <li
            key={keys[index]}
            style={{ position: 'absolute', top: start, insetInline: 0, height: rowHeight }}
          >
            {rows[index] && rowTemplate(rows[index])}
          </li>
        ))}
      </ul>
    </Div>
  )
}

const LIST = { position: 'relative', margin: 0, padding: 0, listStyle: 'none' } as const

/**
 * Depth first, each parent directly before its nested rows. A closed item hides its whole subtree,
 * even where ids inside it are open.
 */
function listRows<Item extends Branch>(
  items: readonly Item[],
  openIds: ReadonlySet<TreeId>,
  level: number,
): VirtualTreeRow<Item>[] {
  return items.flatMap((item) => {
    const isOpen = openIds.has(item.id)
    const nested = isOpen ? listRows(item.items ?? [], openIds, level + 1) : []
    return [{ item, level, isOpen }, ...nested]
  })
}
