import { sessionStore } from '@/lib/stores'
import { SessionKey } from './sessionEntries'

/** By base URL. Null marks a unit that was asked and gave no token. */
export type SessionTokens = Record<string, string | null>

export function getSessionTokens(): SessionTokens {
  return sessionStore.getJson<SessionTokens>(SessionKey.TOKENS) ?? {}
}

export function getSessionToken(baseUrl: string): string | null | undefined {
  return getSessionTokens()[baseUrl]
}

/** The first token that arrives for a unit is the one that stays. */
export function setSessionToken(baseUrl: string, token: string | null = null) {
  const tokens = getSessionTokens()
  if (!tokens[baseUrl]) sessionStore.setJson(SessionKey.TOKENS, { ...tokens, [baseUrl]: token })
}

/** For a new login at a unit that has forgotten the session of the first. */
export function replaceSessionToken(baseUrl: string, token: string | null = null) {
  sessionStore.setJson(SessionKey.TOKENS, { ...getSessionTokens(), [baseUrl]: token })
}

/** Lets a unit that gave no token be asked for one again. */
export function forgetMissingToken(baseUrl: string) {
  const { [baseUrl]: token, ...others } = getSessionTokens()
  if (token === null) sessionStore.setJson(SessionKey.TOKENS, others)
}

export function clearSessionTokens() {
  sessionStore.remove(SessionKey.TOKENS)
}

/** The base URLs that hold a token. */
export function listSessionUrls(tokens = getSessionTokens()): string[] {
  return Object.keys(tokens).filter((baseUrl) => tokens[baseUrl])
}

/** The token of a login with an expired password. It authorises the change, and names no unit. */
export function getChangeToken(): string | undefined {
  return sessionStore.get(SessionKey.CHANGE_TOKEN)
}

export function setChangeToken(token: string) {
  sessionStore.set(SessionKey.CHANGE_TOKEN, token)
}

export function removeChangeToken() {
  sessionStore.remove(SessionKey.CHANGE_TOKEN)
}
