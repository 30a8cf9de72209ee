import { stripPort } from '../wire/urls'
import { hostsOf, type UnitNetworkInfo } from './networks'
import type { UnitRecord } from './unitRecord'

/** Signs that the networks of a site are set up wrongly. */
export interface NetworkWarnings {
  publicIpInInternalUnit: boolean
  privateIpInExternalUnit: boolean
  connectedIpNotFound: boolean
  macAddrSameForMasterSlaveUnits: boolean
  multipleWarnings: boolean
}

export function findNetworkWarnings(
  units: readonly UnitRecord[],
  info: UnitNetworkInfo | undefined,
  loginAddress: string,
): NetworkWarnings {
  const warnings = {
    publicIpInInternalUnit: hasPublicIpInInternalUnit(info),
    privateIpInExternalUnit: hasPrivateIpInExternalUnit(info),
    connectedIpNotFound: isConnectedIpNotFound(info, stripPort(loginAddress), units),
    macAddrSameForMasterSlaveUnits: isSameMacForAllUnits(units),
  }
  return { ...warnings, multipleWarnings: hasMultipleWarnings(Object.values(warnings)) }
}

export function hasPublicIpInInternalUnit(info?: UnitNetworkInfo): boolean {
  return info?.internalUnits.some(({ ip }) => !isPrivateIpv4(ip)) ?? false
}

export function hasPrivateIpInExternalUnit(info?: UnitNetworkInfo): boolean {
  return info?.externalUnits.flatMap(hostsOf).some(isPrivateIpv4) ?? false
}

/** The user logged in by a domain name that the site does not know as its own. */
export function isConnectedIpNotFound(
  info: UnitNetworkInfo | undefined,
  host: string,
  units: readonly UnitRecord[],
): boolean {
  if (!info?.isDNS) return false
  const knownHosts = info.isExternal
    ? info.externalUnits.flatMap(hostsOf)
    : [...info.internalUnits.map(({ ip }) => ip), ...units.map((unit) => unit.domain_name)]
  return !knownHosts.includes(host)
}

export function isSameMacForAllUnits(units: readonly UnitRecord[]): boolean {
  return units.length > 1 && units.every(({ macAddr }) => macAddr === units[0]?.macAddr)
}

export function hasMultipleWarnings(warnings: readonly boolean[]): boolean {
  return warnings.filter(Boolean).length > 1
}

/** With or without a port. */
export function isPrivateIpv4(address: string | undefined): boolean {
  const octets = address
    ?.match(/^(\d{1,3}(?:\.\d{1,3}){3})(?::\d{1,5})?$/)?.[1]
    ?.split('.')
    .map(Number)
  if (!octets || octets.some((octet) => octet > 255)) return false
  const [first, second = 0] = octets
  return (
    first === 10 ||
    (first === 172 && second >= 16 && second <= 31) ||
    (first === 192 && second === 168)
  )
}

/** The address at which a unit serves its own access point. */
export function isDefaultUnitIp(host: string): boolean {
  return host === '192.168.9.1'
}
