import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { Div } from '@/design/foundation/styling/primitives'
import { StaleWarning } from '@/runtime/page/PollDisplay'

interface UnreadUnitsWarningProps {
  /** Their labels. */
  units: readonly string[]
  onRetry: () => void
}

/** Names the units whose points are missing from what is shown. */
export function UnreadUnitsWarning({ units, onRetry }: UnreadUnitsWarningProps) {
  const { t } = useTranslation()
  if (units.length === 0) return null
  return (
    <StaleWarning>
      <Div py="4px" minWidth={0} wordWrap="break-word">
        <div>{t('t4110', { units: units.join(', ') })}</div>
        <Button small variant="tertiary" onClick={onRetry}>
          {t('t4811')}
        </Button>
      </Div>
    </StaleWarning>
  )
}
