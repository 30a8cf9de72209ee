import type { ItemChange } from './itemChanges'
import { parseDateTimeItem, parseTimeOfDay, timeToMilliseconds } from './itemTimes'
import type { ConfigurationItem } from './listItem'

/** What a unit's clock shows. It knows no time zone. */
export interface WallClock {
  /** Only its local year, month and day count. */
  date: Date
  /** "hh:mm" in 24-hour form. */
  time: string
}

/** Nothing when the row holds no date and time. */
export function getWallClock(item: ConfigurationItem): WallClock | undefined {
  const [date] = parseDateTimeItem(item)
  const time = parseTimeOfDay(item.value?.trim().replace(/^\S+/, ''))
  return time && !Number.isNaN(date.getTime()) ? { date, time } : undefined
}

export function toWallClockChange({ date, time }: WallClock): ItemChange {
  const day = Date.UTC(date.getFullYear(), date.getMonth(), date.getDate())
  return { ival: String((day + timeToMilliseconds(time)) / 1000) }
}
