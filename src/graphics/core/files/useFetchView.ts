import { useEffect, useEffectEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useSCADA } from '@/runtime/graphics-storage/SCADAProvider'
import { describeFailure, useNotices } from '@/runtime/hooks/useNotices'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useLostSessionLogout } from '@/runtime/session/lostSession'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { readUnitFileChunked } from '@/unit/graphics/files/graphicFiles'
import { convertUnitViewFile, type UnitView } from '@/unit/graphics/files/unitView'
import { withoutListPlace } from '@/unit/graphics/files/unitViewList'
import type { View } from '@/unit/graphics/model/View'
import { UnreadPointsError } from '@/unit/graphics/points/matchPoints'
import { storeView, type ViewEdits } from '@/unit/graphics/storage/changeViews'
import { type StorageResult, toFailure } from '@/unit/graphics/storage/connector'
import { LoadState } from '@/unit/site/unitsState'
import { isSessionLost, isXmlError } from '@/unit/wire/xmlError'

const SAVE_NOTICE = { title: 't17', seconds: 3, testId: 'useFetch-view-notification' }

/**
 * The view with this id, from a file of the unit or else from the storage. `hasError` is about the
 * file alone, and so the usual outcome for a view of the storage.
 */
export function useFetchView(viewId: string | undefined) {
  const { t } = useTranslation()
  const { showError } = useNotices()
  const { instance: storage, isLoading, storageConnectionError } = useSCADA().scadaStorage
  const file = useUnitViewFile(viewId)
  const storedView = (viewId && storage?.getViewById(viewId)) || undefined

  /** Never fails: a failure is shown, and told by the result. */
  async function onSaveView(edits: ViewEdits): Promise<StorageResult> {
    const result =
      storage && storedView
        ? await storeView(storage, storedView, edits)
        : toFailure(new Error('t3803'))
    // For a lost session the storage has ended the login, which says why.
    if (result.succeeded || isSessionLost(result.error)) return result
    const { error } = result
    console.warn(`The view was not saved: ${error.message}`)
    showError(isXmlError(error) ? describeFailure(error, t) : error.message, SAVE_NOTICE)
    return result
  }

  const view: UnitView | View | undefined = file?.view ?? storedView
  return {
    storage,
    view,
    error: storageConnectionError,
    isLoading,
    onSaveView,
    fileLoading: !file,
    hasError: Boolean(file && !file.view),
  }
}

/** Not through the request cache: an editor changes the view that it gets. */
function useUnitViewFile(viewId = '') {
  const { user } = useAuth()
  const { url } = useXmlUrl()
  const { units, loadState, getFirstValidUrl, getFirstValidUnitNetwork, getUnitLabelText } =
    useUnit()
  const { t } = useTranslation()
  const { showError } = useNotices()
  const logOut = useLostSessionLogout()
  const [outcome, setOutcome] = useState<{ viewId: string; view?: UnitView }>()
  if (outcome && outcome.viewId !== viewId) setOutcome(undefined)

  const read = useEffectEvent(async (isWanted: () => boolean) => {
    const filename = withoutListPlace(viewId)
    // The id of a stored view names no file, and the unit need not be asked to learn that.
    if (!user || !/flp/i.test(filename)) return undefined
    try {
      const file = await readUnitFileChunked([user, url, filename])
      if (!isWanted()) return undefined
      const [view] = await convertUnitViewFile(
        file,
        units,
        user,
        getFirstValidUrl,
        getFirstValidUnitNetwork,
      )
      return view
    } catch (error) {
      if (isWanted() && isSessionLost(error)) logOut()
      // The error state does not say that the file is sound, nor which unit it waits for.
      if (isWanted() && error instanceof UnreadPointsError)
        showError(t('t4110', { units: getUnitLabelText(error.unit) }))
      return undefined
    }
  })

  // Once for an id: a unit that rejoins the site loads the units again, and must not undo the edits.
  const isDue = loadState === LoadState.DONE && !outcome
  useEffect(() => {
    if (!isDue) return
    let isWanted = true
    // Not at once: in development React runs an effect twice.
    queueMicrotask(async () => {
      const view = isWanted ? await read(() => isWanted) : undefined
      if (isWanted) setOutcome({ viewId, view })
    })
    return () => {
      isWanted = false
    }
  }, [isDue, viewId])

  return outcome?.viewId === viewId ? outcome : undefined
}
