import { getUnitLanguageCode } from '@/lib/languageCodes'
import { createReducerStore } from '@/lib/reducerStore'
import { sessionStore } from '@/lib/stores'
import { adoptLogin } from '../wire/loginNumber'
import { getMetadataMap, SecurityMode } from '../wire/metadata'
import { removeEntries, SessionKey } from '../wire/sessionEntries'
import { setChangeToken } from '../wire/tokens'
import { clearSession } from './logout'
import { type LoginUser, readUserFromSession, storeUserSession } from './user'

export interface AuthState {
  /** Whoever is held here counts as logged in. */
  user: LoginUser | null
  /** Progress of the last login or password change. */
  loginState: 'initial' | 'busy' | 'done'
  /** A message key, or the unit's own message. */
  loginError: string | null
  /** "1" when the unit of the last expired login requires a strong password. */
  strongPassword?: string
  /** A message key, or the unit's own message. */
  changePasswordResponse: string | null
}

export type AuthAction =
  /** Forgets the user without the logout steps. */
  | { type: 'DROP_USER' }
  | { type: 'LOGIN_USER_REQUEST' }
  | { type: 'LOGIN_USER_SUCCESS'; payload: LoginUser }
  | { type: 'LOGIN_USER_ERROR'; payload: string }
  | {
      type: 'LOGIN_PASSWORD_EXPIRED'
      payload: { strongPassword?: string; passwordExpiredError: string; sessionToken?: string }
    }
  | { type: 'CLEAR_LOGIN_ERROR' }
  | { type: 'LOGOUT_USER' }
  | { type: 'RESET_LOGOUT_USER' }
  | { type: 'CHANGE_PASSWORD_REQUEST' }
  | { type: 'CHANGE_PASSWORD_RESPONSE'; payload: string }

/** The texts come while the site loads; the login pages stay English. */
type PrepareLanguage = (languageName?: string) => void

/** In this mode a password change needs no token. */
export const DEFAULT_SECURITY_MODE = SecurityMode.COMPATIBLE

export function createAuthStore(user?: LoginUser | null, prepareLanguage?: PrepareLanguage) {
  const admitted = user ?? readUserFromSession()
  if (user) adoptLogin()
  if (!admitted) forgetFormerSession()
  return createReducerStore<AuthState, AuthAction>(
    (state, action) => authReducer(state, action, prepareLanguage),
    {
      user: admitted,
      loginState: 'initial',
      loginError: null,
      changePasswordResponse: null,
    },
  )
}

/**
 * A tab that is reopened, reloaded or copied still holds the units' sessions, and whoever sits there would
 * need no password. Where the older interface has placed a unit's address, the session is its own.
 */
function forgetFormerSession() {
  if (sessionStore.get(SessionKey.UNIT_XML_URL)) return
  removeEntries(SessionKey.TOKENS, SessionKey.CHANGE_TOKEN, SessionKey.AUTH_LEVEL)
}

/** Stores and sends as it goes: never hand it to `useReducer`, which may run an action twice. */
export function authReducer(
  state: AuthState,
  action: AuthAction,
  prepareLanguage?: PrepareLanguage,
): AuthState {
  switch (action.type) {
    case 'DROP_USER':
      return { ...state, user: null }
    case 'LOGIN_USER_REQUEST':
      return { ...state, loginState: 'busy', loginError: null }
    case 'LOGIN_USER_SUCCESS':
      return { ...state, user: admit(action.payload, prepareLanguage), loginState: 'done' }
    case 'LOGIN_USER_ERROR':
      return { ...state, user: null, loginError: action.payload, loginState: 'done' }
    case 'LOGIN_PASSWORD_EXPIRED': {
      const { strongPassword, passwordExpiredError: loginError, sessionToken } = action.payload
      if (sessionToken && needsChangeToken()) setChangeToken(sessionToken)
      return { ...state, user: null, loginError, strongPassword, loginState: 'done' }
    }
    case 'CLEAR_LOGIN_ERROR':
      return { ...state, loginError: null }
    case 'LOGOUT_USER':
    case 'RESET_LOGOUT_USER':
      void clearSession(action.type === 'RESET_LOGOUT_USER')
      return { ...state, user: null, changePasswordResponse: null }
    case 'CHANGE_PASSWORD_REQUEST':
      return { ...state, loginState: 'busy', changePasswordResponse: null }
    case 'CHANGE_PASSWORD_RESPONSE':
      return { ...state, changePasswordResponse: action.payload, loginState: 'done' }
    default:
      throw new Error('Unhandled action type')
  }
}

function admit(candidate: LoginUser, prepareLanguage?: PrepareLanguage): LoginUser {
  // A fresh login names its language in `language`; a restored user has the code there already.
  const fullLanguage = candidate.fullLanguage || candidate.language
  const user = { ...candidate, fullLanguage, language: getUnitLanguageCode(fullLanguage) }
  prepareLanguage?.(fullLanguage)
  storeUserSession(user)
  adoptLogin()
  return user
}

function needsChangeToken(): boolean {
  // A login begins with an empty map, so the first entry is the login unit's.
  const [metadata] = Object.values(getMetadataMap())
  return metadata?.mode?.security !== DEFAULT_SECURITY_MODE
}
