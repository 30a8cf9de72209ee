import { useMemo } from 'react'
import { useSWRConfig } from 'swr'
import { hasAuthBit, SYSTEM_ACCESS_BIT } from '@/unit/session/accessLevel'
import type { LoginUser } from '@/unit/session/user'
import { compareSoftwareVersions } from '@/unit/updates/compareVersions'
import {
  fetchCurrentSoftwareVersions,
  findSoftwareEntry,
  getCurrentVersions,
} from '@/unit/updates/installedSoftware'
import { fetchLatestFileName, UPDATE_SERVER_UNREACHABLE } from '@/unit/updates/latestSoftware'
import { getUpdateTypeSettings, UpdateType } from '@/unit/updates/updateTypes'
import { usePoll } from '../request-cache/usePoll'
import { updateServerUrl } from '../settings/settings'

/** The steps of a wizard show the same panels, one after another. */
const LATEST_FRESH_FOR_MS = 600_000

const CURRENT_KEY = 'fetchCurrentSoftware'

const NO_SERVER = new Error(UPDATE_SERVER_UNREACHABLE)

/**
 * What a unit runs and what the update server offers. A value that is never asked for (of the older
 * generations, without system access, without an address) is absent, and not being fetched.
 */
export function useSoftwareVersions(
  type: UpdateType,
  unitUrl: string | undefined,
  user: LoginUser | null | undefined,
  timeoutMs = 2000,
) {
  const { latestFileUrl, getFileVersion } = getUpdateTypeSettings(type, { updateServerUrl })
  const hasVersions = type !== UpdateType.Q47 && type !== UpdateType.ED3

  // The name is cached, not the version: kinds that share a script read it differently.
  const latestKey = hasVersions && !!latestFileUrl && (['latest file', latestFileUrl] as const)
  const latest = usePoll(latestKey, ([, url]) => fetchLatestFileName(url, timeoutMs), {
    skipsRetries: true,
    freshForMs: LATEST_FRESH_FOR_MS,
  })
  const latestFetchError = hasVersions && !latestFileUrl ? NO_SERVER : latest.error
  const latestVersion = latest.data && !latest.error ? getFileVersion(latest.data) : undefined

  const mayRead = hasVersions && !!user && hasAuthBit(user.authtype, SYSTEM_ACCESS_BIT)
  const currentKey = mayRead && !!unitUrl && ([CURRENT_KEY, user, unitUrl] as const)
  const current = usePoll(currentKey, fetchCurrentSoftwareVersions)
  // A unit that does not answer may be in the middle of an update: what it ran before is no answer.
  const rows = current.error ? undefined : current.data
  const currentVersions = useMemo(() => getCurrentVersions(rows ?? []), [rows])

  const installed =
    (type === UpdateType.SPK && currentVersions.softwareVersion) ||
    (type === UpdateType.LPK && currentVersions.orbosVersion)

  return {
    isFetchingLatest: Boolean(latestKey) && !latest.data && !latest.error,
    latestVersion,
    latestFetchError,
    isFetchingCurrent: Boolean(currentKey) && !current.data && !current.error,
    currentVersions,
    currentVersionsFetched: rows,
    currentFetchError: current.error,
    /** "larger" when the server offers a newer version than the installed one. */
    latestComparison:
      installed && latestVersion ? compareSoftwareVersions(installed, latestVersion) : undefined,
    getRollbackVersion: (name: string) => findSoftwareEntry(name, rows ?? [])?.rollbackversion,
  }
}

/** Gives the call after which no panel shows what a unit ran before an update. */
export function useRereadInstalledVersions(): (unitUrl?: string) => void {
  const { mutate } = useSWRConfig()
  // A failed read goes to its panel.
  return (unitUrl) =>
    void mutate(
      (key) =>
        Array.isArray(key) && key[0] === CURRENT_KEY && [undefined, key[2]].includes(unitUrl),
      undefined,
    )
}
