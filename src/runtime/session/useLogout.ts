import { useNavigate } from 'react-router'
import { useSWRConfig } from 'swr'
import { persistentStore } from '@/lib/stores'
import { logoutUser } from '@/unit/session/logout'
import { resetProxyConfig } from '@/unit/wire/proxy'
import { endMute } from '../alarms/alarmPreferences'
import { useSCADA } from '../graphics-storage/SCADAProvider'
import { routes } from '../routing/routes'
import { PERSISTED_KEYS } from '../settings/constants'
import { useUnit } from '../site/UnitProvider'
import { useApp } from './AppStateProvider'
import { useAuthDispatch } from './AuthProvider'

/** Gives the call that ends the login on purpose, forgets its site, and leads to the login page. */
export function useLogout(): () => void {
  const { scadaDispatch } = useSCADA()
  const authDispatch = useAuthDispatch()
  const { dispatch: unitsDispatch } = useUnit()
  const [{ xmlBackendIp }, appDispatch] = useApp()
  const { unload } = useSWRConfig()
  const navigate = useNavigate()

  return () => {
    endMute(xmlBackendIp)
    scadaDispatch({
      type: 'SET_SCADA_STORAGE',
      payload: { instance: null, isLoading: false, storageConnectionError: null },
    })
    // Before the proxy is reset: the commands that end the sessions still go through it.
    logoutUser(authDispatch, unitsDispatch, appDispatch)
    unload({ revalidate: false })
    persistentStore.remove(PERSISTED_KEYS.language)
    persistentStore.remove(PERSISTED_KEYS.proxy)
    resetProxyConfig()
    void navigate(routes.pages.login)
  }
}
