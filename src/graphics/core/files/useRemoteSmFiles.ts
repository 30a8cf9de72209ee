import { useMemo } from 'react'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import {
  useRereadInstalledVersions,
  useSoftwareVersions,
} from '@/runtime/updates/useSoftwareVersions'
import { readUnitViewNames, toUnitViewEntries } from '@/unit/graphics/files/unitViewList'
import { hasAuthBit, SYSTEM_ACCESS_BIT } from '@/unit/session/accessLevel'
import { isNewerGeneration } from '@/unit/site/generations'
import { UpdateType } from '@/unit/updates/updateTypes'
import { isXmlError } from '@/unit/wire/xmlError'
import { useSecurityLevel } from './useSecurityLevel'

const FIRST_VERSION_WITH_VIEW_FILES = 4

/**
 * The view files of the login unit, read with each visit: a copy or a delete may end after its screen
 * was left.
 */
export function useRemoteSmFiles() {
  const { user } = useAuth()
  const { url } = useXmlUrl()
  const { units, loadError } = useUnit()
  const isHM60A = isNewerGeneration(units)
  const versions = useSoftwareVersions(isHM60A ? UpdateType.SPK : UpdateType.Q47, url, user)
  const rereadVersions = useRereadInstalledVersions()
  const currentSecurityLevel = useSecurityLevel()

  const { softwareVersion = '' } = versions.currentVersions
  const hasSystemAccess = hasAuthBit(user?.authtype, SYSTEM_ACCESS_BIT)
  const mayHaveFiles =
    !hasSystemAccess || Number.parseInt(softwareVersion, 10) >= FIRST_VERSION_WITH_VIEW_FILES
  const key = isHM60A && mayHaveFiles && user && ([url, user, 'readRemoteSMFiles'] as const)
  const listing = usePoll(
    key,
    ([url, user]) =>
      readUnitViewNames(url, user).catch((error: Error) => {
        // Asked without knowing its version, a unit may have no such files.
        if (hasSystemAccess || !isXmlError(error.cause)) throw error
        return []
      }),
    { skipsRetries: true },
  )
  const names = listing.data
  const remoteSMFiles = useMemo(() => toUnitViewEntries(names ?? []), [names])

  // The version decides whether there is a listing: until it is known, "no files" would be a guess.
  return {
    remoteSMFileNames: names ?? null,
    remoteSMFiles,
    isRemoteSMFileLoading: versions.isFetchingCurrent || (Boolean(key) && !names && !listing.error),
    fetchRemoteSMFileError: listing.error ?? versions.currentFetchError,
    unitLoadError: loadError,
    mutate: async () => (versions.currentFetchError ? rereadVersions() : listing.refresh()),
    isHM60A,
    currentSecurityLevel,
  }
}
