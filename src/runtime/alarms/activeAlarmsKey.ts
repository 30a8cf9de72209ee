import { fetchActiveAlarmReport } from '@/unit/alarms/siteAlarms'
import { useAuth } from '../session/AuthProvider'
import { useXmlUrl } from '../session/useXmlUrl'
import { useUnit } from '../site/UnitProvider'

/** The alarm sound and the dashboard share one cached answer under this key. */
export function useActiveAlarmsKey() {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const { units } = useUnit()
  return user && (['active alarms', url, user, units, true] as const)
}

export function pollActiveAlarms([, ...key]: NonNullable<ReturnType<typeof useActiveAlarmsKey>>) {
  return fetchActiveAlarmReport(key)
}
