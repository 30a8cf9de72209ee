/*
 * Builds the columns for selecting and expanding and puts them before the owner's, working on a
 * copy so that the list passed in stays as it was.
 */
import { type Column, EXPAND_COLUMN, leafColumns, SELECTION_COLUMN } from './columns'
import { SelectAllCheckbox } from './SelectionBoxes'
import { tableClasses } from './tableParts'
import type { RowSelectionConfig } from './tableTypes'

interface AddedColumns<Row> {
  rowSelection: RowSelectionConfig<Row> | undefined
  disableHeaderCheckBox: boolean | undefined
  hasExpandColumn: boolean
}

const NARROW_WIDTH = 42

/** Puts the table's own columns, for expanding and selecting, before the owner's. */
export function withAddedColumns<Row>(
  columns: Column<Row>[],
  { rowSelection, disableHeaderCheckBox, hasExpandColumn }: AddedColumns<Row>,
): Column<Row>[] {
  // One fixed column of the owner's fixes the added ones too, as they stand before it. A `fixed`
  // in `rowSelection` overrides this for the selection column.
  const fixed = leafColumns(columns).some((column) => column.fixed)
  const all = [...columns]
  if (rowSelection) {
    const hasSelectAll = rowSelection.type !== 'radio' && !disableHeaderCheckBox
    // A selection column that the owner lists first is replaced, not doubled.
    if (all[0]?.key === SELECTION_COLUMN) all.shift()
    all.unshift({
      id: SELECTION_COLUMN,
      key: SELECTION_COLUMN,
      width: rowSelection.columnWidth ?? NARROW_WIDTH,
      title: rowSelection.columnTitle ?? (hasSelectAll && <SelectAllCheckbox />),
      fixed: 'fixed' in rowSelection ? rowSelection.fixed : fixed,
    })
  }
  // Added last, and therefore in front of the selection column.
  if (hasExpandColumn) {
    const className = tableClasses('row-expand-icon-cell')
    all.unshift({ id: EXPAND_COLUMN, key: EXPAND_COLUMN, width: NARROW_WIDTH, fixed, className })
  }
  return all
}
