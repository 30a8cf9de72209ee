/*
 * Wraps a message in a StaleWarning and puts a retry button below it if the caller gives onRetry.
 * The zero minimum width and the word breaking let a long name wrap instead of widening the box.
 */
import type { PropsWithChildren } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { Div } from '@/design/foundation/styling/primitives'
import { StaleWarning } from '@/runtime/page/PollDisplay'

/** Tells what is missing from a screen that shows the rest. */
export function RetryWarning({ onRetry, children }: PropsWithChildren<{ onRetry?: () => void }>) {
  const { t } = useTranslation()
  return (
    <StaleWarning>
      <Div py="4px" minWidth={0} wordWrap="break-word">
        <div>{children}</div>
        {onRetry && (
          <Button small variant="tertiary" onClick={onRetry}>
            {t('t4811')}
          </Button>
        )}
      </Div>
    </StaleWarning>
  )
}
