import type { TFunction } from 'i18next'
import { describeFailure } from '@/runtime/hooks/useNotices'
import { UnreadPointsError } from '@/unit/graphics/points/matchPoints'
import { getUnitLabelText } from '@/unit/site/unitRecord'
import { isXmlError } from '@/unit/wire/xmlError'

export interface CauseOptions {
  /** A message key, told in place of the cause unless that names a message itself. */
  usualFailure?: string
  /** A message key, told before such a cause: it may be a few English words of the network. */
  lead?: string
}

export function describeCause(error: unknown, t: TFunction, options: CauseOptions = {}): string {
  const { usualFailure, lead } = options
  if (error instanceof UnreadPointsError) {
    return t('t4110', { units: getUnitLabelText(error.unit) })
  }
  const { message = '', cause } = error instanceof Error ? error : {}
  if (/^t\d+$/.test(message)) return t(message)
  if (usualFailure) return t(usualFailure)
  const refusal = [error, cause].find(isXmlError)
  const reason = refusal || !message ? describeFailure(refusal, t) : message
  return lead ? `${t(lead)} ${reason}` : reason
}
