import type { PropsWithChildren } from 'react'
import { Navigate, useLocation } from 'react-router'
import { type LoginNavigationState, routes } from '@/runtime/routing/routes'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUnit } from '@/runtime/site/UnitProvider'
import { isSecurityPopUpPending } from '@/unit/wire/metadata'

/** Lets only a logged-in user through, and only when no unit asks for the compliance page first. */
export function PrivateRoute({ children }: PropsWithChildren) {
  const { user } = useAuth()
  const { search } = useLocation()
  // The stored metadata tells nobody of a change, but it changes as the units load.
  useUnit()

  if (!user) {
    const state: LoginNavigationState = { prevSearch: search }
    return <Navigate to={routes.pages.login} state={state} replace />
  }
  if (isSecurityPopUpPending()) return <Navigate to={routes.pages.securityCompliance} replace />
  return children
}
