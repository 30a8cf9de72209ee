import type { PropsWithChildren } from 'react'
import { ErrorBoundary } from '@/design/components/page-state/ErrorBoundary'
import { notification } from '@/design/foundation/notifications/notification'
import { defaultTheme } from '@/design/foundation/theme/theme'
import { i18nInstance } from '../messages/i18n'
import { PromptSuspense } from './PromptSuspense'

/**
 * Holds a dialog or a control whose code is loaded on first use. Its failure is told in a notice:
 * an error page in place of the layout would also end the watch for alarms.
 */
export function LazyPart({ onFailure, children }: PropsWithChildren<{ onFailure?: () => void }>) {
  function report() {
    showLoadFailure()
    onFailure?.()
  }
  return (
    <ErrorBoundary FallbackComponent={Nothing} onError={report}>
      <PromptSuspense>{children}</PromptSuspense>
    </ErrorBoundary>
  )
}

export function showLoadFailure() {
  notification.error({
    key: 'load-failure',
    message: i18nInstance.t('t17'),
    description: i18nInstance.t('t4017'),
    duration: 5,
    theme: defaultTheme,
  })
}

function Nothing() {
  return null
}
