import type { TFunction } from 'i18next'
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { notification } from '@/design/foundation/notifications/notification'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { AuthOutcome } from '@/unit/session/login'
import { isXmlError, translateXmlErrorCode } from '@/unit/wire/xmlError'

export interface NoticeOptions {
  /** A message key or a finished text. */
  title?: string
  /** With 0 it stays. */
  seconds?: number
  /** For `notification.close`. */
  key?: string
  testId?: string
}

const DEFAULTS = {
  success: { title: 't721', seconds: 3 },
  warning: { title: 't3124', seconds: 5 },
  error: { title: 't900', seconds: 5 },
}

/** How a screen tells the outcome of an action. Each text is a message key or a finished text. */
export function useNotices() {
  const { t } = useTranslation()
  const theme = useTheme()

  return useMemo(() => {
    const opener = (kind: keyof typeof DEFAULTS) => (text: string, options?: NoticeOptions) => {
      const { title, seconds, key, testId } = { ...DEFAULTS[kind], ...options }
      const [message, description] = [title, text].map((part) => toText(part, t))
      notification[kind]({
        // The polls of a page are all refused at once; the key makes one notice of them.
        key: key ?? (kind === 'success' ? undefined : `${message} ${description}`),
        message,
        description,
        duration: seconds,
        testId: testId ?? `show-${kind}-notification`,
        theme,
      })
    }
    const showError = opener('error')

    return {
      showSuccess: opener('success'),
      showWarning: opener('warning'),
      showError,
      /** Runs an action that needs no unit, and shows its failure instead of passing it on. */
      async attempt(action: () => unknown) {
        try {
          await action()
        } catch (error) {
          const text = error instanceof Error ? error.message : String(error)
          showError(text, { title: 't17', seconds: 3 })
        }
      },
    }
  }, [t, theme])
}

/** Why a command failed: the unit's reason, the message whose key was thrown, or "no valid answer". */
export function describeFailure(error: unknown, t: TFunction): string {
  if (isXmlError(error)) {
    // A refusal with code 0 has its reason in words only.
    if (error.code === 0 && error.message) return toText(error.message, t)
    return error.displayError(translateXmlErrorCode(t))
  }
  const hasKey = error instanceof Error && MESSAGE_KEY.test(error.message)
  return t(hasKey ? error.message : AuthOutcome.UNREACHABLE)
}

const MESSAGE_KEY = /^t\d+$/

function toText(keyOrText: string, t: TFunction) {
  return MESSAGE_KEY.test(keyOrText) ? t(keyOrText) : keyOrText
}
