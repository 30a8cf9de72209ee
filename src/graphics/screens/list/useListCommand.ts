import { useTranslation } from 'react-i18next'
import { useNotices } from '@/runtime/hooks/useNotices'
import { useKeepSessionAlive } from '@/runtime/session/keepAlive'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { type CauseOptions, describeCause } from '../../core/describeCause'

export const LIST_NOTICE = { title: 't17', seconds: 3, testId: 'graphicRemote-notification' }

/** For a command that writes views. */
export const SAVE_FAILURE = { lead: 't3819' }

interface ListCommandOptions extends CauseOptions {
  allowsOverlap?: boolean
}

/** What the user starts from the list or its dialogs. A failure is told in the list's notice. */
export function useListCommand<Arguments extends unknown[]>(
  operation: (...args: Arguments) => Promise<unknown>,
  { allowsOverlap, ...cause }: ListCommandOptions = {},
) {
  const { t } = useTranslation()
  const { showError } = useNotices()
  const keepSessionAlive = useKeepSessionAlive()
  return useUserCommand(operation, {
    allowsOverlap,
    failureNotice: false,
    onSuccess: () => keepSessionAlive(),
    onFailure: (error, ..._) => showError(describeCause(error, t, cause), LIST_NOTICE),
  })
}
