/*
 * Reads a unit's four versions from its record, with a default for each gap, writes them back, and
 * compares two of them.
 */
import { perUnit, type Unit } from '../state'

export type Versions = ReturnType<typeof versionsOf>

export function versionsOf({ record }: Unit) {
  return {
    /** The application. */
    software: record.software ?? 'G09.000.150',
    package: record.installationVersion ?? '4.1.2',
    orbos: record.orbosVersion ?? '5.3',
    edf: record.edfVersion ?? '20240214',
  }
}

/**
 * A version left out keeps its current value, and a default gets written into the record too.
 */
export function setVersions(unit: Unit, changes: Partial<Versions>) {
  const current = versionsOf(unit)
  unit.record.software = changes.software ?? current.software
  unit.record.installationVersion = changes.package ?? current.package
  unit.record.orbosVersion = changes.orbos ?? current.orbos
  unit.record.edfVersion = changes.edf ?? current.edf
}

/** What a rollback would restore. */
export const backupVersionsOf = perUnit<Versions>(() => ({
  software: 'G09.000.145',
  package: '4.0.6',
  orbos: '5.2',
  edf: '20231120',
}))

/**
 * Digits compare as numbers, so 4.9.0 is older than 4.10.0. Equal versions give false.
 */
export function isOlderVersion(version: string, than: string) {
  return version.localeCompare(than, 'en', { numeric: true }) < 0
}
