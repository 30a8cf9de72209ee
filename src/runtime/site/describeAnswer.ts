import type { TFunction } from 'i18next'
import { getUnitLabelText } from '@/unit/site/unitRecord'
import { OtherUnitError } from '@/unit/site/unitsState'
import { getProxyConfig } from '@/unit/wire/proxy'
import { TimeLimitError } from '@/unit/wire/timeLimit'
import { describeFailure } from '../hooks/useNotices'

/**
 * What has answered where a unit could not be loaded. Nothing when no answer came: the browser may be in
 * the way then. It is not where the cloud proxy was asked, so there even silence is told like an answer.
 */
export function describeAnswer(error: Error, t: TFunction): string | undefined {
  // A fetch that gets no connection fails with a TypeError, whatever keeps the browser from the unit.
  const isUnanswered = error instanceof TypeError || error instanceof TimeLimitError
  if (isUnanswered && !getProxyConfig().proxyEnabled) return undefined
  if (error instanceof OtherUnitError) return t('t4322', { unit: getUnitLabelText(error.unit) })
  return describeFailure(error, t)
}
