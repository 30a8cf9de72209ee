import { type OneOrMany, toArray } from '@/lib/lists'
import { stripXmlCgi } from '../wire/urls'
import { isValidNetwork, type UnitNetworkInfo } from './networks'
import { isSameAddress, type UnitNetwork, type UnitRecord } from './unitRecord'
import { buildNetworkUrl } from './unitUrls'

type NetworkLists = Pick<UnitRecord, 'unit' | 'unit_internet' | 'external_internet'>

/** How a unit's lists say that `addr` is reached; without `external` when not from outside. */
export function findAddresses(lists: NetworkLists | undefined, addr: string) {
  const entryOf = (list?: OneOrMany<UnitNetwork>) =>
    toArray(list).find((one) => isSameAddress(one.addr, addr))
  const external = entryOf(lists?.unit_internet)
  const isUnset = Number(lists?.external_internet) === 0 || external?.ip === '0'
  return { internal: entryOf(lists?.unit), external: isUnset ? undefined : external }
}

/** The host of the login unit, as far as its settings know it. */
export function findConnectedIp(unit: UnitRecord, info: UnitNetworkInfo | undefined) {
  const list = unit.external_internet === '1' ? unit.unit_internet : unit.unit
  const own = toArray(list).find(({ name }) => name === unit.unit_name)
  if (!own || !info?.isDNS) return own?.ip
  return info.validUnitNetworks.find(({ name }) => name === own.name)?.ip
}

/** Where the user can try a unit that failed to load in a browser. */
export function getFailedNetworkAddress(
  network: UnitNetwork,
  loginUnit: UnitRecord | undefined,
  protocol: string,
) {
  const { external } = findAddresses(loginUnit, network.addr)
  const reached = external && isValidNetwork(external) ? external : network
  return stripXmlCgi(buildNetworkUrl(reached, protocol))
}
