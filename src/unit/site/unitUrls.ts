import { buildCommandUrl, splitUrl } from '../wire/urls'
import { classifyUnitNetworks, hostsOf, type UnitNetworkInfo } from './networks'
import type { UnitNetwork, UnitRecord } from './unitRecord'

export interface UnitUrl {
  addr: string
  /** Absent, like `network`, for a unit without a valid network. */
  url?: string
  network?: UnitNetwork
}

/** The command URL of a unit of the site; the login URL without one, or when no network will do. */
export function getUnitUrl(loginUrl: string, unit?: UnitRecord | null): string {
  return unit ? resolveTargetUrl(unit.unit_addr, unit, loginUrl) : loginUrl
}

/** The command URL of the unit with the address `host`, as the networks of `unit` give it. */
export function resolveTargetUrl(host: string, unit: UnitRecord, loginUrl: string): string {
  const { validUnitNetworks } = classifyUnitNetworks(loginUrl, unit)
  const network = validUnitNetworks.find(({ addr }) => addr === host)
  return network ? buildNetworkUrl(network, splitUrl(loginUrl).protocol) : loginUrl
}

export function getUnitUrls(
  units: readonly UnitRecord[],
  unitInfo: UnitNetworkInfo | undefined,
  protocol: string,
): UnitUrl[] {
  return units.map(({ unit_addr: addr }) => {
    const own = unitInfo?.validUnitNetworks.filter((network) => network.addr === addr) ?? []
    const network = own.find(({ isExternal }) => !isExternal) ?? own[0]
    return { addr, network, url: network && buildNetworkUrl(network, protocol) }
  })
}

export function buildNetworkUrl(network: UnitNetwork, protocol: string): string {
  const host = hostsOf(network).find((candidate) => candidate && candidate !== '0') ?? network.ip
  return buildCommandUrl(protocol, `${host}:${network.port}`)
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
