import type { LoginUser } from '../session/user'
import { askEveryUnit } from './askEveryUnit'
import { classifyUnitNetworks } from './networks'
import {
  getUnitLabel,
  isSameAddress,
  readUnits,
  type UnitNetwork,
  type UnitRecord,
} from './unitRecord'
import { buildNetworkUrl } from './unitUrls'

/** Polls the units of a loaded site, the login unit first. A sub-unit that fails is left out. */
export async function fetchSiteUnits([, url, user, protocol]: readonly [
  label: string,
  url: string,
  user: LoginUser | null,
  protocol: string,
]): Promise<UnitRecord[]> {
  const loginUnit = await readUnits(url, user, undefined, true)
  const { answers, failures } = await askEveryUnit(listPolledNetworks(url, loginUnit), (network) =>
    readUnits(buildNetworkUrl(network, protocol), user),
  )
  for (const [network, error] of failures) {
    console.warn(`${getUnitLabel(network)} could not be read`, error)
  }
  return [loginUnit, ...answers.values()]
}

/** The addresses of the sub-units that a poll asked in vain. One that it never asked has not failed. */
export function findFailedSubUnits(url: string, polled: readonly UnitRecord[]): string[] {
  const [loginUnit] = polled
  const asked = loginUnit ? listPolledNetworks(url, loginUnit).map(({ addr }) => addr) : []
  return asked.filter((addr) => !polled.some(({ unit_addr }) => isSameAddress(unit_addr, addr)))
}

function listPolledNetworks(url: string, loginUnit: UnitRecord): UnitNetwork[] {
  const hasSubUnits = Number.parseInt(loginUnit.total ?? '', 10) > 1
  if (!hasSubUnits) return []
  const { validUnitNetworks } = classifyUnitNetworks(url, loginUnit)
  return validUnitNetworks.filter(({ addr }) => !isSameAddress(addr, loginUnit.unit_addr))
}
