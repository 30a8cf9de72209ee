import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { type UnitPollOptions, useUnitPolls } from '@/runtime/site/useUnitPolls'
import { ALARM_PATIENCE_MS } from '@/unit/alarms/alarmListLoader'
import type { LoginUser } from '@/unit/session/user'
import { getUnitUrl } from '@/unit/site/unitUrls'
import { isSessionLost } from '@/unit/wire/xmlError'

/** Reads references from each unit by itself. A unit that fails or stays silent is named. */
export function useUnitAlarmRefs<Refs extends object>(
  purpose: string,
  read: (unitUrl: string, user: LoginUser, isBackground: boolean) => Promise<Refs>,
  options?: UnitPollOptions,
) {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  return useUnitPolls(
    user && ['alarm references', purpose, url, user],
    ([, , url, user, unit], isBackground) =>
      read(getUnitUrl(url, unit), user, isBackground).catch((cause) => {
        // Not the unit's own error, which would raise a notice every second.
        throw isSessionLost(cause) ? cause : new Error('The alarms could not be read', { cause })
      }),
    { ...options, patienceMs: ALARM_PATIENCE_MS },
  )
}
