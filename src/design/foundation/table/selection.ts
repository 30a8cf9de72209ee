import type { SelectionState } from './tableStore'
import type { RowKey } from './tableTypes'

export type SelectAllState = 'all' | 'some' | 'none' | 'disabled'

/** The keys that count as selected, each once, in the order in which they were ticked. */
export function effectiveKeys(state: SelectionState, defaultKeys: readonly RowKey[]) {
  return new Set([...state.selectedRowKeys, ...(state.selectionDirty ? [] : defaultKeys)])
}

/** Ticks or unticks the `targets`. Newly ticked keys come last. */
export function changeSelection(
  selected: ReadonlySet<RowKey>,
  targets: readonly RowKey[],
  ticked: boolean,
) {
  const changed = new Set(targets.filter((key) => selected.has(key) !== ticked))
  const keys = ticked ? [...selected, ...changed] : [...selected].filter((key) => !changed.has(key))
  return { keys, changed }
}

/** The rows from one position to the other, both included, as far as they exist. */
export function rowsBetween<Row>(rows: readonly Row[], from: number, to: number) {
  return from <= to ? rows.slice(from, to + 1) : rows.slice(to, from + 1).reverse()
}

export function selectAllState(
  selected: ReadonlySet<RowKey>,
  selectable: readonly RowKey[],
): SelectAllState {
  if (selectable.length === 0) return 'disabled'
  if (selectable.every((key) => selected.has(key))) return 'all'
  return selectable.some((key) => selected.has(key)) ? 'some' : 'none'
}
