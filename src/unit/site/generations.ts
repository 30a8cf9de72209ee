import { getLowerVersion, getVersionMajor, getVersionMinor } from '@/lib/versions'
import type { UnitRecord } from './unitRecord'

export enum UnitGeneration {
  G03 = 'G03',
  G08 = 'G08',
  G09 = 'G09',
  G10 = 'G10',
}

export interface SoftwareRequirement {
  min: string
  recommended: string
  systemMenuSupportVersion?: string
}

const SYSTEM_MENU_SUPPORT_VERSION = '045'

/** By generation. G10 has no requirements: every version of it will do. */
export const softwareRequirements: Partial<Record<string, SoftwareRequirement>> = {
  G03: { min: 'G03.051', recommended: 'G03.095' },
  G08: {
    min: 'G08.027',
    recommended: 'G08.091',
    systemMenuSupportVersion: SYSTEM_MENU_SUPPORT_VERSION,
  },
  G09: { min: 'G09.000', recommended: 'G09.000.141' },
}

/** The version at which the update screens warn about the session. */
export const SESSION_UPDATE_ALERT_VERSION = '3.3.0'

export interface SoftwareCompatibility {
  compatibleUnits: UnitRecord[]
  incompatibleUnits: UnitRecord[]
  nonRecommendedUnits: UnitRecord[]
  unknownUnits: UnitRecord[]
}

type Units = readonly (Pick<UnitRecord, 'software'> | null | undefined)[]

/**
 * Looks at the first unit only. With `needsSystemMenu`, a G08 unit passes exactly when its
 * software has the system menu, whether or not G08 is listed.
 */
export function isUnitGeneration(
  units: Units,
  generations: readonly `${UnitGeneration}`[],
  needsSystemMenu = false,
): boolean {
  const software = units[0]?.software ?? ''
  const generation = getVersionMajor(software)
  if (needsSystemMenu && generation === UnitGeneration.G08) {
    return (getVersionMinor(software) ?? '') >= SYSTEM_MENU_SUPPORT_VERSION
  }
  return generations.some((listed) => listed === generation)
}

/** The model HM60. */
export function isOlderGeneration(units: Units): boolean {
  return isUnitGeneration(units, [UnitGeneration.G03, UnitGeneration.G08])
}

/** The model HM60A, which flags and values name `isHM60A` or `HM60A`. */
export function isNewerGeneration(units: Units): boolean {
  return isUnitGeneration(units, [UnitGeneration.G09, UnitGeneration.G10])
}

/** To ask for one unit's generation: it is taken to be the site's, where the unit does not tell. */
export function unitOrSite(unit: Units[number], units: Units): Units {
  return unit?.software ? [unit] : units
}

export function splitByCompatibility(units: readonly UnitRecord[]): SoftwareCompatibility {
  const split: SoftwareCompatibility = {
    compatibleUnits: [],
    incompatibleUnits: [],
    nonRecommendedUnits: [],
    unknownUnits: [],
  }
  for (const unit of units) split[judgeSoftware(unit.software)].push(unit)
  return split
}

function judgeSoftware(software: string | undefined): keyof SoftwareCompatibility {
  if (!software) return 'unknownUnits'
  const generation = getVersionMajor(software) ?? ''
  if (generation === UnitGeneration.G10) return 'compatibleUnits'

  const requirement = softwareRequirements[generation]
  if (!requirement || isBelow(software, requirement.min)) return 'incompatibleUnits'
  return isBelow(software, requirement.recommended) ? 'nonRecommendedUnits' : 'compatibleUnits'
}

function isBelow(version: string, bound: string): boolean {
  return version !== bound && getLowerVersion(version, bound) === version
}
