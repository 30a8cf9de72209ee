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
  /** The package may hold the same version, or the unit tells another in its list: only a change proves. */
  mayStay: boolean
}

/** To be called before the load. */
export async function findVersionCheck(
  { url, user, isOlderUnit }: UnitAccess & { isOlderUnit?: boolean },
  updateType: UpdateType,
  { name }: File,
): Promise<VersionCheck | undefined> {
  const isLpk = updateType === UpdateType.LPK
  const read = isLpk
    ? readOrbos
    : async () => (await readOwnVersion({ url, user }, isOlderUnit)) ?? ''
  const former = await read().catch(() => '')
  if (!former) return undefined

  // A browser adds to the name of a file that it has saved before.
  const [inPackage, installed] = [getVersionFromFileName(name, updateType), former].map(
    (text) => /^\d+(\.\d+)+/.exec(text)?.[0],
  )
  const isOther = Boolean(inPackage && installed && inPackage !== installed)
  const isInList = async () => getSoftwareVersion(await readList().catch(() => [])) === former
  return { former, read, isCostly: isLpk, mayStay: !isOther || !(isLpk || (await isInList())) }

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
