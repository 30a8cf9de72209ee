import { useTranslation } from 'react-i18next'
import { Alert } from '@/design/foundation/feedback/Alert'
import { SUSPENSION_WARNING_HEIGHT } from './PageContentContainer'

const root = {
  minHeight: SUSPENSION_WARNING_HEIGHT,
  m: 0,
  style: { boxSizing: 'border-box' },
} as const

/** Says above a page that a unit has stopped polling its devices. */
export function SuspensionAlert() {
  const { t } = useTranslation()
  return <Alert type="warning" testId="warning-Alert" message={t('t3798')} props={{ root }} />
}
