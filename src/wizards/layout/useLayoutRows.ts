import type { DiscoveryTableRow } from '@/unit/layout/layoutRow'
import type { Rows } from '@/unit/layout/rowEdits'
import { useRefriglayout } from './RefrigLayoutProvider'

/** The refrigeration layout as the packs and circuits steps edit it. */
export function useLayoutRows() {
  const { discoveryTableData: rows, deviceConstraintsData: limits, update } = useRefriglayout()
  return {
    rows,
    limits,
    maxNameLength: Number(limits.max_name) || undefined,
    maxAddress: limits.max_naddr ?? '',
    /** `change` gets the latest rows, also those of an edit that is not drawn yet. */
    edit(change: (rows: Rows) => DiscoveryTableRow[]) {
      update(({ discoveryTableData }) => ({ discoveryTableData: change(discoveryTableData) }))
    },
  }
}
