import {
  getUnitLabel,
  getUnitLabelText,
  type UnitNetwork,
  type UnitRecord,
} from '@/unit/site/unitRecord'
import { useUnit } from './UnitProvider'

/** A unit, or the network of a unit that could not be loaded. */
export type SiteEntry = UnitRecord | UnitNetwork

export function isUnit(entry: SiteEntry): entry is UnitRecord {
  return 'unit_addr' in entry
}

export function isG08Unit(
  entry: SiteEntry | undefined,
): entry is UnitRecord & { software: string } {
  return entry !== undefined && isUnit(entry) && Boolean(entry.software?.includes('G08'))
}

export function getEntryAddress(entry: { unit_addr: string } | { addr: string }): string {
  return 'unit_addr' in entry ? entry.unit_addr : entry.addr
}

export function getEntryLabel(entry: SiteEntry): string {
  return isUnit(entry) ? getUnitLabelText(entry) : getUnitLabel(entry)
}

/** The site's units, followed by the networks of those that are not loaded. */
export function useSiteEntries() {
  const { units, unreadNetworks, unitInfo } = useUnit()
  const entries: SiteEntry[] = [...units, ...unreadNetworks]
  return { entries, isSingleNetwork: unitInfo?.validUnitNetworks.length === 1 }
}
