import type { LoginUser } from '../session/user'
import { READ_TIME_LIMIT_MS } from '../wire/timeLimit'
import { classifyUnitNetworks } from './networks'
import { getUnitLabel, readUnits, type UnitRecord } from './unitRecord'
import { buildNetworkUrl } from './unitUrls'

/** Polls the units of a loaded site, the login unit first. A sub-unit that fails is left out. */
export async function fetchSiteUnits([, url, user, protocol]: readonly [
  label: string,
  url: string,
  user: LoginUser | null,
  protocol: string,
]): Promise<UnitRecord[]> {
  const cfg = { timeLimitMs: READ_TIME_LIMIT_MS }
  const loginUnit = await readUnits(url, user, cfg, true)
  const hasSubUnits = Number.parseInt(loginUnit.total ?? '', 10) > 1
  if (!hasSubUnits) return [loginUnit]

  const subUnits = await Promise.all(
    classifyUnitNetworks(url, loginUnit)
      .validUnitNetworks.filter(({ addr }) => addr !== loginUnit.unit_addr)
      .map((network) =>
        readUnits(buildNetworkUrl(network, protocol), user, cfg).catch((error) => {
          console.warn(`${getUnitLabel(network)} could not be read`, error)
          return []
        }),
      ),
  )
  return [loginUnit, ...subUnits.flat()]
}
