import { isBinaryString } from '@/lib/base64'
import { getUnitMetadata } from './metadata'
import { getChangeToken, getSessionToken } from './tokens'
import { stripXmlCgi } from './urls'
import { AuthScheme } from './vocabulary'

const AUTH_HEADER = 'rzhm-auth'

/** Follows the unit's own URL, also when the command travels through the proxy. */
export function buildAuthHeader(
  url: string,
  body: string,
  sessionToken = getSessionToken(stripXmlCgi(url)),
): Record<string, string> {
  if (!url.includes('https://')) return {}

  const token = sessionToken || getChangeToken()
  if (token) return { [AUTH_HEADER]: token }

  return takesBasic(url) ? basicAuthFromBody(body) : {}
}

function takesBasic(url: string) {
  return url.includes('https://') && getUnitMetadata(stripXmlCgi(url))?.build_number !== undefined
}

/** For the choice of a user's name or password: whether the unit could be sent it at a login. */
export function canLogInWith(url: string, nameOrPassword: string): boolean {
  return !takesBasic(url) || isBinaryString(nameOrPassword)
}

/**
 * The units expect the values as they stand in the command, still XML-escaped. Names match by
 * their ending, so that a password change is authorised by its `old_password`.
 */
export function basicAuthFromBody(body: string): Record<string, string> {
  const attributes = [...(body.match(START_TAG)?.[0] ?? '').matchAll(ATTRIBUTE)]
  const [auth, user, password] = ['auth', 'user', 'password'].map(
    (ending) => attributes.find(([, name]) => name?.endsWith(ending))?.[2],
  )
  const credential = auth ?? (user && password ? encode(`${user}:${password}`) : undefined)
  return credential === undefined ? {} : { [AUTH_HEADER]: `${AuthScheme.BASIC} ${credential}` }
}

/** A user name or password that no Basic credential can hold. */
export class UnsendableError extends Error {
  override message = 't5344'
}

function encode(credential: string) {
  // Nobody knows how a unit would read a letter beyond Latin-1.
  if (!isBinaryString(credential)) throw new UnsendableError()
  return btoa(credential)
}

export function hasPassword(body: string): boolean {
  return /\bpassword="[^"]/.test(body.match(START_TAG)?.[0] ?? '')
}

/** A unit that enforces tokens refuses a command that still names its user. */
export function removeCredentials(body: string): string {
  return body.replace(START_TAG, (startTag) =>
    startTag.replace(ATTRIBUTE, (attribute, name) =>
      name === 'user' || name === 'password' ? '' : attribute,
    ),
  )
}

// Attribute by attribute, so that a value or a child which merely looks like one is never taken.
const ATTRIBUTE = /([\w:.-]+)="([^"]*)"/g
const START_TAG = /<cmd(?:\s*[\w:.-]+="[^"]*")*/
