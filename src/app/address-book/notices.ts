/*
 * Reports how an address-book action ended, as a notification with a translated text. `attempt`
 * wraps an action and turns its failure into the error notice, while the caller reports success
 * itself.
 */
import type { TFunction } from 'i18next'
import { useTranslation } from 'react-i18next'
import { notification } from '@/design/foundation/notifications/notification'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import type { Theme } from '@/design/foundation/theme/theme'

const SECONDS_SHOWN = 3

/** How the address-book screens tell the outcome of an action. */
export function useNotices() {
  const { t } = useTranslation()
  const theme = useTheme()
  return {
    showSuccess: (key: string) => showSuccessNotification(theme, t, t(key)),
    /** Runs an action, and shows its failure instead of passing it on. */
    async attempt(action: () => unknown) {
      try {
        // Awaited so that a rejected promise reaches the catch as a synchronous throw does; the
        // caller's promise resolves either way.
        await action()
      } catch (error) {
        showErrorNotification(theme, t, error)
      }
    },
  }
}

/**
 * A thrown message is treated as a message key: `new Error('t17')` shows the text stored under
 * t17.
 */
function showErrorNotification(theme: Theme, t: TFunction, error: unknown) {
  notification.error({
    theme,
    message: t('t17'),
    description: t(error instanceof Error ? error.message : String(error)),
    duration: SECONDS_SHOWN,
    testId: 'show-error-notification',
  })
}

function showSuccessNotification(theme: Theme, t: TFunction, text: string) {
  notification.success({
    theme,
    message: t('t721'),
    description: text,
    duration: SECONDS_SHOWN,
    testId: 'show-success-notification',
  })
}
