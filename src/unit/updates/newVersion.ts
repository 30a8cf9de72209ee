import { readUnits } from '../site/unitRecord'
import { readInstallationVersion } from '../wire/metadata'
import { READ_TIME_LIMIT_MS } from '../wire/timeLimit'
import { findSoftwareEntry, getSoftwareVersion, readSoftwareList } from './installedSoftware'
import type { InstallSigns } from './installVerdict'
import type { UnitAccess } from './restartWatch'
import { getVersionFromFileName, UpdateType } from './updateTypes'

/** How a unit tells whether it runs a package. */
export interface VersionCheck {
  former: string
  /** Fails, or gives an empty text, when the unit does not tell. */
  read(): Promise<string>
  /** The unit makes a file for each reading. */
  isCostly: boolean
}

/**
 * To be called before the load. Gives nothing where a version would prove nothing: the package may hold
 * the same one, or the unit's own list tells another than its metadata.
 */
export async function findVersionCheck(
  { url, user }: UnitAccess,
  updateType: UpdateType,
  { name }: File,
): Promise<VersionCheck | undefined> {
  const isLpk = updateType === UpdateType.LPK
  const read = isLpk ? readOrbos : () => readInstallationVersion(url)
  const [offered, former] = [getVersionFromFileName(name, updateType), await read().catch(() => '')]
  // A browser adds to the name of a file that it has saved before.
  const [inPackage, installed] = [offered, former].map((text) => /^\d+(\.\d+)+/.exec(text)?.[0])
  if (!inPackage || !installed || inPackage === installed) return undefined
  if (!isLpk && getSoftwareVersion(await readList().catch(() => [])) !== former) return undefined
  return { former, read, isCostly: isLpk }

  function readList() {
    return readSoftwareList(url, user, 0, READ_TIME_LIMIT_MS)
  }

  async function readOrbos() {
    return findSoftwareEntry('orbos', await readList())?.version ?? ''
  }
}

const COSTLY_DELAY_MS = 20_000
const PATIENCE_MS = 60_000

/**
 * Gives what to call after each answered probe, with the time since when the unit answers. Only after a
 * restart or a refusal is a reading `due`: then one that fails for a minute tells nothing.
 */
export function followVersion({ former, read, isCostly }: VersionCheck) {
  let [askedAt, toldAt] = [0, 0]
  return async (upSince: number, isDue: boolean): Promise<InstallSigns['version']> => {
    const now = Date.now()
    if (isCostly && (!isDue || now - askedAt < COSTLY_DELAY_MS)) return { former }
    askedAt = now
    const told = await read().catch(() => '')
    if (told) toldAt = now
    else if (isDue && now - Math.max(toldAt, upSince) >= PATIENCE_MS) return undefined
    return { former, told }
  }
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
