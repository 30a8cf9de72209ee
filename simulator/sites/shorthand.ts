import { UnitTimeFormat } from '@/unit/site/preferences'
import type { CaseRecord, SiteRecord, UnitRecord } from '../records'

/** The first software that offers the HACCP report. */
export const HACCP_SOFTWARE = 'G09.000.154'

export const TWELVE_HOURS: Partial<UnitRecord> = { fields: { timeformat: UnitTimeFormat.meridiem } }

/** Lays the same changes over every unit of a site. */
export function withUnits(site: SiteRecord, changes: Partial<UnitRecord>): SiteRecord {
  const [first, ...others] = site.units
  const changed = (unit: UnitRecord) => ({ ...unit, ...changes })
  return { ...site, units: [changed(first), ...others.map(changed)] }
}

/** "Dairy 1", "Dairy 2" ... */
export function numbered(name: string, count: number, setpoint?: number): CaseRecord[] {
  return Array.from({ length: count }, (_, index) => ({ name: `${name} ${index + 1}`, setpoint }))
}

export function minutesAgo(minutes: number) {
  return new Date(Date.now() - minutes * 60_000)
}
