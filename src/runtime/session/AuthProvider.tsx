import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useMemo,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react'
import { isDeepEqual } from '@/lib/equality'
import type { Dispatch } from '@/lib/reducerStore'
import { type AuthAction, type AuthState, createAuthStore } from '@/unit/session/authState'
import type { LoginUser } from '@/unit/session/user'
import { prepareTexts } from '../messages/i18n'

export const AuthStateContext = createContext<AuthState | null>(null)
export const AuthDispatchContext = createContext<Dispatch<AuthAction> | null>(null)

export interface AuthProviderProps {
  /** A user who is logged in already, as on a page opened from the unit's older interface. */
  user?: LoginUser | null
  children?: ReactNode
}

export function AuthProvider({ user, children }: AuthProviderProps) {
  const [{ subscribe, getState, dispatch }] = useState(() => createAuthStore(user, prepareTexts))
  const state = useSyncExternalStore(subscribe, getState)

  // By content: such a page reads its user from the store anew at every drawing.
  const admitted = useRef<LoginUser>(undefined)
  useEffect(() => {
    if (!user || isDeepEqual(user, admitted.current)) return
    admitted.current = user
    dispatch({ type: 'LOGIN_USER_SUCCESS', payload: { ...user, skipSessionTokenAddition: true } })
  }, [user, dispatch])

  return (
    <AuthDispatchContext value={dispatch}>
      <AuthStateContext value={state}>{children}</AuthStateContext>
    </AuthDispatchContext>
  )
}

export function useAuth() {
  const state = useContext(AuthStateContext)
  const dispatch = useContext(AuthDispatchContext)
  if (!state || !dispatch) throw new Error('useAuth must be used within a AuthProvider')
  return useMemo(() => ({ ...state, dispatch }), [state, dispatch])
}

export function useAuthDispatch(): Dispatch<AuthAction> {
  const dispatch = useContext(AuthDispatchContext)
  if (!dispatch) throw new Error('useAuthDispatch must be used within a AuthProvider')
  return dispatch
}
