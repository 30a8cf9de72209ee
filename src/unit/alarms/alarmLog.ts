import type { CsvRow } from '@/lib/csv'
import { requestAndDownloadCsv } from '../files/csvFiles'
import { credentialsOf, type LoginUser } from '../session/user'
import { SwUpgradeCmd, XmlAction } from '../wire/vocabulary'

/** For each command: a unit with years of alarms takes long to write the file. */
export const ALARM_LOG_TIME_LIMIT_MS = 120_000

/** Every cleared alarm that the unit keeps, as the lines of the file that it writes on request. */
export function fetchClearedAlarms([, user, url]: readonly [
  tag: 'clearedAlarms',
  user: LoginUser | null,
  url: string,
]): Promise<CsvRow[]> {
  return requestAndDownloadCsv({
    url,
    ...credentialsOf(user),
    action: XmlAction.UPDATE_SW,
    swCmd: SwUpgradeCmd.EXPORT_ALARMS,
    timeLimitMs: ALARM_LOG_TIME_LIMIT_MS,
  })
}
