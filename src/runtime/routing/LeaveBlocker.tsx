import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { type BlockerFunction, NavigationType, useBlocker } from 'react-router'
import { UnsavedQuestion } from './UnsavedQuestion'
import { getLeaveMode } from './useLeaveGuard'

/**
 * Acts for every `useLeaveGuard`. It stands among the screens behind the login and goes with them,
 * which is why no guard can keep a user whose session has ended.
 */
export function LeaveBlocker() {
  const { t } = useTranslation()
  const blocker = useBlocker(isGuardedExit)
  const isAsking = blocker.state === 'blocked' && getLeaveMode() === 'ask'

  useEffect(() => {
    if (!isAsking) blocker.reset?.()
  }, [blocker, isAsking])

  if (!isAsking) return null
  return (
    <UnsavedQuestion
      text={t('t3197')}
      goOnText={t('t4131')}
      onStay={blocker.reset}
      onGoOn={blocker.proceed}
    />
  )
}

/** A screen that only writes its own query has not been left. */
const isGuardedExit: BlockerFunction = ({ currentLocation, nextLocation, historyAction }) =>
  getLeaveMode() !== undefined &&
  (historyAction === NavigationType.Pop || currentLocation.pathname !== nextLocation.pathname)
