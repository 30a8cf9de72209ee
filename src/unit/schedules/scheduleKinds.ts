import { XmlAction } from '../wire/vocabulary'

export type ScheduleColumnSet = 'store' | 'holidays' | 'lighting' | 'hvac' | 'device'

/** What an item of the tree reads and shows. */
export interface ScheduleKind {
  pattern: RegExp
  columns: ScheduleColumnSet
  action: XmlAction
  hasCalendar: boolean
}

// biome-ignore format: a table reads best with one row to a line
const SCHEDULE_KINDS: ScheduleKind[] = [
  { pattern: /^store-holidays$/i, columns: 'holidays', action: XmlAction.READ_HOLIDAYS, hasCalendar: false },
  { pattern: /^store-hours$/i, columns: 'store', action: XmlAction.READ_STORE_SCHEDULE, hasCalendar: true },
  { pattern: /^lighting-(zone-)?\d+/i, columns: 'lighting', action: XmlAction.READ_LIGHTING_SCHEDULE, hasCalendar: true },
  { pattern: /^hvac-\d+$/i, columns: 'hvac', action: XmlAction.READ_HVACS, hasCalendar: true },
  // A shutdown is read only for an id that goes on with the ids of schedules.
  { pattern: /^((defrost|case lights|night setback)-[a-z]+\d{2}|shutdown-[a-z]+\d{2,}-\d)/i, columns: 'device', action: XmlAction.READ_SCHEDULE, hasCalendar: true },
]

export function getScheduleKind(itemId: string): ScheduleKind | undefined {
  return SCHEDULE_KINDS.find(({ pattern }) => pattern.test(itemId))
}

/** The number of the zone or HVAC unit that an item stands for; "0" for any other item. */
export function getScheduleIndex(itemId: string): string {
  return /^(?:hvac|lighting(?:-zone)?)-(\d+)/i.exec(itemId)?.[1] ?? '0'
}
