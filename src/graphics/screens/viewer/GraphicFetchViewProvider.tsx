import {
  createContext,
  type PropsWithChildren,
  use,
  useEffect,
  useEffectEvent,
  useReducer,
} from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation } from 'react-router'
import { useSCADA } from '@/runtime/graphics-storage/SCADAProvider'
import { useHasLasted } from '@/runtime/hooks/useHasLasted'
import { describeFailure, useNotices } from '@/runtime/hooks/useNotices'
import { useIsAnyModalOpen } from '@/runtime/modals/ModalProvider'
import { useUnit } from '@/runtime/site/UnitProvider'
import type { View } from '@/unit/graphics/model/View'
import type { ViewStorage } from '@/unit/graphics/storage/ViewStorage'
import { LoadState } from '@/unit/site/unitsState'
import { isSessionLost, isXmlError } from '@/unit/wire/xmlError'
import { useRemoteSmFiles } from '../../core/files/useRemoteSmFiles'
import { useStorageRenewal } from '../../core/files/useStorageRenewal'
import { useStorageFailure } from '../../core/useStorageFailure'
import { useUnitView, VIEWER_NOTICE } from './useUnitView'
import { viewIdOf } from './viewAddress'

interface GraphicFetchViewer {
  storage: ViewStorage | null
  /** What can be watched: the storage's top-level views, then the unit's files. */
  total: { id: string; name: string }[]
  /** What the address names. */
  viewId: string | undefined
  view: View | undefined
  /** The view is awaited; where the address names none, the first of `total` is. */
  isLoading: boolean
  /** Why there may be no view, where that is a failed read. */
  failure: { messageKey: string; retry?: () => void } | undefined
  /** The units whose points are missing from the view, and the call that asks them again. */
  unreadUnits: readonly string[]
  retryUnits: () => void
}

/** The unit's files are then shown without the cloud views, which usually come first. */
const STORAGE_PATIENCE_MS = 3000
/** With photos among them, the views are megabytes, and a change made next would wait for their read. */
const GLANCE_MS = 10_000

const ViewerContext = createContext<GraphicFetchViewer | null>(null)

/** Gathers the views that can be watched, and follows the address to the current one. */
export function GraphicFetchViewProvider({ children }: PropsWithChildren) {
  const { loadState } = useUnit()
  const { scadaStorage } = useSCADA()
  const { instance: storage, storageConnectionError: storageError } = scadaStorage
  const storageFailure = useStorageFailure()
  const listing = useRemoteSmFiles()
  const { remoteSMFiles: files, fetchRemoteSMFileError: listingError } = listing
  useFailureNotices(storageError, listingError)
  // The import dialog changes the storage in place: look again when it closes.
  useIsAnyModalOpen()
  const [, lookAgain] = useReducer((count: number) => count + 1, 0)

  const viewId = viewIdOf(useLocation().pathname)
  const stored = storage?.getViews() ?? []
  const filename = files.find(({ id }) => id === viewId)?.name
  const file = useUnitView(filename)
  const view = filename ? file.view : stored.find(({ id }) => id === viewId)

  const isListing =
    scadaStorage.isLoading || listing.isRemoteSMFileLoading || loadState !== LoadState.DONE
  const isStorageLate = useHasLasted(scadaStorage.isLoading, STORAGE_PATIENCE_MS)
  const hasFirst = stored.length > 0 || (isStorageLate && files.length > 0)
  const isKnown = viewId ? view || filename : hasFirst
  // A view that is not there may have been stored just now.
  const afterMs = isKnown || isListing ? GLANCE_MS : undefined
  useStorageRenewal(storage, { onRenewed: lookAgain, afterMs })

  function findFailure() {
    if (file.hasFailed) return { messageKey: 't3818', retry: file.retry }
    if (listingError) return { messageKey: 't959', retry: () => void listing.mutate() }
    return storageFailure
  }

  const viewer = {
    ...{ storage, viewId, view },
    total: [...stored, ...files],
    isLoading: isKnown ? file.isLoading : isListing,
    failure: findFailure(),
    unreadUnits: file.unreadUnits,
    retryUnits: file.retry,
  }
  return <ViewerContext value={viewer}>{children}</ViewerContext>
}

export function useGraphicFetchViewer() {
  const viewer = use(ViewerContext)
  if (viewer) return viewer
  throw new Error('useGraphicFetchViewer must be used within a GraphicFetchViewProvider')
}

function useFailureNotices(storageError: Error | null, listingError: unknown) {
  const { t } = useTranslation()
  const { showError } = useNotices()
  const tell = useEffectEvent((error: unknown, text: string) => {
    if (!isSessionLost(error)) showError(text, VIEWER_NOTICE)
  })
  const storageText =
    storageError &&
    (isXmlError(storageError) ? describeFailure(storageError, t) : storageError.message)
  useEffect(() => {
    if (storageText) tell(storageError, storageText)
  }, [storageError, storageText])
  useEffect(() => {
    if (listingError) tell(listingError, 't3818')
  }, [listingError])
}
