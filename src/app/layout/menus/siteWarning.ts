import type { NetworkWarnings } from '@/unit/site/networkWarnings'
import type { UnitNetwork, UnitRecord } from '@/unit/site/unitRecord'

/** In order of precedence. */
const TOOLTIPS = [
  ['multipleWarnings', 't3310'],
  ['publicIpInInternalUnit', 't3295'],
  ['privateIpInExternalUnit', 't3296'],
  ['macAddrSameForMasterSlaveUnits', 't3311'],
  ['connectedIpNotFound', 't3297'],
] as const

interface SiteUnits {
  units: readonly UnitRecord[]
  unreadNetworks: readonly UnitNetwork[]
}

/** Whether the site information needs a look, and the key of the message that says why. */
export function findSiteWarning(
  { units, unreadNetworks }: SiteUnits,
  warnings: NetworkWarnings & { latestOSVersionAvailable: boolean },
) {
  // A private outside address does no harm on a site that is not reached from outside.
  const isReachedFromOutside = (units[0]?.external_internet || '1') === '1'
  const counted = {
    ...warnings,
    privateIpInExternalUnit: warnings.privateIpInExternalUnit && isReachedFromOutside,
  }
  return {
    hasWarning: unreadNetworks.length > 0 || Object.values(counted).includes(true),
    tooltipKey: TOOLTIPS.find(([name]) => warnings[name])?.[1],
  }
}
