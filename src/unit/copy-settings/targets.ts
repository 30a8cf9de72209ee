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
  /** The unit's text, such as "Copy" or "Done 00:02"; empty for a target that got no last word. */
  status: string
  isCopying: boolean
  /** How long the copy took; none where the unit has not told of a success. */
  time?: string
  /** When the unit's list was first seen without it. */
  missingSince?: number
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

/** A unit that is back by then goes on with a target that went off line. */
const MISSING_LIMIT_MS = 30_000

/** What a unit says of a failure is not known. A success ends in the time that it took. */
const TIME_AT_END = /(?:^|\s)(\d+(?::\d\d)+)$/

/**
 * The targets after another read. One is at its end when its status changes to anything but a word
 * for "copy" or nothing, or when the list has lacked it for too long. A unit may lack the user's
 * language, so the English word holds beside `copyWords`.
 */
export function advanceCopyProgress(
  rows: readonly CopyProgressRow[],
  items: readonly ConfigurationItem[],
  copyWords: readonly string[],
  now: number,
): CopyProgressRow[] {
  const readRows = buildCopyProgressRows(items)
  const unfinished = ['', 'copy', ...copyWords].map((word) => word.toLowerCase())
  return rows.map((row, position) => {
    // The others move up when a target leaves the list, as one that goes offline may.
    const read = [readRows[position], ...readRows].find((read) => read && isSameTarget(read, row))
    if (!read) return row.isCopying ? withoutNews(row, now) : row
    const isAtEnd = read.status !== row.status && !unfinished.includes(read.status.toLowerCase())
    if (!isAtEnd) return row.isCopying ? read : row
    return { ...read, isCopying: false, time: TIME_AT_END.exec(read.status.trim())?.[1] }
  })
}

function withoutNews(row: CopyProgressRow, now: number): CopyProgressRow {
  const { missingSince = now } = row
  return now - missingSince < MISSING_LIMIT_MS ? { ...row, missingSince } : giveUpCopy(row)
}

/** For a target of which the unit has told no end. */
export function giveUpCopy(row: CopyProgressRow): CopyProgressRow {
  return row.isCopying ? { ...row, isCopying: false, status: '' } : row
}

export function isSameTarget(a: DeviceName, b: DeviceName) {
  return a.name === b.name && a.model === b.model && a.address === b.address
}
