export const PARAMETER_TYPES = ['W', 'R', 'V', 'L', 'T'] as const

export interface ParameterRow {
  /** Identifies the row within its table; names repeat, and now and then so does an address. */
  readonly number: number
  readonly name: string
  /** "W" is a setting and "R" a reading. The rare other letters are only carried along. */
  readonly type: (typeof PARAMETER_TYPES)[number]
  readonly cid: string
  readonly vid: string
  /** The controller's raw number, as are `min` and `max`: no unit, no scale. May lie below `min`. */
  readonly default: number
  readonly min: number
  readonly max: number
  /** A position in the controller's group table, counted from 0; -1 for none. */
  readonly group: number
}

export interface GroupRow {
  readonly number: number
  readonly name: string
  /** Not offered as a group of its own. It may still hold parameters. */
  readonly hidden: boolean
}

/** In stored order: rows that differ from the controller's first table often stand last. */
export type DeviceParameterTable = readonly ParameterRow[]
export type DeviceParameterGroupTable = readonly GroupRow[]
export type CatalogueTable = DeviceParameterTable | DeviceParameterGroupTable

export function byNumber(table: DeviceParameterTable): ParameterRow[] {
  return table.toSorted((a, b) => a.number - b.number)
}

/** Nothing for -1, and for a position that the group table does not have. */
export function groupOf(row: ParameterRow, groups: DeviceParameterGroupTable) {
  return groups[row.group]
}

/**
 * The names of one controller's tables among the loader's keys: its versions, then its groups.
 * Where a version has a table for each application mode, they run 2, 3 ... and mode 1 comes last.
 */
export function tableSet(code: string, keys: Iterable<string>): string[] {
  return [...keys]
    .filter((key) => key.startsWith(`./${code}_`) && !key.endsWith('.json'))
    .map((key) => key.slice('./'.length))
    .sort()
}
