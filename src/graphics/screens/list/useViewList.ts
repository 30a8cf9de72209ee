import { useCallback, useEffect, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { inTurn } from '@/lib/inTurn'
import { useSCADA } from '@/runtime/graphics-storage/SCADAProvider'
import { useNotices } from '@/runtime/hooks/useNotices'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { MAX_CLOUD_VIEWS, MAX_LOCAL_VIEWS } from '@/unit/graphics/constants'
import { RemoteUiKind } from '@/unit/graphics/migration/remoteUi'
import { renewViews } from '@/unit/graphics/storage/changeViews'
import { listViews } from '@/unit/graphics/viewList'
import { toUnitRecord } from '@/unit/site/unitRecord'
import { isSessionLost } from '@/unit/wire/xmlError'
import { describeCause } from '../../core/describeCause'
import { useRemoteSmFiles } from '../../core/files/useRemoteSmFiles'
import { useSelectedRemoteUi } from '../../core/migration/useSelectedRemoteUi'
import { useStorageFailure } from '../../core/useStorageFailure'
import { LIST_NOTICE } from './useListCommand'

export type ViewList = ReturnType<typeof useViewList>

/** All views of the login unit and of the storage. A failure to read either is told once. */
export function useViewList() {
  const { t } = useTranslation()
  const { showError } = useNotices()
  const { user } = useAuth()
  const { url } = useXmlUrl()
  const { units, unreadNetworks, loadError, getFirstValidUrl, getFirstValidUnitNetwork } = useUnit()
  const { instance, isLoading, storageConnectionError: storageError } = useSCADA().scadaStorage
  const {
    remoteSMFiles: unitFiles,
    fetchRemoteSMFileError: listingError,
    ...listing
  } = useRemoteSmFiles()
  const storage = isLoading ? null : instance

  // The storage changes in place: whoever changes it says so.
  const [revision, setRevision] = useState(0)
  const refresh = useCallback(() => setRevision((count) => count + 1), [])
  // A change of an earlier visit may still be on its way, and be taken back.
  useEffect(() => {
    if (storage) void inTurn(storage, async () => refresh())
  }, [storage, refresh])
  // biome-ignore lint/correctness/useExhaustiveDependencies: the revision stands for the storage's content
  const views = useMemo(
    () => listViews(unitFiles, storage?.getViews() ?? []),
    [unitFiles, storage, revision],
  )

  /** Gives all as they are stored by now: an export that lacks a colleague's work would pass for a backup. */
  async function readAnew() {
    const known = storage?.getViews()
    if (storage) await renewViews(storage)
    if (storage?.getViews() !== known) refresh()
    return listViews(unitFiles, storage?.getViews() ?? [])
  }

  const storageText = storageError && describeCause(storageError, t)
  useEffect(() => {
    if (storageText) showError(storageText, LIST_NOTICE)
  }, [storageText, showError])
  // That of an earlier visit is still cached while the listing is read again.
  const [formerError] = useState(listingError)
  useEffect(() => {
    if (!listingError || listingError === formerError || isSessionLost(listingError)) return
    showError('t3818', LIST_NOTICE)
  }, [listingError, formerError, showError])

  return {
    views,
    storage,
    refresh,
    readAnew,
    rereadUnitFiles: listing.mutate,
    isLoading: isLoading || listing.isRemoteSMFileLoading,
    storageError,
    storageFailure: useStorageFailure(),
    listingError,
    unitLoadError: loadError,
    isStorageFull: views.length - unitFiles.length >= MAX_CLOUD_VIEWS,
    isUnitFull: unitFiles.length >= MAX_LOCAL_VIEWS,
    servesOlderUi: useSelectedRemoteUi(url) === RemoteUiKind.qyb,
    site: user && {
      url,
      user,
      units: [...units, ...unreadNetworks.map(toUnitRecord)],
      urlOf: getFirstValidUrl,
      unitNetworkOf: getFirstValidUnitNetwork,
    },
  }
}
