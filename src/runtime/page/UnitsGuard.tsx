/*
 * Decides what a page area shows while the units are loading, could not be read, are none, or are
 * there. The outer component sets the page frame and an error boundary, and the inner one picks
 * the state.
 */
import type { PropsWithChildren } from 'react'
import { useTranslation } from 'react-i18next'
import { PageContainer } from '@/design/components/page/PageContainer'
import { ContentEmpty } from '@/design/components/page-state/ContentEmpty'
import { ContentError } from '@/design/components/page-state/ContentError'
import { ErrorBoundary } from '@/design/components/page-state/ErrorBoundary'
import { SpinnerOverlay } from '@/design/components/page-state/Overlay'

export interface UnitsGuardProps extends PropsWithChildren {
  isLoading?: boolean
  isFailed?: boolean
  units?: readonly unknown[]
  onRetry?: () => void
  isFullPage?: boolean
}

/** The page area of a screen that cannot be drawn before the site's units are known. */
export function UnitsGuard({ isFullPage = true, ...state }: UnitsGuardProps) {
  return (
    <PageContainer isFullPage={isFullPage}>
      <ErrorBoundary>
        <GuardedContent {...state} />
      </ErrorBoundary>
    </PageContainer>
  )
}

/**
 * The order matters: loading hides a failure, and a failure hides an empty list, which proves
 * nothing then. Only a list of length 0 counts as "no units"; with `units` left out the children
 * are drawn.
 */
function GuardedContent({ isLoading, isFailed, units, onRetry, children }: UnitsGuardProps) {
  const { t } = useTranslation()
  if (isLoading) return <SpinnerOverlay />
  if (isFailed) return <ContentError title={t('t17')} message={t('t215')} onRetryClick={onRetry} />
  if (units?.length === 0) return <ContentEmpty title={t('t3108')} message={t('t3109')} />
  return children
}
