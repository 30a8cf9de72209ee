/*
 * Creates a view of the chosen kind and reports how far a local one has come. Cloud and unit views
 * take one path: store, then close the form whatever the outcome. A local view takes another,
 * because the unit has to restart after the upload: its stages go through progress, and the form
 * returns only if the conversion or upload fails. The command wrapper runs all of them and
 * supplies the running flag.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { nextTask } from '@/lib/pause'
import { createUuid } from '@/lib/uuid'
import { describeFailure } from '@/runtime/hooks/useNotices'
import { ViewKind } from '@/unit/graphics/constants'
import { toShortDataUrl } from '@/unit/graphics/drawing/styles'
import { createLocalGraphicFile, createUnitViewFile } from '@/unit/graphics/files/newFiles'
import { restartForGraphics } from '@/unit/graphics/files/restart'
import { convertBackgroundFile } from '@/unit/graphics/formats/convertBackgroundFile'
import { parseLocalGraphicFile } from '@/unit/graphics/formats/fileContents'
import { createBackgroundNode } from '@/unit/graphics/model/graphNode'
import { changeViews } from '@/unit/graphics/storage/changeViews'
import { isSessionLost } from '@/unit/wire/xmlError'
import { readFileBytes, readImageWithSize } from '../../core/files/backgroundFile'
import { SAVE_FAILURE, useListCommand } from '../list/useListCommand'
import type { NewViewKinds } from './useNewViewKinds'

/** How far a new local view has come. */
export type LocalProgress =
  | { stage: 'uploading'; percent: number }
  | { stage: 'restarting' }
  | { stage: 'done'; shouldLogout?: boolean }
  | { stage: 'failed'; reason: string }

interface CreationEvents {
  onStored: () => void
  onClose: () => void
  /** The form comes back for another try. */
  onLocalUploadFailed: () => void
}

export function useCreateView(kinds: NewViewKinds, events: CreationEvents) {
  const { storage, access, isHM60A } = kinds
  const { t } = useTranslation()
  const [progress, setProgress] = useState<LocalProgress>()

  async function createCloudView(name: string, file?: File) {
    if (!storage) return
    // Without a picture the view is stored with an empty drawing.
    const drawing = file ? await drawBackground(file) : ''
    await changeViews(storage, () => storage.addView(name, '', drawing))
    events.onStored()
  }

  async function convert(file: File, isLocal: boolean) {
    // Shared by unit and local views; an empty result becomes an error that names the file, so
    // nothing is sent.
    const base64 = convertBackgroundFile(file, await readFileBytes(file), t, isLocal)
    if (!base64) throw new Error(t('t4830', { filename: file.name }))
    // A graphic file is taken as it is, and a cut one must not reach the unit's display.
    if (isLocal) parseLocalGraphicFile(base64, isHM60A, t, access?.loginUnit)
    return base64
  }

  async function createUnitView(file: File) {
    if (!access) return
    const base64 = await convert(file, false)
    // The list is read again after a failure too, as finally runs either way.
    await createUnitViewFile(access.url, access.user, base64).finally(kinds.rereadUnitFiles)
  }

  async function createLocalView(file: File) {
    if (!access) return
    try {
      // Conversion belongs inside the try: a file that cannot be read brings the form back just as
      // a broken upload does.
      const base64 = await convert(file, true)
      const showUpload = (percent: number) => setProgress({ stage: 'uploading', percent })
      showUpload(0)
      await createLocalGraphicFile(access, base64, showUpload)
    } catch (error) {
      setProgress(undefined)
      events.onLocalUploadFailed()
      void kinds.rereadLocalFiles()
      // Thrown on after the cleanup, so the restart below is not reached and the command still
      // sees the failure.
      throw error
    }

    setProgress({ stage: 'restarting' })
    try {
      // The file has been uploaded by now, so a failure from here on ends in the stage 'failed'
      // and does not bring the form back.
      const { shouldLogout } = await restartForGraphics({ ...access, isHM60A })
      setProgress({ stage: 'done', shouldLogout })
      // When a logout is due, the local files are not read again.
      if (shouldLogout) return
    } catch (error) {
      if (isSessionLost(error)) throw error
      setProgress({ stage: 'failed', reason: describeFailure(error, t) })
    }
    void kinds.rereadLocalFiles()
  }

  const { run, isRunning } = useListCommand(async (kind: ViewKind, name: string, file?: File) => {
    // Returned before the try, so onClose is not called for a local view, whose progress is still
    // to be shown.
    if (kind === ViewKind.LOCAL_VIEW) return file && createLocalView(file)
    try {
      if (kind === ViewKind.REMOTE_VIEW_CLOUD) await createCloudView(name, file)
      else if (file) await createUnitView(file)
    } finally {
      events.onClose()
    }
  }, SAVE_FAILURE)
  return { create: run, isRunning, progress }
}

/** A picture may have megabytes, so the page draws between the steps. Its Base64 needs no escaping. */
async function drawBackground(file: File) {
  const { base64, width, height } = await readImageWithSize(file)
  await nextTask()
  const image = toShortDataUrl(base64)
  await nextTask()
  // A short unique text holds the image's place while the node is serialized, so JSON.stringify
  // need not scan megabytes. The replacement is a function because a plain string would have its
  // '$' patterns interpreted.
  const gap = createUuid()
  return JSON.stringify([createBackgroundNode(gap, width, height)]).replace(gap, () => image)
}
