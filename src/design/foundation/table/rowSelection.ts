/*
 * Keeps the ticked rows of a table in a store outside React's state and offers one object through
 * which they are read and changed. `useTableStore` makes the store once and copies the owner's
 * keys into it; `useRowSelection` builds a `RowSelection` from that store, the settings and the
 * rows. The context can carry it down to components that read it through `useSelectionValue`. A
 * tick goes through `selectRow` or `selectAll` into the store, which tells its subscribers, and
 * only then to the owner's callbacks.
 */
import {
  createContext,
  use,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react'
import { flattenTree } from './records'
import type { KeyedRow } from './rows'
import {
  changeSelection,
  effectiveKeys,
  rowsBetween,
  type SelectAllState,
  selectAllState,
} from './selection'
import { createTableStore, type TableStore } from './tableStore'
import type { RowCheckboxProps, RowKey, RowSelectionConfig } from './tableTypes'

/** What the boxes and rows of one table share. */
export interface RowSelection {
  store: TableStore
  isSelected(key: RowKey): boolean
  getSelectAllState(): SelectAllState
  getCheckboxProps(key: RowKey): RowCheckboxProps
  selectRow(key: RowKey, ticked: boolean, event: Event): void
  selectAll(ticked: boolean): void
}

/**
 * Undefined where nothing provides a selection; `useSelectionValue` then subscribes to nothing and
 * yields undefined.
 */
export const RowSelectionContext = createContext<RowSelection | undefined>(undefined)

/** Redraws its caller, and nothing above it, when what it reads of the selection changes. */
export function useSelectionValue<Value>(read: (selection: RowSelection) => Value) {
  const selection = use(RowSelectionContext)
  // React compares the results of `read` by identity, so `read` must give the same value while
  // nothing has changed. An object or array made anew at each call would redraw without end.
  return useSyncExternalStore(
    selection?.store.subscribe ?? ignore,
    () => selection && read(selection),
  )
}

export function useTableStore<Row>(
  settings: RowSelectionConfig<Row> | undefined,
  dataSource: readonly Row[],
  onStoreCreated?: (store: TableStore) => void,
) {
  const [store] = useState(() => createTableStore({ selectedRowKeys: settings?.selectedRowKeys }))
  const handOver = useEffectEvent(() => onStoreCreated?.(store))
  const isHandedOver = useRef(false)
  // Without settings the store is emptied. With settings that hold no `selectedRowKeys` this is
  // undefined, and the store keeps its own keys.
  const ownersKeys = settings ? settings.selectedRowKeys : NO_KEYS

  useLayoutEffect(() => {
    if (ownersKeys) store.setState({ selectedRowKeys: ownersKeys })
  }, [store, ownersKeys])

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new list brings its defaults back
  useLayoutEffect(() => store.setState({ selectionDirty: false }), [store, dataSource])

  // Runs after the effects above, so the owner's keys are already in the store when it is handed
  // over. The ref holds this to one call even where Strict Mode runs effects twice.
  useLayoutEffect(() => {
    if (!isHandedOver.current) handOver()
    isHandedOver.current = true
  }, [])
  return store
}

export function useRowSelection<Row>(
  store: TableStore,
  settings: RowSelectionConfig<Row> | undefined,
  rows: Record<'unsorted' | 'all' | 'page', readonly KeyedRow<Row>[]>,
) {
  // The position of the box clicked last, from which a Shift-click selects.
  const pivot = useRef<number>(undefined)
  const boxProps = useMemo(() => {
    const read = settings?.getCheckboxProps
    return new Map(read && flattenTree(rows.unsorted).map(({ key, record }) => [key, read(record)]))
  }, [settings, rows.unsorted])
  return settings && createRowSelection(store, settings, rows, boxProps, pivot)
}

function createRowSelection<Row>(
  store: TableStore,
  settings: RowSelectionConfig<Row>,
  rows: { all: readonly KeyedRow<Row>[]; page: readonly KeyedRow<Row>[] },
  boxProps: ReadonlyMap<RowKey, RowCheckboxProps>,
  pivot: { current: number | undefined },
): RowSelection {
  const all = flattenTree(rows.all)
  const page = flattenTree(rows.page)
  const defaultKeys = keysOf(all).filter((key) => boxProps.get(key)?.defaultChecked)
  const selectable = (some: KeyedRow<Row>[]) =>
    keysOf(some).filter((key) => !boxProps.get(key)?.disabled)
  // The records come in the order of the rows, not of the ticks. Keys without a row drop out, so
  // the list can be shorter than the keys.
  const recordsOf = (keys: ReadonlySet<RowKey>) =>
    all.filter(({ key }) => keys.has(key)).map(({ record }) => record)

  // Every box asks after every tick; with thousands of keys the set is made only once.
  let known = { state: store.getState(), keys: effectiveKeys(store.getState(), defaultKeys) }
  function selected() {
    const state = store.getState()
    if (state !== known.state) known = { state, keys: effectiveKeys(state, defaultKeys) }
    return known.keys
  }

  /** Returns the selected records. */
  function setSelectedRowKeys(keys: RowKey[]) {
    const isControlled = 'selectedRowKeys' in settings
    // `keys` was worked out with the default rows included, so these must no longer be added. If
    // `a` is ticked by default and gets unticked, the stored list is empty and only the dirty flag
    // keeps `a` from coming back.
    store.setState({ selectionDirty: true, ...(!isControlled && { selectedRowKeys: keys }) })
    const records = recordsOf(new Set(keys))
    settings.onChange?.(keys, records)
    return records
  }

  function selectMany(targets: RowKey[], ticked: boolean, way: 'onSelectAll' | 'onSelectMultiple') {
    const { keys, changed } = changeSelection(selected(), targets, ticked)
    const records = setSelectedRowKeys(keys)
    settings[way]?.(ticked, records, recordsOf(changed))
  }

  return {
    store,
    isSelected: (key) => selected().has(key),
    getSelectAllState: () => selectAllState(selected(), selectable(page)),
    getCheckboxProps: (key) => boxProps.get(key) ?? {},
    selectAll: (ticked) => selectMany(selectable(page), ticked, 'onSelectAll'),
    selectRow(key, ticked, event) {
      const position = page.findIndex((row) => row.key === key)
      const row = page[position]
      if (!row) return
      const isRadio = settings.type === 'radio'
      const isShiftHeld = 'shiftKey' in event && event.shiftKey
      // With the pivot at 2, a Shift-click at 5 takes rows 5, 4, 3 and 2 and gives them all the
      // state of the clicked box, except disabled ones. The old pivot must be read before the next
      // line replaces it.
      const rangeEnd = isShiftHeld && !isRadio ? (pivot.current ?? position) : position
      pivot.current = position
      if (rangeEnd !== position) {
        selectMany(selectable(rowsBetween(page, position, rangeEnd)), ticked, 'onSelectMultiple')
        return
      }
      const keys = isRadio ? [key] : changeSelection(selected(), [key], ticked).keys
      const records = setSelectedRowKeys(keys)
      settings.onSelect?.(row.record, ticked, records, event)
    },
  }
}

/**
 * One shared list, since a new empty one at each render would run the effect in `useTableStore`
 * every time.
 */
const NO_KEYS: readonly RowKey[] = []
const ignore = () => () => {}

function keysOf<Row>(rows: readonly KeyedRow<Row>[]) {
  return rows.map(({ key }) => key)
}
