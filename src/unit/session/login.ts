import type { Dispatch } from '@/lib/reducerStore'
import type { UnitsAction } from '../site/unitsState'
import { buildCmdXml } from '../wire/buildXml'
import { postXmlBody, sendXmlCommand, type XmlCommandOptions } from '../wire/command'
import { UnsendableError } from '../wire/credentials'
import { bindToLogin, raiseLoginNumber } from '../wire/loginNumber'
import { getSecurityMode, getUnitMetadata, probeUnitMetadata, SecurityMode } from '../wire/metadata'
import { textOf, toRecord } from '../wire/reply'
import { removeEntries, SessionKey } from '../wire/sessionEntries'
import { READ_TIME_LIMIT_MS } from '../wire/timeLimit'
import { getChangeToken, removeChangeToken, setChangeToken } from '../wire/tokens'
import { buildCommandUrl, stripXmlCgi } from '../wire/urls'
import { XmlAction } from '../wire/vocabulary'
import { isXmlError, XmlError } from '../wire/xmlError'
import { hasAccessLevel } from './accessLevel'
import type { AppAction } from './appState'
import type { AuthAction } from './authState'
import type { LoginUser } from './user'

export interface AuthReply {
  /** The user's access mask. */
  authtype?: string
  authorization?: string
  language?: string
  strongpassword?: string
  session_token?: string
}

export interface LoginRequest {
  protocol: string
  /** Host and optional port. */
  address: string
  user: string
  password: string
  /** An `AccessLevel`; without it any user passes. */
  requiredLevel?: string
}

/** What `loginError` and `changePasswordResponse` can hold, beside the reason that a failure names. */
export enum AuthOutcome {
  PASSWORD_EXPIRED = 't3171',
  REFUSED = 't2258',
  LEVEL_NOT_MET = 't3117',
  UNREACHABLE = 't2259',
  HTTPS_ONLY = 't5347',
  PASSWORD_CHANGED = 't3178',
  PASSWORD_NOT_CHANGED = 't3179',
}

/** The whole login, from a clean slate. The site loads by itself once the user is in the store. */
export async function logIn(
  dispatch: { auth: Dispatch<AuthAction>; units: Dispatch<UnitsAction>; app: Dispatch<AppAction> },
  { protocol, address, user, password, requiredLevel }: LoginRequest,
): Promise<void> {
  // Nothing of a former login may reach the new address, nor the new password the former units.
  raiseLoginNumber()
  const isSameLogin = bindToLogin()
  dispatch.auth({ type: 'DROP_USER' })
  dispatch.units({ type: 'CLEAR_UNITS' })
  removeEntries(SessionKey.TOKENS, SessionKey.METADATA, SessionKey.CHANGE_TOKEN)
  // A reload ends a login without the logout steps, and leaves these behind.
  removeEntries(SessionKey.SELECTED_UNIT, SessionKey.INITIAL_UNIT)
  // From here on the session is not the older interface's, and must end with this page.
  removeEntries(SessionKey.UNIT_XML_URL)

  // The token is filed under the STORED address, which a lost session has removed.
  dispatch.app({ type: 'SET_PROTOCOL', payload: protocol })
  dispatch.app({ type: 'SET_BE_IP', payload: address })

  // The metadata decides which header the login command carries.
  const url = buildCommandUrl(protocol, address)
  await probeUnitMetadata(url)
  if (isSameLogin()) await loginUser(dispatch.auth, user, password, url, requiredLevel)
}

/** Never fails: the outcome goes to the store. */
export async function loginUser(
  dispatch: Dispatch<AuthAction>,
  user: string,
  password: string,
  url: string,
  requiredLevel?: string,
): Promise<void> {
  const isSameLogin = bindToLogin()
  dispatch({ type: 'LOGIN_USER_REQUEST' })
  const outcome = await requestLogin(url, { user, password }).then(
    (reply) => judgeLogin(reply, { user, password }, requiredLevel),
    (error) => loginError(describeFailure(error)),
  )
  if (isSameLogin()) dispatch(outcome)
}

/**
 * The probe waits neither for a slow line, nor for a browser that first asks its user whether the page
 * may reach the unit. The login then goes out without the header by which alone a strict unit lets
 * anybody in, and which only HTTPS has.
 */
async function requestLogin(url: string, credentials: Credentials): Promise<AuthReply> {
  const baseUrl = stripXmlCgi(url)
  const mayLackHeader = url.startsWith('https:') && !getUnitMetadata(baseUrl)
  const answer = requestAuth(url, credentials)
  const wasRefused = await answer.then(isRefused, isXmlError)
  const isHttpsOnly = url.startsWith('http:') && getSecurityMode(baseUrl) === SecurityMode.ENFORCING
  if (wasRefused && isHttpsOnly) {
    // The unit itself blames a header that no user has heard of.
    throw new XmlError({ code: 0, message: AuthOutcome.HTTPS_ONLY })
  }
  if (!mayLackHeader || !wasRefused) return answer

  // It has answered, so it is there, and only slow.
  await probeUnitMetadata(url, READ_TIME_LIMIT_MS)
  // Any other unit has meant the password, and could count a second refusal.
  const isStrict = getSecurityMode(baseUrl) === SecurityMode.ENFORCING
  return isStrict ? requestAuth(url, credentials) : answer
}

/** Never fails: the outcome goes to the store, and to the caller. */
export async function changePassword(
  dispatch: Dispatch<AuthAction>,
  user: string,
  oldPassword: string,
  newPassword: string,
  url: string,
): Promise<string> {
  dispatch({ type: 'CHANGE_PASSWORD_REQUEST' })
  let outcome = await sendXmlCommand({
    url,
    attributes: {
      action: XmlAction.UPDATE_PASSWORD,
      user,
      old_password: oldPassword,
      password: newPassword,
    },
  }).then(
    (reply) =>
      textOf(reply.return_code) === '0'
        ? AuthOutcome.PASSWORD_CHANGED
        : AuthOutcome.PASSWORD_NOT_CHANGED,
    describeFailure,
  )
  // A browser whose connection closes sends the command again, by then with a wrong old password.
  const wasRefused = outcome !== AuthOutcome.PASSWORD_CHANGED && outcome !== AuthOutcome.UNREACHABLE
  if (wasRefused && (await isAccepted(url, { user, password: newPassword }))) {
    outcome = AuthOutcome.PASSWORD_CHANGED
  }
  dispatch({ type: 'CHANGE_PASSWORD_RESPONSE', payload: outcome })
  if (outcome === AuthOutcome.PASSWORD_CHANGED) removeChangeToken()
  return outcome
}

/** A unit that accepts the connection and never answers must not lock the login form. */
export const WITHIN_LOGIN_TIME: XmlCommandOptions = { timeLimitMs: 60_000 }

/** Sent without a token: one that the unit has forgotten would take the place of the credentials. */
export async function requestAuth(
  url: string,
  { user, password }: Credentials,
  cfg = WITHIN_LOGIN_TIME,
): Promise<AuthReply> {
  const body = buildCmdXml({ attributes: { action: XmlAction.AUTH, user, password } })
  return toRecord<AuthReply>(await postXmlBody({ body, url, cfg }, undefined, null), {})
}

export function isPasswordExpired(reply: AuthReply): boolean {
  return reply.authtype === '-1'
}

export function isRefused(reply: AuthReply): boolean {
  return reply.authorization === '0'
}

type Credentials = Pick<LoginUser, 'user' | 'password'>

/**
 * Whether the unit lets them in, after it has refused to change the password: a browser may have
 * sent that twice. Leaves the change token as it was, which would take the place of the new password.
 */
export async function isAccepted(url: string, credentials: Credentials): Promise<boolean> {
  const changeToken = getChangeToken()
  removeChangeToken()
  const reply = await requestAuth(url, credentials).catch(() => undefined)
  if (changeToken) setChangeToken(changeToken)
  return Boolean(reply && !isPasswordExpired(reply) && !isRefused(reply))
}

function judgeLogin(
  reply: AuthReply,
  credentials: Credentials,
  requiredLevel?: string,
): AuthAction {
  const { authtype = '', language, strongpassword, session_token: sessionToken } = reply
  if (isPasswordExpired(reply)) {
    const passwordExpiredError = AuthOutcome.PASSWORD_EXPIRED
    const payload = { strongPassword: strongpassword, passwordExpiredError, sessionToken }
    return { type: 'LOGIN_PASSWORD_EXPIRED', payload }
  }
  if (isRefused(reply)) return loginError(AuthOutcome.REFUSED)
  if (requiredLevel && !hasAccessLevel(authtype, requiredLevel)) {
    return loginError(AuthOutcome.LEVEL_NOT_MET)
  }
  const payload = { ...credentials, authtype, language, strongpassword, sessionToken }
  return { type: 'LOGIN_USER_SUCCESS', payload }
}

function loginError(text: string): AuthAction {
  return { type: 'LOGIN_USER_ERROR', payload: text }
}

function describeFailure(error: unknown): string {
  const tellsReason = isXmlError(error) || error instanceof UnsendableError
  return tellsReason ? error.message : AuthOutcome.UNREACHABLE
}
