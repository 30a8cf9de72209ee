import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { type BlockerFunction, NavigationType, useBlocker } from 'react-router'
import { Modal } from '@/design/foundation/modal/Modal'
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
    <Modal
      isOpen
      testId="leave-guard-modal"
      onClose={blocker.reset}
      style={{ content: { width: 400, maxWidth: '100%' } }}
      styles={{ actionsContainer: { pt: 0, pb: 3 } }}
      header={<Modal.Header title={t('t4130')} />}
      actionButtons={[
        { children: t('t45'), variant: 'secondary', onClick: blocker.reset },
        { children: t('t4131'), variant: 'strong', onClick: blocker.proceed },
      ]}
    >
      {t('t3197')}
    </Modal>
  )
}

/** A screen that only writes its own query has not been left. */
const isGuardedExit: BlockerFunction = ({ currentLocation, nextLocation, historyAction }) =>
  getLeaveMode() !== undefined &&
  (historyAction === NavigationType.Pop || currentLocation.pathname !== nextLocation.pathname)
