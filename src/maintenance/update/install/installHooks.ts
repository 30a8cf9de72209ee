import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useLostSessionLogout } from '@/runtime/session/lostSession'
import type { LoginUser } from '@/unit/session/user'
import { requireAnswer } from '@/unit/site/absentUnits'
import type { InstallReport, Reporter } from '@/unit/updates/installReport'
import { prepareSoftwarePackage } from '@/unit/updates/preparePackage'
import type { RestartOutcome } from '@/unit/updates/restartWatch'
import { bindToLogin } from '@/unit/wire/loginNumber'
import { ExpiredTokenError } from '@/unit/wire/proxy'
import { isSessionLost } from '@/unit/wire/xmlError'

export interface InstallState extends Partial<InstallReport>, Partial<RestartOutcome> {
  /** "failing": the failure is known, but commands still go to the unit. */
  phase: 'waiting' | 'running' | 'failing' | 'failed' | 'completed'
}

export type Install = (url: string, report: Reporter) => Promise<RestartOutcome | undefined>

/**
 * Starts an install each time `trigger` turns true, and holds what it reports. A trigger that falls
 * back stops nothing. A unit without an address fails, lest its commands reach another unit.
 */
export function useInstall(url: string | undefined, trigger: boolean, install: Install) {
  const [state, setState] = useState<InstallState>({ phase: 'waiting' })
  const logOut = useLostSessionLogout()

  const start = useEffectEvent(async () => {
    const isSameLogin = bindToLogin()
    let last: InstallReport | undefined
    try {
      if (!url) throw new Error('t4510')
      setState({ phase: 'running', stage: 'uploading', percent: 0 })
      await requireAnswer(url)
      const outcome = await install(url, (report) => {
        last = report
        setState({ ...report, phase: report.error ? 'failing' : 'running' })
      })
      setState({ ...outcome, phase: 'completed', percent: 100 })
    } catch (error) {
      setState({ ...last, phase: 'failed', error })
      if (isSameLogin() && isCutOff(last, error)) logOut({ ignoresHold: true })
    }
  })

  // Strict mode runs an effect twice.
  const wasTriggered = useRef(false)
  useEffect(() => {
    if (trigger && !wasTriggered.current) void start()
    wasTriggered.current = trigger
  }, [trigger])

  return state
}

/** Brings a package to a unit and has it unpacked, without installing it. */
export function useSoftwarePackageUpload(
  url: string | undefined,
  user: LoginUser | null,
  file: Blob | undefined,
  isDatabase: boolean,
  checkPrerequisites: boolean,
  trigger: boolean,
) {
  const state = useInstall(url, trigger, async (url, report) => {
    if (!file) throw new Error('t3014')
    await prepareSoftwarePackage({ url, user, file, isDatabase, checkPrerequisites }, report)
    return undefined
  })
  return {
    isUploading: state.phase === 'running' && state.stage === 'uploading',
    fileUploadProgress: state.percent ?? 0,
    isCompleted: state.phase === 'completed',
    isFailed: state.phase === 'failed',
    stage: state.stage,
    error: state.error,
  }
}

function isCutOff(report: InstallReport | undefined, error: unknown) {
  const reasons = [error, error instanceof Error && error.cause]
  if (reasons.some((reason) => reason instanceof ExpiredTokenError)) return true
  // No restart explains a session that is lost here, and nothing is half done on the unit.
  const isUpload = report?.stage === 'uploading' || report?.stage === 'sendingFiles'
  return isUpload && reasons.some(isSessionLost)
}
