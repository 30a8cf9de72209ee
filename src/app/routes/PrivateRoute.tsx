import { type PropsWithChildren, useState } from 'react'
import { Navigate, useLocation } from 'react-router'
import { type LoginNavigationState, routes } from '@/runtime/routing/routes'
import { getLeaveMode } from '@/runtime/routing/useLeaveGuard'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUnit } from '@/runtime/site/UnitProvider'
import { isSecurityPopUpPending } from '@/unit/wire/metadata'

/** Lets only a logged-in user through, and only when no unit asks for the compliance page first. */
export function PrivateRoute({ children }: PropsWithChildren) {
  const { user } = useAuth()
  const { pathname, search } = useLocation()
  const [heldPath, setHeldPath] = useState<string>()
  // The stored metadata tells nobody of a change, but it changes as the units load.
  useUnit()

  // A unit may join late. What is unsaved or under way comes before its question, and so does the outcome.
  const isAsking = isSecurityPopUpPending()
  if (isAsking && !heldPath && getLeaveMode()) setHeldPath(pathname)
  if (!isAsking && heldPath) setHeldPath(undefined)

  if (!user) {
    const state: LoginNavigationState = { prevSearch: search }
    return <Navigate to={routes.pages.login} state={state} replace />
  }
  if (isAsking && heldPath !== pathname) {
    return <Navigate to={routes.pages.securityCompliance} replace />
  }
  return children
}
