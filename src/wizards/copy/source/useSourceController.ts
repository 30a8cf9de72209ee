/*
 * Keeps the list of source controllers in step with the unit while the user chooses one or loads a
 * settings file into it. Opening, refreshing and rereading share one user command, `reading`, and
 * its results reach the wizard's shared source through `show`. A choice records the sent index, is
 * written, and is then read again after a delay; a loaded file is followed by a read in file load
 * mode without a delay. The returned flags tell the step which part of this is still running.
 */
import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { SaveListItem } from '@/configuration/rows/rowTypes'
import { useSaveListItem } from '@/configuration/rows/useSaveListItem'
import { isDeepEqual } from '@/lib/equality'
import { pause } from '@/lib/pause'
import { describeFailure, useNotices } from '@/runtime/hooks/useNotices'
import { useIsInstallationVersionAtLeast41 } from '@/runtime/session/useIsInstallationVersionAtLeast41'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { usePollingSuspended } from '@/runtime/site/usePollingSuspended'
import type { CopyTable } from '@/unit/copy-settings/copyTable'
import { loadControllerSettingsFile, SettingsFileError } from '@/unit/copy-settings/settingsFile'
import {
  openSourceControllerList,
  refreshSourceControllerList,
  type SourceController,
  type SourceWatch,
} from '@/unit/copy-settings/sourceController'
import { toSourceIndex } from '@/unit/copy-settings/sourceIndex'
import type { ConfigurationItem } from '@/unit/menus/listItem'
import { isXmlError } from '@/unit/wire/xmlError'
import { useWizardSignal } from '../../window/useWizardSignal'
import { useRefrigCopy } from '../RefrigCopyProvider'
import { useOnOpen } from '../useStepRead'

/** The unit needs this long to take up a change. */
export const REREAD_DELAY_MS = 1000

/** The choice of the source controller, and the files that are loaded into it. */
export function useSourceController(table: CopyTable) {
  const { t } = useTranslation()
  const { showError } = useNotices()
  const { source, setSource, sentSource, isHvac, currentUnitUrl: url } = useRefrigCopy()
  // State without a setter freezes the answer of the first render: whether the wizard already held
  // a source when this step opened. Computed afresh, it would turn true as soon as the first read
  // fills `source`.
  const [isBackToSourceController] = useState(source !== undefined)
  const getSignal = useWizardSignal()
  const isWanted = () => !getSignal().aborted

  // A ref, because a long read keeps the `watch` of the render that started it. Through the ref it
  // still sees the present polling state.
  const isSuspended = useRef(false)
  isSuspended.current = usePollingSuspended(url, true, useIsInstallationVersionAtLeast41())
  // An equal read keeps the held object and so its identity. A read that yields undefined leaves
  // the source as it is.
  const show = (read: SourceController | undefined) =>
    read && setSource((held) => (isDeepEqual(held, read) ? held : read))
  const watch: SourceWatch = {
    ...{ isHvac, isWanted },
    isPollingSuspended: () => isSuspended.current,
    onBusy: show,
  }

  // Raised after a write and lowered when a read succeeds. After a failed read the choice
  // therefore still counts as loading.
  const [isChoiceInDoubt, setChoiceInDoubt] = useState(false)
  const reading = useUserCommand(
    async (read: () => Promise<SourceController | undefined>) => show(await read()),
    { failureNotice: false, onSuccess: () => setChoiceInDoubt(false) },
  )
  const open = () =>
    reading.run(() => openSourceControllerList(table, watch, isBackToSourceController))
  const refresh = (delayMs = 0, fileLoadMode = false) =>
    reading.run(async () => {
      // The pause is part of the command, so `isBusy` covers the wait as well as the read, and the
      // step does not unlock Next in between.
      await pause(delayMs)
      return refreshSourceControllerList(fileLoadMode, table, watch)
    })
  useOnOpen(open)

  // Also after a write without an answer, which may have changed the choice all the same.
  const write = useSaveListItem(
    () => {
      setChoiceInDoubt(true)
      void refresh(REREAD_DELAY_MS)
    },
    { isAudited: false },
  )
  const [isWriting, setWriting] = useState(false)
  const save: SaveListItem = (item, change, list) => {
    // Set before the write starts, so that the shared ref already holds the new index while the
    // write is under way.
    sentSource.current = toSourceIndex(table.tableAddress, change.ival ?? '')
    setWriting(true)
    return write(item, change, list).finally(() => setWriting(false))
  }

  const fileLoad = useUserCommand(
    async (file: File, browseItem: ConfigurationItem, bpidx: string) => {
      await loadControllerSettingsFile(file, browseItem, { url, user: table.user, bpidx, isWanted })
      // Awaited inside the command, so that the file load counts as running until this read is
      // over.
      await refresh(0, true)
    },
    {
      failureNotice: false,
      onFailure(error, file) {
        const testId = 'copyItem-content-notification'
        showError(describeLoadFailure(error, file), { title: 't17', testId })
        // The unit may have taken the file all the same, and be busy with the controller.
        if (!isXmlError(error) && !(error instanceof SettingsFileError)) void refresh(0, true)
      },
    },
  )

  // The order of the tests matters: an XML error gets its own description and an unknown error a
  // general text, so just a SettingsFileError reaches the last two lines. There 'name' puts the
  // file's name in front, 'model' appends the expected model, and any other fault gets t3432.
  function describeLoadFailure(error: unknown, file: File) {
    if (isXmlError(error)) return describeFailure(error, t)
    if (!(error instanceof SettingsFileError)) return t('t4771')
    if (error.fault === 'name') return `${file.name} ${t('t3205')}`
    return error.fault === 'model' ? `${t('t3431')} ${error.expectedModel}` : t('t3432')
  }

  return {
    source,
    error: reading.error,
    /** From a choice until the unit has told which controller it has loaded. */
    isControllerLoading: isWriting || isChoiceInDoubt,
    isLoadingConfigFile: fileLoad.isRunning,
    isBusy: isWriting || reading.isRunning || fileLoad.isRunning,
    // Without a source there is no list to refresh, so the retry opens it again.
    retry: async () => void (await (source ? refresh() : open())),
    save,
    loadFile(file: File | undefined, browseItem: ConfigurationItem) {
      const bpidx = source?.selectedDeviceBpidx
      // Nothing starts without a file or a selected controller.
      if (file && bpidx !== undefined) void fileLoad.run(file, browseItem, bpidx)
    },
  }
}
