/*
 * Settles on whose behalf a command runs. Login, password change and the two ways to end a session
 * are handled here directly, while any other command must first get its user from authorize. A
 * user is looked for by session token, then by the proxy's word, then by name and password, as far
 * as the security level allows. Sessions lie in the unit's own map under their token, with the
 * user's record and the time of last use. Refusals are thrown, and answerCommand turns them into
 * error answers.
 */
import { randomBytes } from 'node:crypto'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { SessionCmd, XmlAction } from '@/unit/wire/vocabulary'
import type { UserRecord } from '../records'
import type { Unit } from '../state'
import { type Command, Refusal, reply, required } from './command'
import type { XmlElement } from './xml'

export const SESSION_TIMEOUT = 15 * 60_000
export const SESSION_COMMAND = 'session_cmd'

/**
 * Asks for a digit, a small and a capital letter and one character that is none of these, in 8 to
 * 100 characters without white space.
 */
const STRONG_PASSWORD = /^(?=.*\d)(?=.*[a-z])(?=.*[A-Z])(?=.*[^a-zA-Z\d])\S{8,100}$/

/** The commands that need no logged-in user, because they make or end one. */
export const ACCESS_COMMANDS = new Map<string, (unit: Unit, command: Command) => XmlElement>([
  [XmlAction.AUTH, logIn],
  [XmlAction.UPDATE_PASSWORD, changePassword],
  [XmlAction.LOG_OUT, endSession],
  [SESSION_COMMAND, clearSession],
])

/** The user behind any other command, by the rules of the unit's security level. */
export function authorize(unit: Unit, command: Command): UserRecord {
  const { user: name, password } = command.attributes
  const isEnforcing = unit.record.security === 'enforcing'
  // Comes before the session lookup, so credentials spoil even a command with a valid token, and
  // do not renew its session.
  if (isEnforcing && (name || password)) throw refused('Credentials are not accepted in a command')

  const known = sessionUser(unit, command) ?? vouchedUser(unit, command)
  if (isEnforcing && !known) throw sessionEnded()
  const user = known ?? findUser(unit, name, password)
  // An expired user can hold a session, but it is turned away here and so serves for little more
  // than changing the password.
  if (!user || user.expired) throw refused('Failed authorization')
  return user
}

export function isTooWeak({ record }: Unit, password: string) {
  return record.strongPasswords && !STRONG_PASSWORD.test(password)
}

function logIn(unit: Unit, command: Command) {
  // The order matters: credentials are read only if neither session nor proxy names a user, so a
  // missing header is no error before that.
  const user =
    sessionUser(unit, command) ??
    vouchedUser(unit, command) ??
    findUser(unit, ...loginCredentials(unit, command))
  if (!user) return reply({ authtype: 0, authorization: 0 })
  return reply({
    authtype: user.expired ? -1 : user.authtype,
    authorization: user.expired ? 0 : 1,
    language: user.language ?? 'English',
    strongpassword: unit.record.strongPasswords ? 1 : 0,
    // Over plain HTTP a client cannot present a token, yet would stop sending its password.
    session_token: usesTokens(unit) && command.secure ? openSession(unit, user) : undefined,
  })
}

function changePassword(unit: Unit, command: Command) {
  const holder = sessionUser(unit, command)
  if (unit.record.security === 'enforcing' && !holder) throw sessionEnded()

  const oldPassword = required(command, 'old_password')
  const password = required(command, 'password')
  // The old password is checked even for the holder of a session, whose name takes precedence over
  // the one in the command.
  const user = findUser(unit, holder?.user ?? command.attributes.user, oldPassword)
  if (!user || isTooWeak(unit, password) || password === oldPassword)
    return reply({ return_code: 1 })

  // Must run before the next line clears the flag. The session from an expired login ends here, so
  // the user has to log in anew.
  if (user.expired) endSession(unit, command)
  // Changes the record in place, so other sessions that refer to it see the new state.
  Object.assign(user, { password, expired: false })
  return reply({ return_code: 0 })
}

function openSession(unit: Unit, user: UserRecord) {
  // A page that was merely closed never ends its session.
  for (const [token, session] of unit.sessions) {
    // A Map allows entries to be deleted while it is being iterated.
    if (hasExpired(unit, session)) unit.sessions.delete(token)
  }
  const token = randomBytes(16).toString('hex')
  unit.sessions.set(token, { user, lastUsedAt: unit.site.now() })
  return token
}

function clearSession(unit: Unit, command: Command) {
  if (command.attributes.session_cmd === SessionCmd.CLEAR) return endSession(unit, command)
  throw new Refusal(XmlErrorCode.COMMAND_ATTR, 'Invalid attribute session_cmd')
}

/** Never fails: the login unit is told twice, under both of its addresses. */
function endSession(unit: Unit, { authHeader = '' }: Command) {
  unit.sessions.delete(authHeader)
  return reply()
}

function sessionUser(unit: Unit, { authHeader, attributes }: Command) {
  // A Basic header carries login credentials, not a token.
  if (!authHeader || authHeader.startsWith('Basic ')) return undefined
  const session = unit.sessions.get(authHeader)
  if (!session || hasExpired(unit, session)) {
    unit.sessions.delete(authHeader)
    // Where tokens are in use, an unknown or expired one ends the command. Elsewhere it is ignored
    // and the other ways to find a user still get their turn.
    if (usesTokens(unit)) throw sessionEnded()
    return undefined
  }
  if (attributes.session_update !== 'no') session.lastUsedAt = unit.site.now()
  return session.user
}

function hasExpired(unit: Unit, { lastUsedAt }: { lastUsedAt: number }) {
  // At exactly 15 minutes, 900,000 ms, the session is still good.
  return unit.site.now() - lastUsedAt > SESSION_TIMEOUT
}

function vouchedUser(unit: Unit, { proxyUser, attributes }: Command) {
  // A user named in the command takes precedence over the one the proxy vouches for.
  if (attributes.user) return undefined
  return unit.users.find(({ user, refused }) => user === proxyUser && !refused)
}

/**
 * The ampersand is unescaped last, so that an escaped "&amp;lt;" becomes "&lt;" and not "<".
 */
function loginCredentials(unit: Unit, { authHeader, attributes }: Command): [string?, string?] {
  if (unit.record.security !== 'enforcing') return [attributes.user, attributes.password]
  if (!authHeader) throw refused('A login needs the authentication header')
  // Clients take the two values from the command's text, still escaped.
  const [user, ...password] = Buffer.from(authHeader.slice('Basic '.length), 'base64')
    .toString('latin1')
    .replaceAll('&lt;', '<')
    .replaceAll('&quot;', '"')
    .replaceAll('&amp;', '&')
    .split(':')
  // Only the first colon separates: "Str0ng:enough" was split in two and is joined again.
  return [user, password.join(':')]
}

/**
 * A refused user looks the same as an unknown name or a wrong password.
 */
function findUser(unit: Unit, name?: string, password?: string) {
  return unit.users.find(
    (user) => user.user === name && user.password === password && !user.refused,
  )
}

function usesTokens({ record }: Unit) {
  return record.security === 'migration' || record.security === 'enforcing'
}

function refused(message: string) {
  return new Refusal(XmlErrorCode.FAILED_AUTHORIZATION, message)
}

/**
 * Has a code of its own, 100 in the tests, which sets a lost session apart from failed credentials
 * with 15.
 */
function sessionEnded() {
  return new Refusal(XmlErrorCode.INVALID_USER_REQUEST, 'Invalid user request')
}
