import { useEffect, useEffectEvent } from 'react'
import { matchPath, useLocation, useNavigate } from 'react-router'
import { getHomeTarget } from '@/runtime/routing/preferredPath'
import { routes } from '@/runtime/routing/routes'
import { useApp } from '@/runtime/session/AppStateProvider'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { LoadState } from '@/unit/site/unitsState'
import { usePreferredHomeScreen } from './usePreferredHomeScreen'

/** Leaves the login page for the home screen once the site is loaded, and keeps that screen known. */
export function useHomeScreenAfterLogin() {
  const { user } = useAuth()
  const { units, loadState, loadError } = useUnit()
  const [, dispatch] = useApp()
  const location = useLocation()
  const navigate = useNavigate()
  const { iVal, mutate } = usePreferredHomeScreen(useXmlUrl().url, user)

  // biome-ignore lint/correctness/useExhaustiveDependencies: every navigation reads the setting again
  useEffect(() => {
    void mutate()
  }, [location, mutate])

  useEffect(() => dispatch({ type: 'SET_PREFERRED_URL', payload: iVal }), [iVal, dispatch])

  // The setting is taken as it is known now: a late answer must not pull the user off a page.
  const goHome = useEffectEvent(() => navigate(getHomeTarget(units, iVal), { replace: true }))
  const isOnLogin = matchPath({ path: routes.pages.login, end: false }, location.pathname) !== null
  const isSiteLoaded = Boolean(user) && loadState === LoadState.DONE && !loadError
  useEffect(() => {
    if (isOnLogin && isSiteLoaded) void goHome()
  }, [isOnLogin, isSiteLoaded])
}
