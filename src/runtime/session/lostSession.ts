import { use, useCallback, useEffect, useEffectEvent } from 'react'
import { renewLoginSession } from '@/unit/site/sessionRenewal'
import { getProxyConfig } from '@/unit/wire/proxy'
import { INITIAL_SCADA_STORAGE, SCADAContext } from '../graphics-storage/SCADAProvider'
import { useNotices } from '../hooks/useNotices'
import { useAuthDispatch } from './AuthProvider'
import { useEndLogin } from './useEndLogin'

/** Stays until the next login begins, or the user closes it. */
export const LINK_NOTICE = 'a new link is needed'

const holds = new Set<() => void>()

/** Gives the one answer to a unit that no longer knows the session: log out, and say why. */
export function useLostSessionLogout() {
  const authDispatch = useAuthDispatch()
  // A screen that runs as a page of its own has no graphic storage.
  const scadaDispatch = use(SCADAContext)?.scadaDispatch
  const { showError } = useNotices()
  const endLogin = useEndLogin()

  return useCallback(
    ({ ignoresHold = false } = {}) => {
      if (holds.size > 0 && !ignoresHold) {
        for (const tell of holds) tell()
        return
      }
      const needsLink = getProxyConfig().proxyEnabled
      const reason = needsLink ? 't4690' : 't2100'
      scadaDispatch?.({ type: 'SET_SCADA_STORAGE', payload: INITIAL_SCADA_STORAGE })
      endLogin()
      // A login page that is still waiting for the site to load would wait for ever.
      authDispatch({ type: 'LOGIN_USER_ERROR', payload: reason })
      // Whoever comes back hours later would see a form, and no word of the link that alone lets them in.
      showError('', { title: reason, ...(needsLink && { seconds: 0, key: LINK_NOTICE }) })
    },
    [authDispatch, scadaDispatch, showError, endLogin],
  )
}

/**
 * While `isHolding`, a lost session calls `onLost` in place of the logout, and a read of the login unit
 * opens a new one. For work that restarts units, which forget their sessions, and must not be cut off
 * halfway.
 */
export function useHoldLostSessionLogout(isHolding: boolean, onLost: () => void) {
  const tell = useEffectEvent(onLost)
  useEffect(() => {
    if (!isHolding) return
    const hold = () => tell()
    holds.add(hold)
    const endRenewal = renewLoginSession()
    return () => {
      holds.delete(hold)
      endRenewal()
    }
  }, [isHolding])
}
