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

  const takesBasic = getUnitMetadata(stripXmlCgi(url))?.build_number !== undefined
  return takesBasic ? basicAuthFromBody(body) : {}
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
  const credential = auth ?? (user && password ? btoa(`${user}:${password}`) : undefined)
  return credential === undefined ? {} : { [AUTH_HEADER]: `${AuthScheme.BASIC} ${credential}` }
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
