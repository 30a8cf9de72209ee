import { useEffectEvent, useLayoutEffect, useMemo } from 'react'
import { useLocation } from 'react-router'
import type { LoginNavigationState } from '@/runtime/routing/routes'
import { useApp } from '@/runtime/session/AppStateProvider'
import { useAuth } from '@/runtime/session/AuthProvider'
import { type ProxyRecord, parseProxyLink } from '@/unit/session/proxyRecord'

/** Puts the proxy of the link that the user came by into force, or switches the proxy off. */
export function useProxyFromUrl(): ProxyRecord {
  const state: Partial<LoginNavigationState> | null = useLocation().state
  const { user } = useAuth()
  const [, dispatch] = useApp()
  const proxy = useMemo(() => parseProxyLink(state?.prevSearch ?? ''), [state?.prevSearch])

  // A logged-in user who strays onto the login path is sent home, and still needs the proxy.
  const store = useEffectEvent((record: ProxyRecord) => {
    if (!user) dispatch({ type: 'SET_PROXY', payload: JSON.stringify(record) })
  })
  // A layout effect, so that the proxy is in force before any effect can start a login.
  useLayoutEffect(() => store(proxy), [proxy])
  return proxy
}
