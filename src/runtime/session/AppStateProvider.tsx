import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useMemo,
  useState,
  useSyncExternalStore,
} from 'react'
import type { Dispatch } from '@/lib/reducerStore'
import {
  type AppAction,
  type AppState,
  createAppStore,
  findLaunchAddress,
  readInitialAppState,
} from '@/unit/session/appState'

type AppPair = readonly [AppState, Dispatch<AppAction>]

// Reading the state as the page starts also puts the stored proxy settings into force.
const DEFAULT_PAIR: AppPair = [{ ...readInitialAppState(), loginUrlInfo: '' }, () => {}]

export const AppStateContext = createContext(DEFAULT_PAIR)

export interface AppStateProviderProps {
  /** The address that the page was opened for. */
  presetState?: { xmlBackendIp?: string }
  children?: ReactNode
}

export function AppStateProvider({ presetState, children }: AppStateProviderProps) {
  const presetIp = presetState?.xmlBackendIp
  const [{ subscribe, getState, dispatch }] = useState(() => createAppStore(presetIp))
  const state = useSyncExternalStore(subscribe, getState)

  const launchAddress = findLaunchAddress(presetIp, null)
  useEffect(() => {
    if (launchAddress) dispatch({ type: 'SET_BE_IP', payload: launchAddress })
  }, [launchAddress, dispatch])

  const pair = useMemo<AppPair>(() => [state, dispatch], [state, dispatch])
  return <AppStateContext value={pair}>{children}</AppStateContext>
}

export function useApp(): AppPair {
  const pair = useContext(AppStateContext)
  if (pair === DEFAULT_PAIR) throw new Error('useApp must be used within a AppStateProvider')
  return pair
}
