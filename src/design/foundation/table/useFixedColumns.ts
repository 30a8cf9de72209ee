/*
 * Works out which cells stick to the left edge and how far from it. An observer measures the
 * headings of the fixed columns and puts their widths into state; the returned function turns
 * these into a class and an offset for header and body cells alike.
 */
import { type RefObject, useLayoutEffect, useState } from 'react'
import type { Column } from './columns'
import { tableClasses } from './tableParts'

/** The class and the place of a cell of `column` that covers `span` columns from `start`. */
export type CellPlacer<Row> = (
  column: Column<Row>,
  start: number,
  span?: number,
) => { className: string; style?: { left: number } }

/** Fixed columns stick one beside the other, at offsets measured on their headings. */
export function useFixedColumns<Row>(
  leaves: readonly Column<Row>[],
  container: RefObject<HTMLElement | null>,
): CellPlacer<Row> {
  const [widths, setWidths] = useState<number[]>([])
  const fixed = leaves.flatMap((column, position) => (column.fixed ? position : []))
  // `fixed` is a new array at each render, so this text stands in as the effect's dependency. It
  // changes when a fixed column is added, removed or moved, and the headings are then observed
  // anew.
  const fixedIds = fixed.map((position) => `${position}:${leaves[position]?.id}`).join()

  useLayoutEffect(() => {
    const header = container.current?.querySelector('.veltrona-table-thead')
    if (!fixedIds || !header) return
    const cells = [...header.querySelectorAll<HTMLElement>('[data-fixed-column]')]
    const observer = new ResizeObserver(() => {
      const measured: number[] = []
      for (const cell of cells) measured[Number(cell.dataset.fixedColumn)] = cell.offsetWidth
      setWidths(measured)
    })
    for (const cell of cells) observer.observe(cell, { box: 'border-box' })
    return () => observer.disconnect()
  }, [container, fixedIds])

  return (column, start, span = 1) => {
    // A cell over several columns sticks only if its first and last columns are both fixed.
    const isFixed = fixed.includes(start) && fixed.includes(start + span - 1)
    const own = tableClasses(
      'cell',
      column.ellipsis && 'cell-ellipsis',
      isFixed && 'cell-fix-left',
      isFixed && start + span - 1 === fixed.at(-1) && 'cell-fix-left-last',
    )
    const className = column.className ? `${own} ${column.className}` : own
    if (!isFixed) return { className }
    // Columns that are not fixed leave holes in `widths`, which `reduce` skips. With widths 50 and
    // 120 at positions 0 and 1, a cell at 1 gets 50. Before the first measurement the offset is 0.
    const left = widths.slice(0, start).reduce((sum, width) => sum + width, 0)
    return { className, style: { left } }
  }
}
