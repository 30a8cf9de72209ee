import { ConfigurationFileName } from '../menus/menuIds'
import type { UnitRecord } from '../site/unitRecord'

/** Without extension. The date is that of UTC, the time of day is local. */
export function getHistoryArchiveFileName({ unit_name }: Pick<UnitRecord, 'unit_name'>): string {
  const now = new Date()
  const date = now.toISOString().slice(0, 10).replaceAll('-', '')
  const time = now.toTimeString().slice(0, 8).replaceAll(':', '')
  return [unit_name, ConfigurationFileName.HISTORY_ARCHIVE, date, time].join('_')
}
