import {
  createContext,
  type Dispatch,
  type PropsWithChildren,
  use,
  useEffect,
  useEffectEvent,
  useMemo,
  useReducer,
} from 'react'
import type { ViewStorage } from '@/unit/graphics/storage/ViewStorage'
import { useAuth } from '../session/AuthProvider'

export interface ScadaStorageState {
  /** It changes in place, so React sees nothing of a change to its views. */
  instance: ViewStorage | null
  isLoading: boolean
  /** Its message may be a message key. */
  storageConnectionError: Error | null
  /** Where reading again may help. */
  retry?: () => void
}

export interface ScadaAction {
  type: 'SET_SCADA_STORAGE' | 'SET_SCADA_STORAGE_ERROR'
  payload: Partial<ScadaStorageState>
}

export const INITIAL_SCADA_STORAGE: ScadaStorageState = {
  instance: null,
  isLoading: true,
  storageConnectionError: null,
}

const ERROR_PATIENCE_MS = 60_000

export const SCADAContext = createContext<{
  scadaStorage: ScadaStorageState
  scadaDispatch: Dispatch<ScadaAction>
} | null>(null)

/** Shares the storage of graphic views, which is opened once for a login. */
export function SCADAProvider({ children }: PropsWithChildren) {
  const [scadaStorage, scadaDispatch] = useReducer(mergePayload, INITIAL_SCADA_STORAGE)
  const { user } = useAuth()

  const error = scadaStorage.storageConnectionError
  const adviseUser = useEffectEvent(() => {
    if (scadaStorage.isLoading || error?.message === 't3803') return
    const payload = { storageConnectionError: new Error('t3803') }
    scadaDispatch({ type: 'SET_SCADA_STORAGE_ERROR', payload })
  })
  useEffect(() => {
    if (!user || !error) return
    const timer = setTimeout(adviseUser, ERROR_PATIENCE_MS)
    return () => clearTimeout(timer)
  }, [user, error])

  const value = useMemo(() => ({ scadaStorage, scadaDispatch }), [scadaStorage])
  return <SCADAContext value={value}>{children}</SCADAContext>
}

export function useSCADA() {
  const value = use(SCADAContext)
  if (!value) throw new Error('useSCADA must be used within a SCADAProvider')
  return value
}

function mergePayload(state: ScadaStorageState, { payload }: ScadaAction) {
  return { ...state, ...payload }
}
