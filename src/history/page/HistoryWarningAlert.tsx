import { useTranslation } from 'react-i18next'
import { Alert } from '@/design/foundation/feedback/Alert'
import { useUnit } from '@/runtime/site/UnitProvider'
import { getDatapointLimit } from '@/unit/history/pointSelection'
import type { HistoryDateRange } from '@/unit/history/samples'

interface HistoryWarningAlertProps {
  dateRange: HistoryDateRange
  /** Of the ticked points whose logging began within the range, or after it. */
  lateNames: readonly string[]
}

const root = { m: 0, flex: 'none', maxHeight: '25%', overflowY: 'auto' } as const

export function HistoryWarningAlert({ dateRange, lateNames }: HistoryWarningAlertProps) {
  const { t } = useTranslation()
  const { units } = useUnit()
  const isReversed = dateRange.endDate <= dateRange.startDate
  if (!isReversed && lateNames.length === 0) return null

  const names = lateNames.slice(0, getDatapointLimit(units)).join(',\u00a0')
  const late = (
    <>
      {t('t3860')} <b>{names}</b> {t('t3861')}
    </>
  )
  const message = isReversed ? t('t3862') : late
  return <Alert type="warning" testId="warning-Alert" message={message} props={{ root }} />
}
