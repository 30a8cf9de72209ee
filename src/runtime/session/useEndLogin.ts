import { useCallback } from 'react'
import { useSWRConfig } from 'swr'
import type { Dispatch } from '@/lib/reducerStore'
import { getBackendIp } from '@/unit/session/address'
import type { AppAction } from '@/unit/session/appState'
import { logoutUser } from '@/unit/session/logout'
import type { UnitsAction } from '@/unit/site/unitsState'
import { endMute } from '../alarms/alarmPreferences'
import { useAuthDispatch } from './AuthProvider'

/**
 * Gives the call by which every login ends, for whatever reason. The next one may find another store at
 * the same address, so neither the mute nor what the cache holds goes along.
 */
export function useEndLogin() {
  const authDispatch = useAuthDispatch()
  const { unload } = useSWRConfig()
  return useCallback(
    (unitsDispatch?: Dispatch<UnitsAction>, appDispatch?: Dispatch<AppAction>) => {
      endMute(getBackendIp() ?? '')
      logoutUser(authDispatch, unitsDispatch, appDispatch)
      unload({ revalidate: false })
    },
    [authDispatch, unload],
  )
}
