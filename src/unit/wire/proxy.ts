import { splitUrl, stripXmlCgi } from './urls'
import { AuthScheme } from './vocabulary'

export interface ProxySettings {
  /** Host and optional port of the cloud proxy. */
  proxyAddress?: string | null
  siteId?: string | null
  /** The bearer token. It lives in memory only. */
  token?: string | null
  deviceGuid?: string | null
  companyGuid?: string | null
  protocol?: string | null
}

export interface ProxyConfig extends ProxySettings {
  proxyEnabled: boolean
}

/** Names a unit to the proxy. */
interface ProxyLocator extends Omit<ProxySettings, 'proxyAddress' | 'token'> {
  /** The unit's host and optional port. */
  address: string
  /** Asks for the unit's metadata in place of sending a command. */
  metadata?: true
  /** Asks for this file of the unit. */
  request?: string
}

/** The proxy no longer takes the token that its link has brought. No unit has had the command. */
export class ExpiredTokenError extends Error {
  override message = 'The token of the cloud proxy has expired'
}

const NO_PROXY: ProxyConfig = {
  proxyAddress: null,
  siteId: null,
  token: null,
  deviceGuid: null,
  companyGuid: null,
  protocol: null,
  proxyEnabled: false,
}

let config = NO_PROXY

export function getProxyConfig(): ProxyConfig {
  return { ...config }
}

export function setProxyConfig(settings: ProxySettings) {
  const { proxyAddress, siteId, token, deviceGuid, companyGuid, protocol } = settings
  config = isProxyAddress(proxyAddress)
    ? { proxyAddress, siteId, token, deviceGuid, companyGuid, protocol, proxyEnabled: true }
    : NO_PROXY
}

export function resetProxyConfig() {
  config = NO_PROXY
}

/** The address comes from a link and gets every command: it may hold no path, query or user. */
export function isProxyAddress(value: unknown): value is string {
  return typeof value === 'string' && /^([\w.-]+|\[[\da-f:.]+\])(:\d{1,5})?$/i.test(value)
}

/** Where the proxy takes a unit's commands, or, with `metadata`, serves the unit's metadata. */
export function buildProxyUrl(proxy: ProxySettings, unitUrl: string, extra?: { metadata: true }) {
  const { deviceGuid, siteId, protocol, companyGuid } = proxy
  const address = stripXmlCgi(unitUrl).replace(/^https?:\/\//, '')
  return locate(proxy, { address, deviceGuid, siteId, protocol, companyGuid, ...extra })
}

export function buildProxyHeader({ proxyAddress, token }: ProxySettings): Record<string, string> {
  return proxyAddress && token ? { authorization: `${AuthScheme.BEARER} ${token}` } : {}
}

/** URL and headers for fetching a file that a unit serves beside its commands. */
export function buildProxyRequest(
  unitUrl: string,
  fileName: string,
  proxy: ProxySettings = config,
): { url: string; headers: Record<string, string> } {
  const { protocol, host } = splitUrl(unitUrl)
  const { proxyAddress, deviceGuid, companyGuid } = proxy
  if (!proxyAddress) return { url: `${protocol}//${host}/${fileName}`, headers: {} }

  const locator = {
    request: fileName,
    address: host,
    deviceGuid: deviceGuid ?? undefined,
    companyGuid: companyGuid ?? undefined,
  }
  return { url: locate(proxy, locator), headers: buildProxyHeader(proxy) }
}

/** Always HTTPS, whatever the unit speaks. The proxy takes the base64 without percent-encoding. */
function locate({ proxyAddress }: ProxySettings, locator: ProxyLocator): string {
  return `https://${proxyAddress}/sm-xmlv2?q=${btoa(JSON.stringify(locator))}`
}
