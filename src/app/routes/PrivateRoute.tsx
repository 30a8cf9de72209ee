import { type PropsWithChildren, useEffect, useState } from 'react'
import { Navigate, useLocation } from 'react-router'
import { type LoginNavigationState, routes } from '@/runtime/routing/routes'
import { getLeaveMode } from '@/runtime/routing/useLeaveGuard'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useEndLogin } from '@/runtime/session/useEndLogin'
import { useUnit } from '@/runtime/site/UnitProvider'
import { parseProxyLink } from '@/unit/session/proxyRecord'
import { untilWritesHaveGone } from '@/unit/site/storeCheck'
import { isSecurityPopUpPending } from '@/unit/wire/metadata'
import { AppLoadingScreen } from './AppLoadingScreen'

/** Lets only a logged-in user through, and only when no unit asks for the compliance page first. */
export function PrivateRoute({ children }: PropsWithChildren) {
  const { user } = useAuth()
  const { pathname, search } = useLocation()
  const [heldPath, setHeldPath] = useState<string>()
  const endLogin = useEndLogin()
  // The stored metadata tells nobody of a change, but it changes as the units load.
  useUnit()

  // The portal may open its next link in this window, which changes no more than the hash.
  const isNextLink = Boolean(user && parseProxyLink(search).proxyAddress)
  useEffect(() => {
    if (!isNextLink) return
    let isWaiting = true
    void untilWritesHaveGone().then(() => isWaiting && endLogin())
    return () => {
      isWaiting = false
    }
  }, [isNextLink, endLogin])

  // A unit may join late. What is unsaved or under way comes before its question, and so does the outcome.
  const isAsking = isSecurityPopUpPending()
  if (isAsking && !heldPath && getLeaveMode()) setHeldPath(pathname)
  if (!isAsking && heldPath) setHeldPath(undefined)

  if (!user) {
    const state: LoginNavigationState = { prevSearch: search }
    return <Navigate to={routes.pages.login} state={state} replace />
  }
  if (isNextLink) return <AppLoadingScreen />
  if (isAsking && heldPath !== pathname) {
    return <Navigate to={routes.pages.securityCompliance} replace />
  }
  return children
}
