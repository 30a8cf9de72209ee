/*
 * Shows an error alert with, if `onRetry` is given, a button to try again. The handler is called
 * without the click event and its result is dropped, so it has to deal with its own failure.
 */
import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { Alert } from '@/design/foundation/feedback/Alert'
import { Div } from '@/design/foundation/styling/primitives'

/** A failure above content that stays in view. `text` is a message key. */
export function FailureAlert({ text, onRetry }: { text: string; onRetry?: () => unknown }) {
  const { t } = useTranslation()
  return (
    <Alert
      type="error"
      testId="copy-failure-alert"
      message={
        <Div display="flex" alignItems="center">
          <Div flex={1}>{t(text)}</Div>
          {onRetry && (
            <Button small flex="none" ml="12px" onClick={() => onRetry()}>
              {t('t4811')}
            </Button>
          )}
        </Div>
      }
    />
  )
}
