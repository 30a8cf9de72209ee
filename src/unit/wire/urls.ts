export enum UnitProtocol {
  http = 'http:',
  https = 'https:',
}

const COMMAND_PATH = '/xml.cgi'

/** The command URL of the unit at an address: a host, with or without a port. */
export function buildCommandUrl(protocol: string, address: string): string {
  return toCommandUrl(`${protocol}//${address}`)
}

export function toCommandUrl(baseUrl: string): string {
  return baseUrl + COMMAND_PATH
}

const UNKNOWN_ADDRESS = 'unknown:'

/** Stands in for the URL of a unit whose address is not known. `timedFetch` refuses it. */
export function buildUnknownUrl(unitAddress: string): string {
  return buildCommandUrl(UNKNOWN_ADDRESS, unitAddress)
}

export function throwIfUnknown(url: string) {
  const { protocol, host } = splitUrl(url)
  if (protocol === UNKNOWN_ADDRESS) throw new Error(`The address of unit ${host} is not known`)
}

/**
 * The base URL, which keys tokens and metadata. It is never normalised: with and without its
 * default port, one unit has two keys.
 */
export function stripXmlCgi(url: string): string {
  return url.replace(COMMAND_PATH, '')
}

/** The protocol with its colon, and the host with its port. */
export function splitUrl(url: string): { protocol: string; host: string } {
  const [protocol = '', , host = ''] = url.split('/')
  return { protocol, host }
}

/** The same for all URLs of a unit: the login unit is addressed with and without its default port. */
export function originOf(url: string): string {
  const { protocol, host } = splitUrl(url)
  return protocol + host.replace(protocol === 'https:' ? /:443$/ : /:80$/, '')
}

export function stripPort(address: string): string {
  return address.replace(/:.*/s, '')
}

export function hasExplicitPort(baseUrl: string): boolean {
  return /:\d{1,5}$/.test(baseUrl)
}
