import { isSessionLost } from '../wire/xmlError'
import type { ReadList } from './itemChanges'
import type { ConfigurationItem } from './listItem'
import { getPageIndexes } from './listRules'
import { fetchTargetList, type TargetKey, type TargetList } from './listTarget'
import { ConfigurationMenuId } from './menuIds'

export const SEARCHABLE_TABS: readonly string[] = [
  ConfigurationMenuId.HISTORY_SENSORS,
  ConfigurationMenuId.CONTROLLERS_TAB,
]

/** A row with the page it stands on: its `li` alone would not tell it from those of other pages. */
export interface PlacedRow {
  item: ConfigurationItem
  list: ReadList
  position: number
}

interface AllPages {
  pages: TargetList[]
  /** Some page could not be read, and is missing. */
  isIncomplete: boolean
}

/** Every page begins with these. */
const HEADER_ROWS = ['0', '1', '2']

export async function fetchAllPages(
  [url, user, cachedDevices, target]: TargetKey,
  pageCount: number,
): Promise<AllPages> {
  const reads = getPageIndexes(pageCount || 1).map((page) =>
    fetchTargetList([url, user, cachedDevices, { ...target, page }]).catch((error) => {
      if (isSessionLost(error)) throw error
    }),
  )
  const pages = (await Promise.all(reads)).filter((page) => page !== undefined)
  return { pages, isIncomplete: pages.length < reads.length }
}

export function placeRows(list: ReadList): PlacedRow[] {
  return list.items.map((item, position) => ({ item, list, position }))
}

/** The devices whose name holds `text` (in lower case), each with the row of its setting. */
export function searchRows(pages: readonly ReadList[], text: string): PlacedRow[] {
  const rows = pages.flatMap(placeRows)
  if (!text) {
    return rows.filter(
      ({ item }, at) => at < HEADER_ROWS.length || !HEADER_ROWS.includes(item.li ?? ''),
    )
  }
  const matches = rows.map(({ item: { name = '', devicetype }, list }) => {
    const isDevice =
      list.menuId === ConfigurationMenuId.CONTROLLERS_TAB ? !name.startsWith(' ') : devicetype
    return isDevice && name.trim().toLowerCase().includes(text)
  })
  return rows.filter((_, at) => matches[at] || matches[at - 1])
}
