/*
 * Saves an edited file to the unit in a fixed order: the question, the search for a rival, the
 * replacement, and for every kind but `flp` a restart. The hook gathers session, unit and dialogs,
 * and the function it returns runs the steps, reporting each through `show`. Failures of the
 * search, the build and the replacement meet in one catch, where `file.presence` decides whether
 * the file is kept and leaving is guarded. The restart is not awaited and reports in the same
 * dialog after the promise has settled.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { describeFailure, useNotices } from '@/runtime/hooks/useNotices'
import { useBusyDialog } from '@/runtime/modals/BusyDialog'
import { askBeforeClosing, useLeaveGuard } from '@/runtime/routing/useLeaveGuard'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useLostSessionLogout } from '@/runtime/session/lostSession'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { keepMissingFile, releaseFile } from '@/unit/graphics/files/missingFiles'
import {
  acceptRival,
  type EditedFile,
  findRival,
  replaceGraphicFile,
} from '@/unit/graphics/files/replaceFile'
import { restartForGraphics } from '@/unit/graphics/files/restart'
import { bindToLogin } from '@/unit/wire/loginNumber'
import { isSessionLost } from '@/unit/wire/xmlError'
import { UnitWorkDialog, type UnitWorkDialogProps } from './UnitWorkDialog'
import { useConfirmation } from './useConfirmation'

const TEXTS = {
  local: { description: 't3628', deleting: 't3541', uploading: 't3629', done: 't3631' },
  unitView: { description: 't3820', deleting: 't3823', uploading: 't3823', done: 't3824' },
}
export const FAILURE_NOTICE = { title: 't17', seconds: 3 }
const MISSING_TEXTS = { missing: 't4872', unsure: 't5060' }
const MISSING_NOTICE = { title: 't17', seconds: 30 }

/**
 * Gives the save of a file that lies on the unit: the question, the new file in place of the old one,
 * and for a local graphic the restart. It never fails, and tells whether the new file is on the unit
 * as soon as that is known. `build` may fail with a translated message.
 */
export function useGraphicFileSave({ usesLocalProbe = false } = {}) {
  const { t } = useTranslation()
  const { user } = useAuth()
  const { url } = useXmlUrl()
  const [unit] = useUnit().units
  const { showError } = useNotices()
  const logOut = useLostSessionLogout()
  const ask = useConfirmation()
  const [openProgress, closeProgress] = useBusyDialog(UnitWorkDialog)
  // The editor then holds the only copy, changed or not.
  const [isFileAtRisk, setFileAtRisk] = useState(false)
  useLeaveGuard(isFileAtRisk && 'ask')

  return async (file: EditedFile, build: () => Uint8Array): Promise<boolean> => {
    const isLocal = file.kind !== 'flp'
    if (!user || !(await ask(t('t3632'), isLocal))) return false

    const texts = isLocal ? TEXTS.local : TEXTS.unitView
    // Bound before the first request, so that every later step can tell whether the login is still
    // the one the save began under.
    const isSameLogin = bindToLogin()
    // Opens nothing once the login has changed. `onDone` closes the dialog unless the caller gives
    // another end, as the restart does with a logout.
    const show = (state: UnitWorkDialogProps['state'], text: string, onDone = closeProgress) => {
      const frame = { title: t('t3627'), description: t(texts.description) }
      if (isSameLogin())
        openProgress({ ...frame, testId: 'graphic-save-modal', state, text, onDone })
    }

    // Nobody awaits this, so it has to catch its own errors. The failed text still begins with the
    // `done` text, because the new file is already on the unit by then.
    async function restart() {
      show('working', t('t3630'))
      try {
        const isHM60A = file.kind === 'vz2'
        const { shouldLogout } = await restartForGraphics({ url, user, isHM60A, usesLocalProbe })
        show('done', t(texts.done), shouldLogout ? () => logOut() : closeProgress)
      } catch (error) {
        if (isSessionLost(error) && isSameLogin()) logOut()
        else show('failed', `${t(texts.done)} ${describeFailure(error, t)}`)
      }
    }

    try {
      const onStep = (step: 'deleting' | 'uploading') => show('working', t(texts[step]))
      onStep('deleting')
      const rival = await findRival(file, { url, user })
      if (rival) {
        closeProgress()
        const question = t(rival.bytes ? 't5295' : 't5296', { name: file.name })
        if (!(await ask(question))) return false
        acceptRival(file, rival)
      }
      // `build()` runs while the arguments are evaluated: if it throws, the replacement is never
      // called.
      await replaceGraphicFile(file, build(), { url, user, t, onStep })
    } catch (error) {
      const { name, presence } = file
      const warning = presence && t(MISSING_TEXTS[presence], { name })
      const reason = (error instanceof Error && error.message) || t('t3819')
      setFileAtRisk(Boolean(presence))
      if (presence && unit) void askBeforeClosing(keepMissingFile(file, { url, unit }))
      else releaseFile(file)
      closeProgress()
      // The dialog is no use here, as `show` is silent under another login and a logout follows
      // under the same one. A file at risk is therefore told in a notice of 30 seconds, and
      // `logOut` is held back from a login that did not start this save.
      if (!isSameLogin() || isSessionLost(error)) {
        if (presence) showError(t('t5061', { name }), MISSING_NOTICE)
        if (isSameLogin()) logOut()
      } else if (warning) {
        // A notice could be missed, and would lie over the save button.
        show('failed', `${reason} ${warning}`)
      } else showError(reason, FAILURE_NOTICE)
      return false
    }

    // Lifts the guard that an earlier failed attempt may have left.
    setFileAtRisk(false)
    releaseFile(file)
    if (isLocal) void restart()
    else show('done', t(texts.done))
    return true
  }
}
