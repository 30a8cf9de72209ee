import { groupBy, toArray } from '@/lib/lists'
import { isIpv4, isValidHost, isValidPort } from '../session/address'
import { splitUrl } from '../wire/urls'
import { getInitialUnit } from './storedUnits'
import { isSameAddress, toAddressNumber, type UnitNetwork, type UnitRecord } from './unitRecord'

export enum UnitNetworkError {
  IP_ERROR = 'Error in IP',
}

/** A unit's networks, as seen from the address that the user logged in to. */
export interface UnitNetworkInfo {
  /** Of the list that holds the login host; the login unit's entry is the login address itself. */
  validUnitNetworks: UnitNetwork[]
  invalidUnitNetworks: UnitNetwork[]
  internalUnits: UnitNetwork[]
  externalUnits: UnitNetwork[]
  /** The login host is a domain name. */
  isDNS: boolean
  /** It is also the name that the unit knows as its own. */
  isValidDomainName: boolean
  isMisconfigured: boolean
  isExternal: boolean
}

const NO_NETWORKS: UnitNetworkInfo = {
  validUnitNetworks: [],
  invalidUnitNetworks: [],
  internalUnits: [],
  externalUnits: [],
  isDNS: false,
  isValidDomainName: false,
  isMisconfigured: false,
  isExternal: false,
}

/** Marks copies of the entries: the record may lie in the request cache, and must not change. */
export function classifyUnitNetworks(
  loginUrl: string,
  unit: UnitRecord,
  isLoginLoad = false,
): UnitNetworkInfo {
  const { host, port } = readLoginAddress(loginUrl)
  if (!isValidHost(host)) return NO_NETWORKS

  const isDNS = !isIpv4(host)
  const ownNames = [unit.domain_name, `${unit.domain_name}.${unit.domain}`.toLowerCase()]
  const isValidDomainName = isDNS && ownNames.includes(host)
  if (!unit.unit && !unit.unit_internet) return { ...NO_NETWORKS, isDNS, isValidDomainName }

  const internalUnits = toArray(unit.unit).map((entry) => ({ ...entry, isExternal: false }))
  const externalUnits = toArray(unit.unit_internet).map((entry) => ({ ...entry, isExternal: true }))
  const isInside = internalUnits.some((entry) => hostsOf(entry).includes(host))
  const isOutside = externalUnits.some((entry) => hostsOf(entry).includes(host))
  const isMisconfigured = isDNS
    ? isInside && isOutside && !isValidDomainName
    : !isInside && !isOutside

  const initialUnit = getInitialUnit()
  const { unit_addr: addr, unit_name: name } = initialUnit ?? unit
  const loginEntry: UnitNetwork = { addr, name, ip: host, port, online: '1' }
  const knowsLoginUnit = initialUnit !== null || isLoginLoad
  const entries = (isInside ? internalUnits : externalUnits).map((entry) =>
    knowsLoginUnit && isSameAddress(entry.addr, addr)
      ? { ...loginEntry, addr: entry.addr }
      : withVerdict(entry),
  )
  const valid = entries.filter((entry) => !entry.error)

  return {
    validUnitNetworks: valid.length > 0 ? valid : [loginEntry],
    invalidUnitNetworks: entries.filter((entry) => entry.error),
    internalUnits,
    externalUnits,
    isDNS,
    isValidDomainName,
    isMisconfigured,
    isExternal: isOutside && !isMisconfigured,
  }
}

/** Where a table says that a unit is, to compare; nothing without a valid entry. */
export function findListedAddress(table: UnitNetworkInfo | undefined, unitAddress: string) {
  const network = table?.validUnitNetworks.find(({ addr }) => isSameAddress(addr, unitAddress))
  return network && [...hostsOf(network), network.port].join(' ')
}

export function hostsOf({ ip, ip1, ip2 }: UnitNetwork): (string | undefined)[] {
  return [ip, ip1, ip2]
}

export function isValidNetwork(network: UnitNetwork): boolean {
  return hostsOf(network).some((host) => isValidHost(host)) && isValidPort(network.port)
}

/**
 * One for each unit that the login unit knows of, in the order of their addresses. Of a site that is
 * reached from outside, some may be listed for the inside only.
 */
export function listAllNetworks(info: UnitNetworkInfo = NO_NETWORKS): UnitNetwork[] {
  const { validUnitNetworks, invalidUnitNetworks, internalUnits, externalUnits } = info
  const networks = [
    ...validUnitNetworks,
    ...invalidUnitNetworks,
    ...internalUnits,
    ...externalUnits,
  ]
  return [...groupBy(networks, ({ addr }) => toAddressNumber(addr)).values()]
    .flatMap(([first]) => first ?? [])
    .sort((first, second) => Number(first.addr) - Number(second.addr))
}

/** The unit of the first network that has one; not always the login unit. */
export function findCurrentUnit(
  units: readonly UnitRecord[],
  networks: readonly UnitNetwork[],
): UnitRecord | undefined {
  return networks
    .map(({ addr }) => units.find((unit) => isSameAddress(unit.unit_addr, addr)))
    .find(Boolean)
}

function readLoginAddress(loginUrl: string): { host: string; port: string } {
  const { protocol, host: address } = splitUrl(loginUrl)
  const [host = '', port = ''] = address.split(':')
  const defaultPort = protocol.includes('https') ? '443' : '80'
  return { host, port: isValidPort(port) ? port : defaultPort }
}

function withVerdict(network: UnitNetwork): UnitNetwork {
  return { ...network, error: isValidNetwork(network) ? '' : UnitNetworkError.IP_ERROR }
}
