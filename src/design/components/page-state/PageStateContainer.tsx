import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'
import { PageContainer } from '../page/PageContainer'
import { ContentError } from './ContentError'
import { SpinnerOverlay } from './Overlay'

interface PageStateContainerProps extends ComponentProps<typeof PageContainer> {
  isBusy?: boolean
  isError?: boolean
  isReady?: boolean
}

/** A page that shows a spinner, a failure or its children; nothing while both busy and ready. */
export function PageStateContainer({
  isBusy,
  isError,
  isReady,
  children,
  ...props
}: PageStateContainerProps) {
  const { t } = useTranslation()
  const isWaiting = isBusy && !isError && !isReady
  return (
    // Positioned only for its own layers: a command bar among the children must not scroll away.
    <PageContainer position={(isWaiting || isError) && 'relative'} {...props}>
      {isWaiting && <SpinnerOverlay />}
      {isError && (
        <ContentError
          title={t('t951')}
          message={t('t959')}
          onRetryClick={() => location.reload()}
        />
      )}
      {isReady && !isError && !isBusy && children}
    </PageContainer>
  )
}
