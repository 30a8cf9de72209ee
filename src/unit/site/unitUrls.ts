import { isValidHost } from '../session/address'
import { buildCommandUrl, buildUnknownUrl } from '../wire/urls'
import { hostsOf } from './networks'
import type { UnitNetwork, UnitRecord } from './unitRecord'

/**
 * The command URL of a unit of the site; the login URL without one. A unit's own table may not know
 * its address, so it is the one that it answered at. For a unit that never has, nothing stands in:
 * the command fails.
 */
export function getUnitUrl(loginUrl: string, unit?: UnitRecord | null): string {
  return unit ? (unit.url ?? buildUnknownUrl(unit.unit_addr)) : loginUrl
}

/** Never of an unset host: "0" as a URL leads to the user's own computer. */
export function buildNetworkUrl(network: UnitNetwork, protocol: string): string {
  const host = hostsOf(network).find((candidate) => isValidHost(candidate))
  return host ? buildCommandUrl(protocol, `${host}:${network.port}`) : buildUnknownUrl(network.addr)
}

export function findNetworkByUrl(
  isSecureByDefault: boolean,
  url: string,
  networks: readonly UnitNetwork[],
): UnitNetwork | undefined {
  const defaultPort = isSecureByDefault ? '443' : '80'
  const [, host, port = defaultPort] = url.match(/^https?:\/\/([^:/?#]+)(?::(\d+))?/) ?? []
  return networks.find((network) => network.ip === host && (!network.port || network.port === port))
}
