import type { TFunction } from 'i18next'
import { getUnitLabelText } from '@/unit/site/unitRecord'
import { OtherUnitError } from '@/unit/site/unitsState'
import { TimeLimitError } from '@/unit/wire/timeLimit'
import { describeFailure } from '../hooks/useNotices'

/** What has answered where a unit could not be loaded. Nothing when no answer came. */
export function describeAnswer(error: Error, t: TFunction): string | undefined {
  // A fetch that gets no connection fails with a TypeError, whatever keeps the browser from the unit.
  if (error instanceof TypeError || error instanceof TimeLimitError) return undefined
  if (error instanceof OtherUnitError) return t('t4322', { unit: getUnitLabelText(error.unit) })
  return describeFailure(error, t)
}
