import { useCallback } from 'react'
import { KEEP_ALIVE_INTERVAL, keepSessionAlive, needsKeepAlive } from '@/unit/session/keepAlive'
import { readUnits } from '@/unit/site/unitRecord'
import { usePoll } from '../request-cache/usePoll'
import { useAuth } from './AuthProvider'
import { useXmlUrl } from './useXmlUrl'

/** Keeps the login unit's session open for as long as the calling screen is shown. */
export function useSessionKeepAlive() {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  usePoll(user && needsKeepAlive(url) ? [url, user] : null, ([url, user]) => readUnits(url, user), {
    intervalMs: KEEP_ALIVE_INTERVAL,
    keepsSessionAlive: true,
    // An update runs on while the user works in another window.
    pollsWhenHidden: true,
  })
}

/** Gives a call that counts once as activity, for screens where the user works without the unit. */
export function useKeepSessionAlive(): () => void {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  return useCallback(() => keepSessionAlive(url, user), [url, user])
}
