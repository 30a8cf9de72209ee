/*
 * Waits twice, first for importStatus from the provider and then for the restart, and tells the
 * two apart by the text. Only a successful restart sets isDone, which lifts the leave guard and
 * enables the closing button. A failure of the writes or of the restart goes to the provider
 * through setError.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { WorkProgress } from '@/design/components/progress/WorkProgress'
import { describeFailure } from '@/runtime/hooks/useNotices'
import { useLeaveGuard } from '@/runtime/routing/useLeaveGuard'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { restartForGraphics } from '@/unit/graphics/files/restart'
import type { LocalImportResult } from '@/unit/graphics/migration/localImport'
import { useLocalViewModal } from '../../../core/migration/GraphicLocalViewModalProvider'
import { useDialogButtons } from '../../../core/migration/useDialogButtons'
import { FailedFiles, type StepProps } from './steps'

/** Shows the writes, which the provider has started, and restarts the unit after them. */
export function LocalImportStorage({ isHM60A, close }: StepProps) {
  const { t } = useTranslation()
  const { user } = useAuth()
  const { url } = useXmlUrl()
  const { importStatus, setButtonProps, setError } = useLocalViewModal()
  const [isDone, setDone] = useState(false)
  useLeaveGuard(!isDone && 'hold')
  useDialogButtons(setButtonProps, [
    { text: t('t108'), variant: 'secondary', disabled: !isDone, onClick: close },
  ])

  // The general failure notice is off because setError below takes over the reporting.
  const restart = useUserCommand(() => restartForGraphics({ url, user, isHM60A }), {
    failureNotice: false,
    onSuccess: () => setDone(true),
    // The new error carries the readable text for display and keeps the original as its cause.
    onFailure: (cause) => setError(new Error(describeFailure(cause, t), { cause })),
  })
  // As an effect event it uses the latest restart without the effect having to depend on it.
  const goOn = useEffectEvent((writes: LocalImportResult) => {
    if (writes.succeeded) void restart.run()
    else setError(writes.error)
  })
  // Runs again only for a new importStatus. With restart among the dependencies, a changed
  // identity could restart the unit a second time.
  useEffect(() => {
    if (importStatus) goOn(importStatus)
  }, [importStatus])

  // Writes that count as succeeded may still list failed files, and then the closing text is a
  // different one.
  const doneText = importStatus?.failedFiles.length ? 't4972' : 't3574'
  // Once the writes have succeeded, what remains to wait for is the restart, so the text changes.
  const workText = importStatus?.succeeded ? 't3573' : 't3034'
  return (
    <>
      {/* During the wait already: the restart may end the session, and this dialog with it. */}
      <FailedFiles />
      <WorkProgress isWorking={!isDone} text={t(isDone ? doneText : workText)} />
    </>
  )
}
