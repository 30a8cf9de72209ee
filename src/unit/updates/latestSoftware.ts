import type { LoginUser } from '../session/user'
import type { UnitRecord } from '../site/unitRecord'
import { bindToLogin } from '../wire/loginNumber'
import { timedFetch } from '../wire/timedFetch'
import { compareSoftwareVersions } from './compareVersions'
import { fetchCurrentSoftwareVersions, getSoftwareVersion } from './installedSoftware'
import { getVersionFromFileName, UpdateType } from './updateTypes'

/** Whether the update server has newer system software than some unit runs. Any failed read fails it. */
export async function isLatestSoftwareAvailable(
  units: readonly UnitRecord[],
  latestFileUrl: string,
  getUrl: (unit: UnitRecord) => string | undefined,
  user: LoginUser,
): Promise<boolean> {
  const isSameLogin = bindToLogin()
  const latest = await fetchLatestVersion(latestFileUrl, UpdateType.SPK)
  let isAvailable = false
  for (const url of units.map((unit) => getUrl(unit))) {
    if (!isSameLogin()) return false
    if (!url) continue
    const installed = getSoftwareVersion(await fetchCurrentSoftwareVersions(['', user, url]))
    isAvailable ||= compareSoftwareVersions(installed, latest) === 'larger'
  }
  return isAvailable
}

export async function fetchLatestVersion(latestFileUrl: string, type: UpdateType): Promise<string> {
  return getVersionFromFileName(await fetchText(latestFileUrl), type)
}

/** The answer without its first line break. */
export function fetchText(url: string): Promise<string> {
  return timedFetch(url, async (response) => {
    // An error page would pass for a version, and a newer one at that.
    if (!response.ok) throw new Error(`${response.status} ${response.statusText}`)
    return (await response.text()).replace(/\r\n|\n|\r/, '')
  })
}

export const UPDATE_SERVER_UNREACHABLE = 'could not reach veltrona servers'

/** The name of the newest package. An answer that comes after `timeoutMs` is ignored. */
export function fetchLatestFileName(latestFileUrl: string, timeoutMs: number): Promise<string> {
  return new Promise((resolve, reject) => {
    const giveUp = () => reject(new Error(UPDATE_SERVER_UNREACHABLE))
    const timer = setTimeout(giveUp, timeoutMs)
    fetchText(latestFileUrl)
      .finally(() => clearTimeout(timer))
      .then((name) => (name ? resolve(name) : giveUp()), reject)
  })
}
