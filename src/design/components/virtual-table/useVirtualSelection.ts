/*
 * Turns the selection settings of a virtual table into those that the plain table takes. The store
 * arrives later through `onStoreCreated`. Unless the owner holds the ticked keys, the effect then
 * listens to the store and sets the first ticks; otherwise the table reports through `onChange`. A
 * change thus takes one of two routes to the owner, not both.
 */
import { useEffectEvent, useLayoutEffect, useState } from 'react'
import { keyRows } from '../../foundation/table/rows'
import type { TableStore } from '../../foundation/table/tableStore'
import type {
  RowCheckboxProps,
  RowKey,
  RowKeySource,
  RowSelectionConfig,
} from '../../foundation/table/tableTypes'

export interface VirtualSelectionConfig<Row>
  extends Omit<RowSelectionConfig<Row>, 'onChange' | 'getCheckboxProps'> {
  onChange?(keys: RowKey[], selectedRows: null): void
  getCheckboxProps?: (record: Row | undefined) => RowCheckboxProps
}

/**
 * Here `defaultChecked` only gives the first ticks. The plain table would apply it again to each
 * new list, and so undo what the user has unticked whenever a poll or a filter brings one.
 */
export function useVirtualSelection<Row>(
  settings: VirtualSelectionConfig<Row> | undefined,
  dataSource: readonly Row[],
  rowKey: RowKeySource<Row>,
) {
  const [store, setStore] = useState<TableStore>()
  // The presence of the property counts, so `selectedRowKeys: undefined` is controlled too.
  const isControlled = settings !== undefined && 'selectedRowKeys' in settings
  const report = (keys: readonly RowKey[]) => settings?.onChange?.([...keys], null)
  const onKeysChanged = useEffectEvent(report)
  const getDefaultKeys = useEffectEvent(() =>
    keyRows(settings ? dataSource : [], rowKey, 'children')
      .filter(({ record }) => settings?.getCheckboxProps?.(record).defaultChecked)
      .map(({ key }) => key),
  )

  useLayoutEffect(() => {
    if (!store || isControlled) return
    let reported: readonly RowKey[] | undefined
    const stopListening = store.subscribe(() => {
      const keys = store.getState().selectedRowKeys
      // Compared by identity: a store change that leaves the key array alone is not reported, but
      // a new array with equal keys is.
      if (keys === reported) return
      reported = keys
      onKeysChanged(keys)
    })
    // Set after subscribing, so that the first ticks can be reported like later ones.
    store.setState({ selectedRowKeys: getDefaultKeys() })
    return stopListening
  }, [store, isControlled])

  const tableSelection: RowSelectionConfig<Row> | undefined = settings && {
    ...settings,
    onChange: isControlled ? report : undefined,
    getCheckboxProps: (record) => ({
      ...settings.getCheckboxProps?.(record),
      defaultChecked: false,
    }),
  }
  return { tableSelection, onStoreCreated: setStore }
}
