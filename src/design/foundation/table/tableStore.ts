import type { RowKey } from './tableTypes'

export interface SelectionState {
  selectedRowKeys: readonly RowKey[]
  /** While false, the rows that are selected by default still count as selected. */
  selectionDirty: boolean
}

export type TableStore = ReturnType<typeof createTableStore>

/** The selection lives outside React's state so that a tick redraws the boxes, not the table. */
export function createTableStore(initial: Partial<SelectionState> = {}) {
  let state: SelectionState = {
    selectedRowKeys: initial.selectedRowKeys ?? [],
    selectionDirty: initial.selectionDirty ?? false,
  }
  const listeners = new Set<() => void>()
  return {
    getState: () => state,
    setState(change: Partial<SelectionState>) {
      state = { ...state, ...change }
      for (const listener of [...listeners]) listener()
    },
    subscribe(listener: () => void) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
}
