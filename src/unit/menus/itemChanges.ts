import type { DeviceRecord } from '../devices/deviceRecord'
import type { UnitRecord } from '../site/unitRecord'
import { type ConfigurationItem, isSameRow, type ListOption } from './listItem'

/**
 * One page of rows together with what it was read for. A write is addressed from this record alone,
 * never from what the screen has chosen since, so it reaches the row and device that the user saw.
 */
export interface ReadList {
  unit: UnitRecord
  menuId: string
  items: readonly ConfigurationItem[]
  /** The first text of every audit path: the tab's label, or none in a sub-view. */
  auditLabel?: string
  device?: DeviceRecord
  group?: string
  /** Not part of a write, but it tells two lists apart. */
  subgroup?: string
  page?: string
  configuretype?: string
  combo?: string
  arg1Override?: string
  /** In a sub-view: the row that opened it. */
  parent?: ConfigurationItem
  useparent?: string
}

/** What an editor hands over. Absent is not empty: see `writeConfigurationListItem`. */
export interface ItemChange {
  value?: string
  ival?: string
  fval?: string
  /** The field of the row that shows `tmpValue` until the list has been read again. */
  valueProperty?: 'value' | 'iVal' | 'fVal' | 'iti' | 'toggleVal'
  tmpValue?: string
}

/** The names that lead to the row at `index`, as the unit's audit trail wants them. */
export function getAuditAttributes(
  list: readonly ConfigurationItem[],
  index: number,
  firstText = '',
): Record<string, string> {
  const names: string[] = []
  let level: string | undefined | null = null
  for (const { ind, name = '' } of list.slice(0, index + 1).reverse()) {
    if (ind !== level) names.unshift(name)
    level = ind
    if (ind === '0') break
  }
  return Object.fromEntries([firstText, ...names].map((text, at) => [`audit${at + 1}`, text]))
}

/** The rows of a page after the unit has accepted a change. The other rows keep their identity. */
export function updateListPageItem(
  items: readonly ConfigurationItem[],
  item: ConfigurationItem,
  { valueProperty, tmpValue }: ItemChange,
): ConfigurationItem[] {
  return items.map((row) =>
    valueProperty && tmpValue !== undefined && isSameRow(row, item)
      ? { ...row, value: displayTextOf(row, valueProperty, tmpValue), [valueProperty]: tmpValue }
      : row,
  )
}

/** A found row is not read again, so its text has to follow the change. */
function displayTextOf(row: ConfigurationItem, field: string, newValue: string) {
  if (field === 'toggleVal') return row.value
  const option = row.listdata?.find((entry) => optionValueOf(entry) === newValue)
  return option ? option._ : row.value?.replace(/-?\d+(,\d{3})*(\.\d+)?/, newValue)
}

export function optionValueOf({ datavalue, iti }: ListOption): string {
  return datavalue || iti || ''
}
