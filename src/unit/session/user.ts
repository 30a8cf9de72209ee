import { sessionStore } from '@/lib/stores'
import { SessionKey } from '../wire/sessionEntries'
import { setSessionToken } from '../wire/tokens'
import { getBackendIp, getUnitProtocol } from './address'

export interface LoginUser {
  user: string
  /** Held in memory only. */
  password: string
  /** The access mask, as decimal text. */
  authtype: string
  /** The three-letter code that commands carry as `lang`. */
  language?: string
  /** The unit's name for that language. */
  fullLanguage?: string
  strongpassword?: string
  sessionToken?: string
  /** Tells `storeUserSession` to leave the tokens alone. */
  skipSessionTokenAddition?: boolean
}

/** The attributes by which a command names its user. Without a user none of them is written. */
export function credentialsOf(
  user: Pick<LoginUser, 'user' | 'password' | 'language'> | null | undefined,
) {
  return { user: user?.user, password: user?.password, lang: user?.language }
}

/** Writes everything but the password. */
export function storeUserSession(user: LoginUser) {
  sessionStore.set(SessionKey.AUTH_LEVEL, user.authtype)
  sessionStore.set(SessionKey.USER, user.user ?? '')
  sessionStore.set(SessionKey.LANGUAGE, user.language ?? '')
  sessionStore.set(SessionKey.FULL_LANGUAGE, user.fullLanguage ?? '')
  if (!user.skipSessionTokenAddition) {
    setSessionToken(`${getUnitProtocol()}//${getBackendIp()}`, user.sessionToken)
  }
}

/** Finds only a user whom the older interface logged in, since nobody else stores a password. */
export function readUserFromSession(): LoginUser | null {
  const authtype = sessionStore.get(SessionKey.AUTH_LEVEL)
  const user = sessionStore.get(SessionKey.USER)
  const password = sessionStore.get(SessionKey.PASSWORD)
  if (!authtype || user === undefined || password === undefined) return null

  const language = sessionStore.get(SessionKey.LANGUAGE)
  const fullLanguage = sessionStore.get(SessionKey.FULL_LANGUAGE)
  return { user, password, authtype, language, fullLanguage }
}
