import { requestAndDownloadCsv } from '../files/csvFiles'
import { credentialsOf, type LoginUser } from '../session/user'
import { XmlAction } from '../wire/vocabulary'
import { compareSoftwareVersions } from './compareVersions'

/** One part of a unit's software. */
export interface UnitSoftwareVersion {
  software?: string
  version?: string
  /** The version that a rollback would restore. */
  rollbackversion?: string
}

/** Takes a key list of the request cache, whose first element only names the request. */
export async function fetchCurrentSoftwareVersions([, user, url]: readonly [
  key: string,
  user: LoginUser,
  url: string,
]): Promise<UnitSoftwareVersion[]> {
  // One after the other, since the unit hands out each list through a file.
  const installed = await readSoftwareList(url, user)
  const backedUp = await readSoftwareList(url, user, 1)
  return installed.map((row) => ({
    ...row,
    rollbackversion: findSoftwareEntry(row.software, backedUp)?.version,
  }))
}

/** The installed versions, or with `backup` those that a rollback would restore. */
export function readSoftwareList(
  url: string,
  user: LoginUser | null,
  backup = 0,
  timeLimitMs?: number,
): Promise<UnitSoftwareVersion[]> {
  const action = XmlAction.EXPORT_SW_VERSIONS
  return requestAndDownloadCsv({ url, action, ...credentialsOf(user), backup, timeLimitMs })
}

export function findSoftwareEntry(name: string | undefined, rows: readonly UnitSoftwareVersion[]) {
  return rows.find(({ software }) => software === name)
}

/** After this version a unit goes by the version of its package, not that of its application. */
const LAST_APPLICATION_VERSION = 'G09.000.141'

export function getSoftwareVersion(rows: readonly UnitSoftwareVersion[]): string | undefined {
  const application = findSoftwareEntry('sm_app', rows)?.version
  const goesByPackage = compareSoftwareVersions(LAST_APPLICATION_VERSION, application) === 'larger'
  return (goesByPackage && findSoftwareEntry('HM60A-package', rows)?.version) || application
}

export function getCurrentVersions(rows: readonly UnitSoftwareVersion[]) {
  return {
    softwareVersion: getSoftwareVersion(rows),
    orbosVersion: findSoftwareEntry('orbos', rows)?.version,
    edfVersion: findSoftwareEntry('EDF_Files_Update', rows)?.version,
  }
}
