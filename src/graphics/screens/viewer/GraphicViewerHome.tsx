/*
 * Decides what the viewer shows when the address names no view. Once the list has settled and no
 * dialog is open, it redirects to the first entry of `total`; until then it draws a page state. A
 * failed read is shown with its retry and takes precedence over the empty page, where the import
 * is offered if the feature flag allows it.
 */
import { useTranslation } from 'react-i18next'
import { ContentError } from '@/design/components/page-state/ContentError'
import { EmptyPage } from '@/design/components/page-state/EmptyPage'
import { PageStateContainer } from '@/design/components/page-state/PageStateContainer'
import { TileButton } from '@/design/foundation/buttons/TileButton'
import { Tooltip } from '@/design/foundation/feedback/Tooltip'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { useIsAnyModalOpen } from '@/runtime/modals/ModalProvider'
import { useModal } from '@/runtime/modals/useModal'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import { Redirect } from '@/runtime/routing/useRedirect'
import { isEmbedded } from '@/runtime/settings/settings'
import { useGraphicFetchViewer } from './GraphicFetchViewProvider'
import { viewPathOf } from './viewAddress'

const GraphicMigrationModal = lazyComponent(
  async () => (await import('../../core/migration/GraphicMigrationModal')).GraphicMigrationModal,
)

/** Goes on to the first view, or says why there is none. */
export function GraphicViewerHome() {
  const { t } = useTranslation()
  const { total, isLoading, failure, storage } = useGraphicFetchViewer()
  const canImport = useFeatureFlag('SCADAViewWright')
  const [openImport] = useModal(GraphicMigrationModal, { storage })
  // True for any open modal, not just the import, so each of them holds the redirect back.
  const isImporting = useIsAnyModalOpen()

  // Leaving would close the import dialog before the user has read its outcome.
  const [first] = total
  // Waiting for `isLoading` matters for the order: with the unit's files listed but the storage
  // still awaited, the first entry would be a file, although a stored view may yet come before it.
  if (first && !isLoading && !isImporting) return <Redirect to={viewPathOf(first.id)} />

  // In the embedded case the tile stays visible but disabled, and the tooltip is enabled just then
  // to go with it.
  const importTile = (
    <Tooltip message={t('t3878')} placement="left" disableToolTip={!isEmbedded}>
      <TileButton
        icon={{ glyph: ICON.IMPORT, size: 32 }}
        title={t('t3027')}
        isDisabled={isEmbedded}
        onClick={openImport}
        styles={{ root: { width: 120, height: 100, mt: '16px' } }}
      />
    </Tooltip>
  )
  return (
    <PageStateContainer isFullPage isBusy={isLoading} isReady={!isLoading} position="relative">
      {failure ? (
        <ContentError
          title={t('t951')}
          message={t(failure.messageKey)}
          onRetryClick={failure.retry}
        />
      ) : (
        <EmptyPage
          glyph={ICON.MIMICS}
          title={t(canImport ? 't3088' : 't3191')}
          description={canImport && importTile}
        />
      )}
    </PageStateContainer>
  )
}
