import { type ComponentType, useEffect, useMemo } from 'react'
import { notification } from '@/design/foundation/notifications/notification'
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { SelectedUnitFrame } from '@/runtime/page/SelectedUnitFrame'
import { useAuth, useAuthDispatch } from '@/runtime/session/AuthProvider'
import { useLogout } from '@/runtime/session/useLogout'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { useSelectedUnit } from '@/runtime/site/useSelectedUnit'
import { ConfigurationMenuId } from '@/unit/menus/menuIds'
import type { AuthAction } from '@/unit/session/authState'
import { loginUser } from '@/unit/session/login'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { bindToLogin, raiseLoginNumber } from '@/unit/wire/loginNumber'
import { getSessionToken } from '@/unit/wire/tokens'
import { stripXmlCgi } from '@/unit/wire/urls'
import { itemByTabRenderers } from '../rows/itemRenderers'
import { ConfigurationBody } from './ConfigurationBody'

interface ConfigurationPageProps {
  /** The wizards' pane, which stands in for the unit's own quick setup. */
  QuickSetupHub: ComponentType<{ unit: UnitRecord }>
}

const HIDDEN_MENU_ITEMS = [ConfigurationMenuId.QUICKSETUP]

export function ConfigurationPage({ QuickSetupHub }: ConfigurationPageProps) {
  const [unit, selectUnit] = useSelectedUnit()
  const writeAccess = useFeatureFlag('SystemConfigurationWrite')
  const onPasswordUpdatedForCurrentUser = useLogoutWithNewPassword()
  const ownPanes = useMemo(
    () => new Map([[ConfigurationMenuId.QUICKSETUP, QuickSetupHub]]),
    [QuickSetupHub],
  )
  useReconnectOnLeaving()

  return (
    <SelectedUnitFrame unit={unit}>
      <ConfigurationBody
        onUnitSelection={selectUnit}
        hiddenMenuItems={HIDDEN_MENU_ITEMS}
        {...{ unit, writeAccess, itemByTabRenderers, ownPanes, onPasswordUpdatedForCurrentUser }}
      />
    </SelectedUnitFrame>
  )
}

/** The unit ends a session only for a user it knows, so the logout needs a login first. */
function useLogoutWithNewPassword() {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const dispatch = useAuthDispatch()
  const logOut = useLogout()

  return async (isCurrentUser: boolean, newPassword: string) => {
    if (!isCurrentUser || !user) return
    // In one step, or every poll would start anew for the user who is about to leave.
    const dispatchAndLogOut = (action: AuthAction) => {
      dispatch(action)
      if (action.type === 'LOGIN_USER_REQUEST') return
      logOut()
      // Of reads that were refused between the change and its answer.
      notification.destroy()
    }
    // Without a session the reads under way carry the old password, and their refusal is no news.
    if (!getSessionToken(stripXmlCgi(url))) raiseLoginNumber()
    await loginUser(dispatchAndLogOut, user.user, newPassword, url, user.authtype)
  }
}

/** Names, networks and the numbers of devices may all have been changed here. */
function useReconnectOnLeaving() {
  const { dispatch } = useUnit()
  useEffect(() => {
    const isSameLogin = bindToLogin()
    return () => {
      if (isSameLogin()) dispatch({ type: 'RECONNECT' })
    }
  }, [dispatch])
}
