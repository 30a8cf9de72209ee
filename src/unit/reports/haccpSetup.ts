import { fetchConfigurationList } from '../menus/listPage'
import { ConfigurationMenuId } from '../menus/menuIds'
import { fetchConfigurationMenu } from '../menus/menuItem'
import { hasAuthBit, SYSTEM_ACCESS_BIT } from '../session/accessLevel'
import type { LoginUser } from '../session/user'
import { isUnitGeneration } from '../site/generations'
import type { UnitRecord } from '../site/unitRecord'
import { compareSoftwareVersions } from '../updates/compareVersions'
import { fetchCurrentSoftwareVersions, getSoftwareVersion } from '../updates/installedSoftware'
import { isSessionLost } from '../wire/xmlError'

const FIRST_G09_WITH_HACCP = 'G09.000.154'
/** From this package on, the configuration has one more entry in front of that of HACCP. */
const FIRST_PACKAGE_WITH_LONGER_MENU = '4.0.10'

export function isHaccpOffered(units: readonly Pick<UnitRecord, 'software'>[]): boolean {
  const isTooOld = compareSoftwareVersions(units[0]?.software, FIRST_G09_WITH_HACCP) === 'larger'
  return isUnitGeneration(units, ['G10']) || (isUnitGeneration(units, ['G09']) && !isTooOld)
}

/**
 * The menu ids that lead to the login unit's HACCP configuration. Nothing for a user who may not
 * read the unit's version, and nothing after a failure: the report does not depend on it.
 */
export async function findHaccpMenuPath(url: string, unit: UnitRecord, user: LoginUser) {
  if (!hasAuthBit(user.authtype, SYSTEM_ACCESS_BIT)) return undefined
  try {
    const version = getSoftwareVersion(await fetchCurrentSoftwareVersions(['', user, url]))
    const order = version?.localeCompare(FIRST_PACKAGE_WITH_LONGER_MENU, 'en', { numeric: true })
    const root = ConfigurationMenuId.CONFIGURATION
    const entries = await fetchConfigurationMenu([url, unit, '', root, user])
    const entry = entries[(order ?? 0) < 0 ? 7 : 8]
    if (!entry) return undefined

    const [tab] = (await fetchConfigurationList([url, unit, entry.id, user])).tabs
    return tab && [entry.id, tab.id]
  } catch (error) {
    if (isSessionLost(error)) throw error
    return undefined
  }
}
