import { useMemo } from 'react'
import { fetchActiveAlarmReport } from '@/unit/alarms/siteAlarms'
import { useAuth } from '../session/AuthProvider'
import { useXmlUrl } from '../session/useXmlUrl'
import { type UnitPollOptions, useUnitPolls } from '../site/useUnitPolls'

/** The site's active alarms. The alarm sound and the dashboard share the cached answers. */
export function useActiveAlarms(options: UnitPollOptions) {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const { answers, ...polls } = useUnitPolls(
    user && ['active alarms', url, user],
    async ([, url, user, unit], isBackground) => {
      const { alarms, failedUnits } = await fetchActiveAlarmReport([
        url,
        user,
        [unit],
        isBackground,
      ])
      // Not the unit's own error: the bell's poll already makes a notice of that.
      if (failedUnits.length > 0) throw new Error('The alarms could not be read')
      return alarms
    },
    options,
  )
  return { ...polls, alarms: useMemo(() => [...answers.values()].flat(), [answers]) }
}
