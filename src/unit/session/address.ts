import { NETWORK_PATTERNS } from '@/lib/network'
import { sessionStore } from '@/lib/stores'
import { SessionKey } from '../wire/sessionEntries'
import { UnitProtocol } from '../wire/urls'

/** The login unit's address. A page under a numeric address is taken to be served by the unit. */
export function getBackendIp(): string | null {
  const pageHost = globalThis.location?.host
  return (
    sessionStore.get(SessionKey.BACKEND_IP) || (isValidAddress(pageHost, false) ? pageHost : null)
  )
}

/** The desktop window, whose page comes from disk, starts with HTTP. */
export function getUnitProtocol(): UnitProtocol {
  return toUnitProtocol(
    sessionStore.get(SessionKey.BACKEND_PROTOCOL) || globalThis.location?.protocol,
  )
}

export function toUnitProtocol(text: string | undefined): UnitProtocol {
  return text === UnitProtocol.https ? UnitProtocol.https : UnitProtocol.http
}

/** Host and port of a typed or pasted address. Left in, its scheme would be taken for the host. */
export function toUnitAddress(text: string): string {
  return text
    .replace(/^\s*([a-z]+:)?\/\/|^\s*https?:\//i, '')
    .replace(/[/?#].*/s, '')
    .trim()
}

/** A host, with or without a port. */
export function isValidAddress(address = '', allowDomains = true): boolean {
  const [host = '', port] = address.split(':')
  return (allowDomains ? isValidHost(host) : isIpv4(host)) && (!port || isValidPort(port))
}

/** A numeric address or a domain name. The units write "0" for an address that is not set. */
export function isValidHost(text = ''): boolean {
  if (isIpv4(text)) return true
  const host = text.replace(/https?:\/\//g, '')
  // Not `URL.canParse`, which some of the browsers that the build serves lack.
  try {
    return host !== '0' && Boolean(new URL(`http://${host}`))
  } catch {
    return false
  }
}

export function isIpv4(text: string): boolean {
  return NETWORK_PATTERNS.IP.test(text)
}

export function isValidPort(text = ''): boolean {
  return NETWORK_PATTERNS.PORT.test(text)
}
