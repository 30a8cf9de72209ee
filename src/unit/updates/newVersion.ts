import { pause } from '@/lib/pause'
import { readUnits } from '../site/unitRecord'
import { readInstallationVersion } from '../wire/metadata'
import { fetchCurrentSoftwareVersions, getSoftwareVersion } from './installedSoftware'
import { UNIT_RESTART_TIMEOUT_MS, type UnitAccess, withinLogin } from './restartWatch'
import { getVersionFromFileName, UpdateType } from './updateTypes'

/**
 * What a unit runs before a package is loaded, if a change of it will prove the load. It proves nothing
 * where the package may hold the same version, or where the unit's own list tells another one.
 */
export async function findFormerVersion(
  { url, user }: UnitAccess,
  { name }: File,
): Promise<string | undefined> {
  const former = await readInstallationVersion(url)
  const [offered, installed] = [getVersionFromFileName(name, UpdateType.SPK), former].map(
    // A browser adds to the name of a file that it has saved before.
    (version) => /^\d+(\.\d+)+/.exec(version)?.[0],
  )
  if (!user || !offered || !installed || offered === installed) return undefined
  const rows = await fetchCurrentSoftwareVersions(['', user, url]).catch(() => [])
  return getSoftwareVersion(rows) === former ? former : undefined
}

/** Nothing for a newer unit without metadata, which keeps its version to its list. */
export async function readOwnVersion(
  { url, user }: UnitAccess,
  isOlderUnit?: boolean,
): Promise<string | undefined> {
  if (!isOlderUnit) return (await readInstallationVersion(url)) || undefined
  const unit = await readUnits(url, user).catch(() => undefined)
  return unit?.software
}

export async function hasNewVersion(url: string, former: string): Promise<boolean> {
  const version = await readInstallationVersion(url)
  return version !== '' && version !== former
}

const LOOK_DELAY_MS = 5000
const PATIENCE_MS = 60_000

/** A unit that is back may take a while to tell its new version, or go away once more. */
export async function awaitNewVersion(url: string, former: string): Promise<string> {
  const start = Date.now()
  let isBackSince = start
  for (;;) {
    const version = await readInstallationVersion(url)
    if (version && version !== former) return version
    if (!version) isBackSince = Date.now()
    else if (Date.now() - isBackSince >= PATIENCE_MS) throw new Error('t5201', { cause: version })
    if (Date.now() - start > UNIT_RESTART_TIMEOUT_MS) throw new Error('t3222')
    await withinLogin(pause(LOOK_DELAY_MS))
  }
}
