import { useTranslation } from 'react-i18next'
import { useStorageFailure } from '../../core/useStorageFailure'
import { RetryWarning } from '../frame/RetryWarning'

/** Over a view of the unit's own, while the cloud views are missing from the selector. */
export function UnreadStorageWarning() {
  const { t } = useTranslation()
  const { messageKey = '', retry } = useStorageFailure() ?? {}
  // An installation without a storage would have it for good.
  return retry ? <RetryWarning onRetry={retry}>{t(messageKey)}</RetryWarning> : null
}
