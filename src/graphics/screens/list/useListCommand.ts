import type { TFunction } from 'i18next'
import { useTranslation } from 'react-i18next'
import { describeFailure, useNotices } from '@/runtime/hooks/useNotices'
import { useKeepSessionAlive } from '@/runtime/session/keepAlive'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { UnreadPointsError } from '@/unit/graphics/points/matchPoints'
import { getUnitLabelText } from '@/unit/site/unitRecord'
import { isXmlError } from '@/unit/wire/xmlError'

export const LIST_NOTICE = { title: 't17', seconds: 3, testId: 'graphicRemote-notification' }

interface ListCommandOptions {
  /** A message key, told in place of the cause unless that names a message itself. */
  usualFailure?: string
  allowsOverlap?: boolean
}

/** What the user starts from the list or its dialogs. A failure is told in the list's notice. */
export function useListCommand<Arguments extends unknown[]>(
  operation: (...args: Arguments) => Promise<unknown>,
  { usualFailure, allowsOverlap }: ListCommandOptions = {},
) {
  const { t } = useTranslation()
  const { showError } = useNotices()
  const keepSessionAlive = useKeepSessionAlive()
  return useUserCommand(operation, {
    allowsOverlap,
    failureNotice: false,
    onSuccess: () => keepSessionAlive(),
    onFailure: (error, ..._) => showError(describeCause(error, t, usualFailure), LIST_NOTICE),
  })
}

export function describeCause(error: unknown, t: TFunction, usualKey?: string): string {
  if (error instanceof UnreadPointsError) {
    return t('t4110', { units: getUnitLabelText(error.unit) })
  }
  const { message = '', cause } = error instanceof Error ? error : {}
  if (/^t\d+$/.test(message)) return t(message)
  if (usualKey) return t(usualKey)
  const refusal = [error, cause].find(isXmlError)
  return refusal || !message ? describeFailure(refusal, t) : message
}
