import type { Dispatch } from '@/lib/reducerStore'
import { type AuthReply, isPasswordExpired, isRefused, requestAuth } from '../session/login'
import type { LoginUser } from '../session/user'
import type { XmlCommandOptions } from '../wire/command'
import { bindToLogin } from '../wire/loginNumber'
import {
  getUnitMetadata,
  markLoginRefused,
  probeUnitMetadata,
  setUnitMetadata,
} from '../wire/metadata'
import { TimeLimitError } from '../wire/timeLimit'
import { getSessionToken, getSessionTokens, listSessionUrls, setSessionToken } from '../wire/tokens'
import { hasExplicitPort, stripXmlCgi } from '../wire/urls'
import { isUserRefused } from '../wire/xmlError'
import { isNewerGeneration } from './generations'
import { heedProxy } from './siteWatch'
import { isSameAddress, type UnitNetwork, type UnitRecord } from './unitRecord'
import type { UnitsAction } from './unitsState'
import { buildNetworkUrl, findNetworkByUrl } from './unitUrls'

export interface SiteNotice {
  key: string
  values: { unit: string }
  /** Without one it is a warning. */
  error?: Error
}

export type ShowNotification = (notice: SiteNotice) => void

/** The security level is set by network URLs, which always name a port: also the login unit's. */
export function mapHostUnitSession(
  loginUrl: string,
  protocol: string,
  loginUnit: UnitRecord,
  networks: readonly UnitNetwork[],
) {
  const own = networks.find(({ addr }) => isSameAddress(addr, loginUnit.unit_addr))
  if (!own) throw new Error('The unit lists no network of its own')

  const loginBase = stripXmlCgi(loginUrl)
  const networkBase = stripXmlCgi(buildNetworkUrl(own, protocol))
  setSessionToken(networkBase, getSessionToken(loginBase))
  setUnitMetadata(networkBase, getUnitMetadata(loginBase))
}

const LATE_METADATA_LIMIT_MS = 10_000

/**
 * The login waits 3 s for its unit's metadata, and can go without it. But then the user's work would not
 * keep the session open. Tells whether it has come now.
 */
export async function readLateMetadata(loginUrl: string): Promise<boolean> {
  const loginBase = stripXmlCgi(loginUrl)
  if (getUnitMetadata(loginBase)) return false
  await probeUnitMetadata(loginUrl, LATE_METADATA_LIMIT_MS)
  return Boolean(getUnitMetadata(loginBase))
}

export async function probeUnitsMetadata(
  urls: readonly string[],
  timeLimitMs?: number,
): Promise<void> {
  const unknown = urls.filter((url) => !getUnitMetadata(stripXmlCgi(url)))
  await Promise.all(unknown.map((url) => probeUnitMetadata(url, timeLimitMs)))
}

/**
 * Opens a session on every unit that serves metadata and has not been asked yet. Gives, by URL,
 * the units that let the time run out: nobody should wait for those a second time.
 */
export async function authenticateUnits(
  dispatch: Dispatch<UnitsAction>,
  urls: readonly string[],
  networks: readonly UnitNetwork[],
  loginUnit: UnitRecord,
  user: LoginUser,
  showNotification: ShowNotification,
  limit?: XmlCommandOptions,
): Promise<Map<string, Error>> {
  const isSameLogin = bindToLogin()
  const timedOut = new Map<string, Error>()
  // Two units can be listed at one address, by mistake.
  const asked = [...new Set(urls.filter(needsSession))]
  const results = await Promise.all(asked.map((url) => tryAuth(url, user, limit)))
  if (results.length === 0 || !isSameLogin()) return timedOut

  for (const { url, reply, error } of results) {
    const unit = stripXmlCgi(url)
    setSessionToken(unit, reply?.session_token)
    if (deniesAccess(reply, error)) markLoginRefused(unit)
    if (error) {
      showNotification({ key: 't4099', values: { unit }, error })
      if (error instanceof TimeLimitError) timedOut.set(url, error)
    } else if (isPasswordExpired(reply)) {
      showNotification({ key: 't3657', values: { unit } })
    } else if (isRefused(reply)) {
      // By position for a unit that is reached at its second or third host.
      const network =
        findNetworkByUrl(isNewerGeneration([loginUnit]), url, networks) ??
        networks[urls.indexOf(url)]
      if (network) dispatch({ type: 'UNAUTHORIZED_UNITS', payload: [network] })
      showNotification({ key: 't3658', values: { unit } })
    }
  }
  for (const unit of listUnitsLeftOut()) showNotification({ key: 't3659', values: { unit } })
  return timedOut
}

export function deniesAccess(reply?: AuthReply, error?: Error): boolean {
  if (reply) return isRefused(reply) || isPasswordExpired(reply)
  return isUserRefused(error)
}

function needsSession(url: string): boolean {
  const baseUrl = stripXmlCgi(url)
  return Boolean(getUnitMetadata(baseUrl)) && getSessionToken(baseUrl) === undefined
}

type AuthResult = { url: string } & (
  | { reply: AuthReply; error?: undefined }
  | { reply?: undefined; error: Error }
)

export function tryAuth(
  url: string,
  user: Pick<LoginUser, 'user' | 'password'>,
  limit?: XmlCommandOptions,
): Promise<AuthResult> {
  return heedProxy(url, requestAuth(url, user, limit)).then(
    (reply) => ({ url, reply }),
    (error: Error) => ({ url, error }),
  )
}

/** The units without a token, on a site where others have one. */
function listUnitsLeftOut(): string[] {
  const tokens = getSessionTokens()
  if (listSessionUrls(tokens).length === 0) return []
  return Object.keys(tokens).filter((baseUrl) => !tokens[baseUrl] && hasExplicitPort(baseUrl))
}
