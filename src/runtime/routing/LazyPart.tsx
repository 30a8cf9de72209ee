import type { PropsWithChildren, ReactNode } from 'react'
import { DialogOnItsWay } from '@/design/components/page-state/DelayedSpinner'
import { ErrorBoundary } from '@/design/components/page-state/ErrorBoundary'
import { notification } from '@/design/foundation/notifications/notification'
import { defaultTheme } from '@/design/foundation/theme/theme'
import { i18nInstance } from '../messages/i18n'
import { PromptSuspense, useArrivals } from './PromptSuspense'

type LazyPartProps = PropsWithChildren<{
  onFailure?: () => void
  fallback?: ReactNode
  /** For a control that stays: after a failure, the next code that arrives may have ended the cause. */
  isTriedAgain?: boolean
}>

/**
 * Holds a control whose code is loaded on first use. Its failure is told in a notice:
 * an error page in place of the layout would also end the watch for alarms.
 */
export function LazyPart({ onFailure, fallback, isTriedAgain, children }: LazyPartProps) {
  const arrivals = useArrivals()

  function report() {
    showLoadFailure()
    onFailure?.()
  }
  return (
    <ErrorBoundary resetKey={isTriedAgain && arrivals} FallbackComponent={Nothing} onError={report}>
      <PromptSuspense fallback={fallback}>{children}</PromptSuspense>
    </ErrorBoundary>
  )
}

/** The same for a dialog: on a slow line, the click that opens it is seen to do something. */
export function LazyDialog(props: Omit<LazyPartProps, 'fallback'>) {
  return <LazyPart {...props} fallback={<DialogOnItsWay />} />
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
