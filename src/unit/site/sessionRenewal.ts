import { getBackendIp, getUnitProtocol } from '../session/address'
import type { LoginUser } from '../session/user'
import type { XmlCommand } from '../wire/command'
import { bindToLogin, perLogin } from '../wire/loginNumber'
import { getUnitMetadata, markLoginRefused } from '../wire/metadata'
import { getSessionToken, replaceSessionToken } from '../wire/tokens'
import { buildCommandUrl, originOf, stripXmlCgi } from '../wire/urls'
import { isRead } from '../wire/vocabulary'
import { isSessionLost, isXmlError } from '../wire/xmlError'
import { heedProxy, tellSite } from './siteWatch'
import { requireSameStore } from './storeCheck'
import { getSelectedUnit } from './storedUnits'
import { readUnits } from './unitRecord'
import { deniesAccess, tryAuth } from './unitSessions'
import { getUnitUrl } from './unitUrls'

type Credentials = Pick<LoginUser, 'user' | 'password'>

/**
 * Sends a command. When a unit that the user does not work on has forgotten the session, as after a
 * restart, it opens a new one there and sends a read once more. What then fails is no lost session,
 * which would end the login, but a unit that could not be reached.
 *
 * A write that no session guards waits until the login unit has proved to be of the same store.
 */
export async function keepSession<Reply>(
  { url, attributes, cfg }: Pick<XmlCommand, 'url' | 'attributes' | 'cfg'>,
  post: () => Promise<Reply>,
): Promise<Reply> {
  const isSameLogin = bindToLogin()
  const send = () => heedProxy(url, post())
  const { action } = attributes
  const user = userOf(attributes)
  // With the old token it would be refused, and without one it would carry the credentials.
  const underWay = renewals().get(url)
  if (underWay) await underWay.catch(() => {})

  const token = getSessionToken(stripXmlCgi(url))
  const isGuarded = isRead(action) || cfg?.skipsStoreCheck || (token && !renewedTokens().has(token))
  if (user && !isGuarded) await requireSameStore(user)
  if (!isSameLogin()) throw new Error('The login has ended')

  try {
    return await send()
  } catch (cause) {
    if (!isSessionLost(cause) || !user || !isSameLogin()) throw cause
    if (endsLogin(url, isRead(action))) throw cause

    const renewal = renewSession(url, user, token)
    if (isRead(action)) {
      await renewal
      return await send().catch((error) => {
        throw isSessionLost(error) ? toSilence(error) : error
      })
    }
    // A browser sends a command again when its connection breaks: the first may have been carried out.
    await renewal.catch(() => {})
    throw new Error('t4321')
  }
}

function userOf({ user, password }: XmlCommand['attributes']): Credentials | undefined {
  return user === undefined ? undefined : { user: `${user}`, password: `${password}` }
}

const watches = new Set<{ url: string }>()

/**
 * For a watch over a restart, which knows by the lost session that the unit is back. It may end this
 * before it is over itself.
 */
export async function withoutRenewal<Result>(
  url: string,
  watch: (allowRenewal: () => void) => Promise<Result>,
): Promise<Result> {
  const watched = { url }
  watches.add(watched)
  const allowRenewal = () => void watches.delete(watched)
  return watch(allowRenewal).finally(allowRenewal)
}

let loginKeepers = 0

/**
 * For an update that keeps the user in: once the login unit has restarted, its alarms would not come
 * until the others are done. A lost session still ends a write there. Gives the call that ends this.
 */
export function renewLoginSession(): () => void {
  loginKeepers += 1
  return () => {
    loginKeepers -= 1
  }
}

/** An idle session ends at these units alone, whose polls `endsIdleLogin` has marked. */
function endsLogin(url: string, isRead: boolean): boolean {
  const loginUrl = buildCommandUrl(getUnitProtocol(), getBackendIp() ?? '')
  const loginUrls = [loginUrl, getUnitUrl(loginUrl, getSelectedUnit())]
  const watchedUrls = [...watches].map(({ url }) => url)
  const ownUrls = loginKeepers > 0 && isRead ? watchedUrls : [...loginUrls, ...watchedUrls]
  return ownUrls.some((own) => originOf(own) === originOf(url))
}

/** The logins under way, by command URL. */
const renewals = perLogin(() => new Map<string, Promise<void>>())

/** Another store's unit refuses the old session just so, and may open a new one for the same user. */
const renewedTokens = perLogin(() => new Set<string>())

/** A poll has several reads refused at once, which share one login. */
async function renewSession(url: string, user: Credentials, lostToken?: string | null) {
  const baseUrl = stripXmlCgi(url)
  const known = renewals()
  const underWay = known.get(url)
  if (underWay || getSessionToken(baseUrl) !== lostToken) return underWay
  if (getUnitMetadata(baseUrl)?.isLoginRefused) throw new Error(REFUSED)
  if (!lostToken) throw new Error('t4320')

  const renewal = logInAgain(url, user)
  known.set(url, renewal)
  const forget = () => known.delete(url)
  renewal.then(forget, forget)
  // Without a user, a session that is lost at once is not renewed again for this.
  const answer = renewal.then(() => readUnits(url, null, undefined, true))
  answer.then(tellSite.renewed, () => {})
  return renewal
}

const REFUSED = 't2015'

async function logInAgain(url: string, user: Credentials) {
  const isSameLogin = bindToLogin()
  const { reply, error } = await tryAuth(url, user)
  if (!isSameLogin()) throw new Error('The login has ended')

  if (deniesAccess(reply, error)) {
    markLoginRefused(stripXmlCgi(url))
    throw new Error(REFUSED)
  }
  if (reply) {
    if (reply.session_token) renewedTokens().add(reply.session_token)
    return replaceSessionToken(stripXmlCgi(url), reply.session_token)
  }
  throw toSilence(error)
}

/** The unit's own error, even as a cause, would raise a notice at every poll, or end the login. */
function toSilence(error: unknown) {
  return isXmlError(error) ? new Error('t4320') : error
}
