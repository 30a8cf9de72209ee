import { useCallback, useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { createUuid } from '@/lib/uuid'
import { useSCADA } from '@/runtime/graphics-storage/SCADAProvider'
import { useNotices } from '@/runtime/hooks/useNotices'
import { useIsAnyModalOpen } from '@/runtime/modals/ModalProvider'
import { getLeaveMode } from '@/runtime/routing/useLeaveGuard'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { readUnitFileChunked } from '@/unit/graphics/files/graphicFiles'
import { convertUnitViewFile, type UnitView } from '@/unit/graphics/files/unitView'
import { withoutListPlace } from '@/unit/graphics/files/unitViewList'
import type { View } from '@/unit/graphics/model/View'
import { UnreadPointsError } from '@/unit/graphics/points/matchPoints'
import {
  contentOf,
  type OpenedView,
  type SaveResult,
  storeView,
  type ViewEdits,
} from '@/unit/graphics/storage/changeViews'
import { toFailure } from '@/unit/graphics/storage/connector'
import type { ViewStorage } from '@/unit/graphics/storage/ViewStorage'
import { isSessionLost } from '@/unit/wire/xmlError'
import { describeCause } from '../describeCause'
import { useFileForEditing } from './useFileForEditing'
import { useStorageRenewal } from './useStorageRenewal'

const SAVE_NOTICE = { title: 't17', seconds: 3, testId: 'useFetch-view-notification' }

/**
 * The view with this id, from a file of the unit or else from the storage. `hasError` is about the
 * file alone, and so the usual outcome for a view of the storage.
 */
export function useFetchView(
  viewId: string | undefined,
  /** Before somebody else's work is replaced. */
  confirm: (question: string) => Promise<boolean>,
) {
  const { t } = useTranslation()
  const { showError } = useNotices()
  const { instance: storage, isLoading, storageConnectionError } = useSCADA().scadaStorage
  const file = useUnitViewFile(viewId)
  const { opened, keepOpened } = useOpenedView(viewId, storage)

  async function store(edits: ViewEdits, expected: OpenedView): Promise<SaveResult> {
    if (!storage) return toFailure(new Error('t3803'))
    const result = await storeView(storage, expected, edits)
    const { rival } = result
    if (!rival) return result
    const { name } = expected
    const question = t(rival.content === undefined ? 't5296' : 't5295', { name })
    return (await confirm(question)) ? store(edits, { ...expected, ...rival }) : result
  }

  /** Never fails: a failure is shown, and told by the result. */
  async function onSaveView(edits: ViewEdits): Promise<SaveResult> {
    keepOpened()
    const result: SaveResult = opened ? await store(edits, opened) : toFailure(new Error('t3803'))
    if (opened && result.succeeded) opened.content = contentOf(storage?.getViewById(opened.id))
    // The user has kept what somebody else has stored.
    if (result.rival) return result
    // For a lost session the storage has ended the login, which says why.
    if (result.succeeded || isSessionLost(result.error)) return result
    console.warn(`The view was not saved: ${result.error.message}`)
    showError(describeCause(result.error, t, { lead: 't3819' }), SAVE_NOTICE)
    return result
  }

  const view: UnitView | View | undefined = file?.content ?? opened?.view
  return {
    storage,
    view,
    /** The editor's key: another one where the view is opened anew. */
    opening: opened?.opening ?? viewId,
    /** For an editor that has begun to change the view, and does not ask before it is left. */
    keepOpened,
    error: storageConnectionError,
    isLoading,
    onSaveView,
    fileLoading: !file,
    hasError: Boolean(file && !file.content),
  }
}

interface Opened extends OpenedView {
  view: View
  opening: string
  /** The user has begun to work on it. */
  isKept?: boolean
}

/**
 * At once as this login knows it. If somebody else has changed it since, it is opened anew, unless the
 * user has begun to work on it. An editor keeps its view also when somebody else deletes it.
 */
function useOpenedView(viewId: string | undefined, storage: ViewStorage | null) {
  const [opened, setOpened] = useState<Opened>()
  const keepOpened = useCallback(() => {
    if (opened) opened.isKept = true
  }, [opened])
  // What is done in a dialog may come after it has closed.
  const isAnyModalOpen = useIsAnyModalOpen()
  useEffect(() => {
    if (isAnyModalOpen) keepOpened()
  }, [isAnyModalOpen, keepOpened])

  const isUntouched = () => !opened?.isKept && !getLeaveMode()
  useStorageRenewal(storage, {
    viewId,
    isWanted: isUntouched,
    onRenewed() {
      const stored = opened && storage?.getViewById(opened.id)
      if (!stored || stored === opened.view || !isUntouched()) return
      const hasChanged = stored.name !== opened.name || contentOf(stored) !== opened.content
      if (hasChanged) setOpened(open(stored))
    },
  })

  if (opened?.id === viewId) return { opened, keepOpened }
  const view = (viewId && storage?.getViewById(viewId)) || undefined
  if (view) setOpened(open(view))
  return { opened: undefined, keepOpened }
}

function open(view: View): Opened {
  return { id: view.id, name: view.name, content: contentOf(view), view, opening: createUuid() }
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
