import { useEffect, useEffectEvent, useLayoutEffect, useMemo, useState } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { useNotices } from '@/runtime/hooks/useNotices'
import type { LoginNavigationState } from '@/runtime/routing/routes'
import { useApp } from '@/runtime/session/AppStateProvider'
import { useAuth } from '@/runtime/session/AuthProvider'
import { LINK_NOTICE } from '@/runtime/session/lostSession'
import { type ProxyRecord, parseProxyLink } from '@/unit/session/proxyRecord'

/** Puts the proxy of the link that the user came by into force, or switches the proxy off. */
export function useProxyFromUrl(): ProxyRecord {
  const query = useLinkQuery()
  const { user } = useAuth()
  const [{ proxy: former }, dispatch] = useApp()
  const { showError } = useNotices()
  const proxy = useMemo(() => parseProxyLink(query), [query])

  // A logged-in user who strays onto the login path is sent home, and still needs the proxy.
  const store = useEffectEvent((record: ProxyRecord) => {
    if (user) return
    // However a login by link has ended, the form that follows cannot reach that store.
    if (former?.proxyAddress && !record.proxyAddress) {
      showError('', { title: 't4690', seconds: 0, key: LINK_NOTICE })
    }
    dispatch({ type: 'SET_PROXY', payload: JSON.stringify(record) })
  })
  // A layout effect, so that the proxy is in force before any effect can start a login.
  useLayoutEffect(() => store(proxy), [proxy])
  return proxy
}

/** Moves the query out of the history entry, which a browser writes to disk, token and all. */
function useLinkQuery(): string {
  const state: Partial<LoginNavigationState> | null = useLocation().state
  const navigate = useNavigate()
  const arrived = state?.prevSearch ?? ''
  const [query, setQuery] = useState(arrived)
  if (arrived && arrived !== query) setQuery(arrived)

  useEffect(() => {
    if (arrived) void navigate({ search: '' }, { replace: true, state: null })
  }, [arrived, navigate])
  return query
}
