/*
 * Gives the layout a function that logs the user out; nothing happens until it is called. It
 * silences the alarm sound, drops the graphics storage, ends the sessions, clears cached and
 * persisted data and then opens the login page. The steps run in one go, none awaited, and their
 * order matters around the proxy.
 */
import { useNavigate } from 'react-router'
import { useSWRConfig } from 'swr'
import { persistentStore } from '@/lib/stores'
import { useSCADA } from '@/runtime/graphics-storage/SCADAProvider'
import { routes } from '@/runtime/routing/routes'
import { useApp } from '@/runtime/session/AppStateProvider'
import { useAuthDispatch } from '@/runtime/session/AuthProvider'
import { PERSISTED_KEYS } from '@/runtime/settings/constants'
import { useUnit } from '@/runtime/site/UnitProvider'
import { logoutUser } from '@/unit/session/logout'
import { resetProxyConfig } from '@/unit/wire/proxy'
import type { AlarmSound } from './alarm-sound/alarmSound'

export function useLogout(sound: AlarmSound) {
  const { scadaDispatch } = useSCADA()
  const authDispatch = useAuthDispatch()
  const { dispatch: unitsDispatch } = useUnit()
  const [, appDispatch] = useApp()
  const { unload } = useSWRConfig()
  const navigate = useNavigate()

  return () => {
    sound.resetForLogout()
    scadaDispatch({
      type: 'SET_SCADA_STORAGE',
      payload: { instance: null, isLoading: false, storageConnectionError: null },
    })
    // Before the proxy is reset: the commands that end the sessions still go through it.
    logoutUser(authDispatch, unitsDispatch, appDispatch)
    // No revalidation: the data belongs to the login that has just been ended, so fetching it anew
    // would serve nobody.
    unload({ revalidate: false })
    persistentStore.remove(PERSISTED_KEYS.language)
    persistentStore.remove(PERSISTED_KEYS.proxy)
    resetProxyConfig()
    navigate(routes.pages.login)
  }
}
