import { ListRefreshInterval } from '../menus/enumerations'
import { isNewerGeneration } from './generations'
import type { UnitRecord } from './unitRecord'

/** Newer units bear being polled more often: take `HM60A_refreshInterval` when `isHm60A`. */
export function getRefreshIntervals(
  units: readonly UnitRecord[],
  olderInterval: number = ListRefreshInterval.HM60_EQUIPMENT_PAGE,
  newerInterval: number = ListRefreshInterval.HM60A_EQUIPMENT_PAGE,
) {
  return {
    isHm60A: isNewerGeneration(units),
    HM60_refreshInterval: olderInterval,
    HM60A_refreshInterval: newerInterval,
  }
}
