import { useTranslation } from 'react-i18next'
import { useSCADA } from '@/runtime/graphics-storage/SCADAProvider'
import { useNotices } from '@/runtime/hooks/useNotices'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { readUnitFileChunked } from '@/unit/graphics/files/graphicFiles'
import { convertUnitViewFile, type UnitView } from '@/unit/graphics/files/unitView'
import { withoutListPlace } from '@/unit/graphics/files/unitViewList'
import type { View } from '@/unit/graphics/model/View'
import { UnreadPointsError } from '@/unit/graphics/points/matchPoints'
import { storeView, type ViewEdits } from '@/unit/graphics/storage/changeViews'
import { type StorageResult, toFailure } from '@/unit/graphics/storage/connector'
import { isSessionLost } from '@/unit/wire/xmlError'
import { describeCause } from '../describeCause'
import { useFileForEditing } from './useFileForEditing'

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
    console.warn(`The view was not saved: ${result.error.message}`)
    showError(describeCause(result.error, t, { lead: 't3819' }), SAVE_NOTICE)
    return result
  }

  const view: UnitView | View | undefined = file?.content ?? storedView
  return {
    storage,
    view,
    error: storageConnectionError,
    isLoading,
    onSaveView,
    fileLoading: !file,
    hasError: Boolean(file && !file.content),
  }
}

function useUnitViewFile(viewId = '') {
  const { user } = useAuth()
  const { url } = useXmlUrl()
  const { units, getFirstValidUrl, getFirstValidUnitNetwork, getUnitLabelText } = useUnit()
  const { t } = useTranslation()
  const { showError } = useNotices()

  async function read(isWanted: () => boolean) {
    const filename = withoutListPlace(viewId)
    // The id of a stored view names no file, and the unit need not be asked to learn that.
    if (!user || !/flp/i.test(filename)) return undefined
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
  }

  return useFileForEditing(viewId, read, (error) => {
    // The error state does not say that the file is sound, nor which unit it waits for.
    if (error instanceof UnreadPointsError)
      showError(t('t4110', { units: getUnitLabelText(error.unit) }))
  })
}
