import { type Choice, getChoices } from '../menus/itemValues'
import type { ConfigurationItem, ListOption } from '../menus/listItem'

/** The alarms and logged points of the source controller. A row is made of two lines of a page. */
interface SourceRow {
  key: string
  page: string
  /** The first of the two. */
  li: ConfigurationItem
}

export interface SourceAlarmRow extends SourceRow {
  name: string
  level: string
  levelList: Choice[]
  /** Empty for an alarm that has none. */
  action: string
  actionItem?: ConfigurationItem
}

export interface SourceGraphRow extends SourceRow {
  point: string
  log: string
  logList: Choice[]
  haccp: boolean
  haccpItem?: ConfigurationItem
}

/** Tokens are English, whatever the language of the user. */
const ACTION_WORD = 'Action'
const ACTION_TOKEN = `6|{${ACTION_WORD}}`
const BUTTON_TOKEN = '0|'

/** Normal, severe and critical: the levels at which an alarm is passed on. */
const LEVELS_WITH_ACTION: readonly (string | undefined)[] = ['2', '3', '4']

export function buildSourceAlarmRows(
  items: readonly ConfigurationItem[],
  options: readonly ListOption[],
  page: string,
): SourceAlarmRow[] {
  const levelList = getChoices({ listdata: [...options] })
  return items.flatMap((li, position) => {
    const { name = '', value: level = '', token } = li
    if (token === BUTTON_TOKEN || token?.includes(ACTION_WORD)) return []
    const next = items[position + 1]
    const actionItem = next?.token?.trim() === ACTION_TOKEN ? next : undefined
    const action = actionItem?.value ?? ''
    return { key: `${page}/${position}`, page, li, name, level, levelList, action, actionItem }
  })
}

export function hasAlarmAction({ li, action }: SourceAlarmRow): boolean {
  return action !== '' && LEVELS_WITH_ACTION.includes(li.iVal)
}

export function buildSourceGraphRows(
  items: readonly ConfigurationItem[],
  options: readonly ListOption[],
  page: string,
): SourceGraphRow[] {
  return items.flatMap((li, position) => {
    const point = li.name?.split(':')[1]?.trim()
    if (point === undefined) return []
    const next = items[position + 1]
    // The switch must never write the interval of the next point.
    const haccpItem = next?.name?.includes(':') ? undefined : next
    return {
      key: `${page}/${position}`,
      ...{ page, li, point, haccpItem },
      log: li.value ?? '',
      logList: getChoices({ listdata: li.listdata?.length ? li.listdata : [...options] }),
      haccp: Boolean(Number(haccpItem?.iVal)),
    }
  })
}
