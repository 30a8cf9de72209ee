import useSWR from 'swr'
import { useApp } from '@/runtime/session/AppStateProvider'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { fetchSiteUnits } from '@/unit/site/siteUnits'
import { getUnitLabel, getUnitLabelText } from '@/unit/site/unitRecord'
import { DASHBOARD_POLL } from './polling'

/** The units as last polled, and the labels of those whose devices and alarms we cannot vouch for. */
export function useSiteUnits() {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const [{ protocol }] = useApp()
  const { units: loaded, failedNetworks } = useUnit()
  const { data: polled = loaded, error } = useSWR(
    user && (['home', url, user, protocol] as const),
    fetchSiteUnits,
    { ...DASHBOARD_POLL, revalidateOnMount: false },
  )

  const away = loaded.filter((unit) => !polled.some((other) => other.unit_addr === unit.unit_addr))
  return {
    // A unit that is away keeps its tiles.
    units: [...polled, ...away],
    unreadUnitLabels: [
      ...(error ? loaded.slice(0, 1) : []).map(getUnitLabelText),
      ...away.map(getUnitLabelText),
      // The tiles never ask a unit that failed at login, even when it is back.
      ...failedNetworks.map(({ network }) => getUnitLabel(network)),
    ],
  }
}
