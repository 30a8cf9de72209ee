import { usePoll } from '@/runtime/request-cache/usePoll'
import { useApp } from '@/runtime/session/AppStateProvider'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { fetchSiteUnits, findFailedSubUnits } from '@/unit/site/siteUnits'
import { isSameAddress } from '@/unit/site/unitRecord'
import { listUnreadUnits } from '@/unit/site/unitsState'
import { bindToLogin } from '@/unit/wire/loginNumber'
import { DASHBOARD_POLL } from './polling'

/**
 * The units that the tiles ask, with their present device counts, and the labels of those whose
 * devices and alarms we cannot vouch for.
 */
export function useSiteUnits() {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const [{ protocol }] = useApp()
  const { units, unreadNetworks, dispatch } = useUnit()
  const { data: failed = [], error } = usePoll(
    user && ['home', url, user, protocol],
    async (key) => {
      const isSameLogin = bindToLogin()
      const polled = await fetchSiteUnits(key)
      if (isSameLogin()) dispatch({ type: 'UNITS_POLLED', payload: polled })
      return findFailedSubUnits(url, polled)
    },
    { ...DASHBOARD_POLL, skipsFirstRead: true },
  )

  const away = units.filter(({ unit_addr }, index) =>
    index === 0 ? error : failed.some((addr) => isSameAddress(addr, unit_addr)),
  )
  return { units, unreadUnitLabels: listUnreadUnits(away, unreadNetworks) }
}
