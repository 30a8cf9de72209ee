// Made-up rows for tests. They are in no catalogue.
import type { GroupRow, ParameterRow } from './rows'

/** One row for each set of changes, numbered from 1 unless the changes say otherwise. */
export function specimenRows(...changes: Partial<ParameterRow>[]): ParameterRow[] {
  return changes.map((change, index) => ({
    number: index + 1,
    name: 'r01 Differential',
    type: 'W',
    cid: '0',
    vid: String(101 + index),
    default: 0,
    min: 0,
    max: 1,
    group: 1,
    ...change,
  }))
}

export function specimenGroups(count: number, isHidden = (_number: number) => false): GroupRow[] {
  return Array.from({ length: count }, (_, index) => ({
    number: index + 1,
    name: 'Not Used',
    hidden: isHidden(index + 1),
  }))
}
