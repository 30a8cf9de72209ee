import { useEffect, useEffectEvent } from 'react'
import { notification } from '@/design/foundation/notifications/notification'
import { endFormerMute } from '@/runtime/alarms/alarmPreferences'
import { useApp } from '@/runtime/session/AppStateProvider'
import { useAuth } from '@/runtime/session/AuthProvider'
import { LINK_NOTICE } from '@/runtime/session/lostSession'
import { getSetting } from '@/runtime/settings/settings'
import { useUnit } from '@/runtime/site/UnitProvider'
import { recordSiteAccess } from '@/unit/address-book/entries'
import { AccessLevel } from '@/unit/session/accessLevel'
import { logIn } from '@/unit/session/login'
import { LoadState } from '@/unit/site/unitsState'

export const [TARGET_LEVEL_NAME, TARGET_LEVEL] = Object.entries(AccessLevel).find(
  ([name]) => name === getSetting('TARGET_ACCESS_LEVEL'),
) ?? ['SUPERVISOR', AccessLevel.SUPERVISOR]

/** The login operation. Its outcome arrives in the login store, and then in the units store. */
export function useLogin() {
  const { dispatch: auth, user: heldUser } = useAuth()
  const { dispatch: units, loadState, loadError } = useUnit()
  const [{ protocol, xmlBackendIp: ipAddress, proxy }, app] = useApp()

  // Reads made for a user who is still held would carry the password to the next address typed.
  useEffect(() => {
    if (loadError) auth({ type: 'DROP_USER' })
  }, [loadError, auth])

  // Not later: the routes name the site's entry as soon as the units are known.
  const recordVisit = useEffectEvent((user: string) => {
    // Nobody reaches the unit there without the proxy's link.
    if (proxy?.proxyAddress) return
    recordSiteAccess({ protocol: { label: protocol, value: protocol }, ipAddress, user })
  })
  const visitor = loadState === LoadState.DONE && !loadError ? heldUser : null
  useEffect(() => {
    if (visitor) recordVisit(visitor.user)
  }, [visitor])

  return ({ user, password, ip }: { user: string; password: string; ip: string }) => {
    notification.close(LINK_NOTICE)
    const report: typeof auth = (action) => {
      if (action.type === 'LOGIN_USER_SUCCESS') {
        endFormerMute(ip)
        // Fetched while the site's units load: most logins lead there.
        import('../home/HomePage').catch(() => {})
      }
      auth(action)
    }
    return logIn(
      { auth: report, units, app },
      { protocol, address: ip, user, password, requiredLevel: TARGET_LEVEL },
    )
  }
}
