import { useTranslation } from 'react-i18next'
import { RetryWarning } from './RetryWarning'

interface UnreadUnitsWarningProps {
  /** Their labels. */
  units: readonly string[]
  onRetry: () => void
}

/** Names the units whose points are missing from what is shown. */
export function UnreadUnitsWarning({ units, onRetry }: UnreadUnitsWarningProps) {
  const { t } = useTranslation()
  if (units.length === 0) return null
  return <RetryWarning onRetry={onRetry}>{t('t4110', { units: units.join(', ') })}</RetryWarning>
}
