import { use, useCallback } from 'react'
import { KEEP_ALIVE_INTERVAL, keepSessionAlive, needsKeepAlive } from '@/unit/session/keepAlive'
import { readUnits, type UnitRecord } from '@/unit/site/unitRecord'
import { getUnitUrl } from '@/unit/site/unitUrls'
import { usePoll } from '../request-cache/usePoll'
import { UnitsStateContext } from '../site/UnitProvider'
import { useAuth } from './AuthProvider'
import { useXmlUrl } from './useXmlUrl'

/** Keeps a unit's session open, by default the login unit's, while the calling screen is shown. */
export function useSessionKeepAlive(unit?: UnitRecord) {
  const url = getUnitUrl(useXmlUrl().url, unit)
  const { user } = useAuth()
  // Metadata that comes late is told through the units' store.
  use(UnitsStateContext)
  usePoll(user && needsKeepAlive(url) ? [url, user] : null, ([url, user]) => readUnits(url, user), {
    intervalMs: KEEP_ALIVE_INTERVAL,
    // An update runs on while the user works in another window.
    pollsWhenHidden: true,
  })
}

/** Gives a call that counts once as activity, as when long work without the unit has ended. */
export function useKeepSessionAlive(): () => void {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  return useCallback(() => keepSessionAlive(url, user), [url, user])
}
