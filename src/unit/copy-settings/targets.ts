import { type ConfigurationItem, toInteger } from '../menus/listItem'
import { splitLastWord } from './selectionRows'

export interface DeviceName {
  name: string
  model: string
  address: string
}

/** A controller that can be ticked as a target. */
export interface DeviceRow extends DeviceName {
  key: string
  /** The unit's line. */
  li: ConfigurationItem
}

export interface CopyProgressRow extends DeviceName {
  /** The unit's text, such as "Copy" or "Done 00:02". */
  status: string
  isCopying: boolean
  /** How long the copy took. */
  time?: string
}

/** A target's line reads "name model address". */
export function splitDeviceRowName({
  name: text = '',
  bnum,
}: ConfigurationItem): DeviceName | undefined {
  const [rest, address] = splitLastWord(text)
  if (Number.isNaN(toInteger(address)) && !toInteger(bnum)) return undefined
  const [name, model] = splitLastWord(rest)
  return { name, model, address }
}

export function buildDeviceRows(items: readonly ConfigurationItem[]): DeviceRow[] {
  return items.flatMap((li, position) => {
    if (!li.toggle || !li.toggleVal) return []
    const parts = splitDeviceRowName(li) ?? { name: '', model: '', address: '' }
    return { key: String(position), li, ...parts }
  })
}

export function buildCopyProgressRows(items: readonly ConfigurationItem[]): CopyProgressRow[] {
  return items.flatMap((item) => {
    const parts = item.name?.trim() && splitDeviceRowName(item)
    return parts ? { ...parts, status: item.value ?? '', isCopying: true } : []
  })
}

/**
 * The targets after another read. One is done when its status changes to anything but a word for
 * "copy" or nothing; one that the read lacks stays as it was. A unit may lack the user's language,
 * so the English word holds beside `copyWords`.
 */
export function advanceCopyProgress(
  rows: readonly CopyProgressRow[],
  items: readonly ConfigurationItem[],
  copyWords: readonly string[],
): CopyProgressRow[] {
  const readRows = buildCopyProgressRows(items)
  const unfinished = ['', 'copy', ...copyWords].map((word) => word.toLowerCase())
  return rows.map((row, position) => {
    // The others move up when a target leaves the list, as one that goes offline may.
    const { status = row.status } =
      [readRows[position], ...readRows].find((read) => read && isSameTarget(read, row)) ?? {}
    if (status === row.status) return row
    const isDone = !unfinished.includes(status.toLowerCase())
    if (!isDone) return row.isCopying ? { ...row, status } : row
    return { ...row, status, isCopying: false, time: status.slice(status.indexOf(' ') + 1).trim() }
  })
}

function isSameTarget(a: DeviceName, b: DeviceName) {
  return a.name === b.name && a.model === b.model && a.address === b.address
}
