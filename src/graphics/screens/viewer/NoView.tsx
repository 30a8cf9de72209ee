import { useTranslation } from 'react-i18next'
import { ContentEmpty } from '@/design/components/page-state/ContentEmpty'
import { ContentError } from '@/design/components/page-state/ContentError'
import { SpinnerOverlay } from '@/design/components/page-state/Overlay'
import { useGraphicFetchViewer } from './GraphicFetchViewProvider'

/** In place of a view that is awaited, does not exist or could not be read. */
export function NoView() {
  const { t } = useTranslation()
  const { isLoading, failure } = useGraphicFetchViewer()
  if (isLoading) return <SpinnerOverlay />
  if (!failure) return <ContentEmpty title={t('t4915')} />
  return (
    <ContentError title={t('t951')} message={t(failure.messageKey)} onRetryClick={failure.retry} />
  )
}
