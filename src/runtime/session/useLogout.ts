import { useNavigate } from 'react-router'
import { persistentStore } from '@/lib/stores'
import { resetProxyConfig } from '@/unit/wire/proxy'
import { useSCADA } from '../graphics-storage/SCADAProvider'
import { routes } from '../routing/routes'
import { PERSISTED_KEYS } from '../settings/constants'
import { useUnit } from '../site/UnitProvider'
import { useApp } from './AppStateProvider'
import { useEndLogin } from './useEndLogin'

/** Gives the call that ends the login on purpose, forgets its site, and leads to the login page. */
export function useLogout(): () => void {
  const { scadaDispatch } = useSCADA()
  const endLogin = useEndLogin()
  const { dispatch: unitsDispatch } = useUnit()
  const [, appDispatch] = useApp()
  const navigate = useNavigate()

  return () => {
    scadaDispatch({
      type: 'SET_SCADA_STORAGE',
      payload: { instance: null, isLoading: false, storageConnectionError: null },
    })
    // Before the proxy is reset: the commands that end the sessions still go through it.
    endLogin(unitsDispatch, appDispatch)
    persistentStore.remove(PERSISTED_KEYS.language)
    persistentStore.remove(PERSISTED_KEYS.proxy)
    resetProxyConfig()
    void navigate(routes.pages.login)
  }
}
