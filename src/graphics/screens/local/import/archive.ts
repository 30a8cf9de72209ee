import type { OpenedZip } from '@/lib/readZip'

/** The key of the message that says what an archive lacks for this generation of unit. */
export function findArchiveRefusal(zip: OpenedZip, isHM60A: boolean) {
  const holds = (ending: string) => zip.some(({ name }) => name.endsWith(ending))
  if (isHM60A) return holds('.vz2') ? undefined : 't3637'
  return holds('.viz') ? undefined : 't3638'
}

const OTHER_UNIT: Partial<Record<string, string>> = { 0: 'u1', 1: 'u0' }

/** Only for the list to choose from: an entry's name decides neither the unit nor the place. */
export function renameForUnit(zip: OpenedZip, unitAddress = ''): OpenedZip {
  const other = OTHER_UNIT[unitAddress]
  if (!other) return zip
  return zip.map((entry) =>
    entry.name.endsWith('.vz2')
      ? { ...entry, name: entry.name.replaceAll(other, `u${unitAddress}`) }
      : entry,
  )
}
