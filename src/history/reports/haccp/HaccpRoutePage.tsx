/*
 * Connects the HACCP page to the router and the session. It looks up the menu path of the HACCP
 * setup for the first unit and passes a handler that navigates there.
 */
import { useNavigate } from 'react-router'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { routes } from '@/runtime/routing/routes'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { toMenuPath } from '@/unit/menus/menuPath'
import { findHaccpMenuPath } from '@/unit/reports/haccpSetup'
import { HaccpPage } from './HaccpPage'

export function HaccpRoutePage() {
  const navigate = useNavigate()
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const [loginUnit] = useUnit().units
  // Until a path is found menuIds is undefined, and so is the handler below, which disables the
  // button in the legend bar.
  const { data: menuIds } = usePoll(
    user && loginUnit && ['haccp menu', url, loginUnit, user],
    ([, ...key]) => findHaccpMenuPath(...key),
  )

  const goToConfiguration = (ids: string[]) =>
    void navigate(toMenuPath(routes.pages.configuration, ids), { state: { custom: true } })
  return (
    <HaccpPage
      loginUnit={loginUnit}
      onGoToConfigClicked={menuIds && (() => goToConfiguration(menuIds))}
    />
  )
}
