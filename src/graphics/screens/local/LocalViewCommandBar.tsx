/*
 * Draws the bar over the list of local graphics: a count label on the near side, and icon buttons
 * for importing and for exporting all on the far side. What it shows is derived on each render
 * from the listing that the panel hands down, so the bar keeps no state of its own. The import
 * dialog receives the listing's mutate, which lets the list be read again once something was sent
 * to the unit.
 */
import { useTranslation } from 'react-i18next'
import { CommandBar } from '@/design/foundation/buttons/CommandBar'
import { Tooltip } from '@/design/foundation/feedback/Tooltip'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useModal } from '@/runtime/modals/useModal'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import { MAX_LOCAL_VIEWS } from '@/unit/graphics/constants'
import { PanelLabel } from '../list/listParts'
import { ExportAllLocalViewsModal } from './ExportAllLocalViewsModal'
import type { LocalPanelProps } from './panelProps'

/**
 * The dynamic import lets a bundler keep the code of the import flow apart from what the list
 * itself needs.
 */
const LocalViewImportModal = lazyComponent(
  async () => (await import('./import/LocalViewImportModal')).LocalViewImportModal,
)

export function LocalViewCommandBar({ listing, access }: LocalPanelProps) {
  const { t } = useTranslation()
  const { vizFileData, isLoading, unitLoadError } = listing
  const files = vizFileData?.files.file ?? []
  // After a failed read, "0" would be a guess.
  const isUnknown = !vizFileData && !isLoading
  // With || an empty total_files falls back to the length of the list as well, which ?? would not
  // do. While the first read runs, the list is empty and the label says 0.
  const totalFiles = isUnknown ? '?' : vizFileData?.total_files || String(files.length)
  // Number('?') is NaN, and NaN >= limit is false, so an unknown count does not pass for a full
  // unit.
  const isFull = Number(totalFiles) >= MAX_LOCAL_VIEWS
  // Strictly null: an undefined unitLoadError would keep both buttons disabled.
  const isReady = !isLoading && unitLoadError === null

  const [openExport] = useModal(ExportAllLocalViewsModal, { files, access })
  const [openImport] = useModal(LocalViewImportModal, {
    takenPlaces: files.length,
    securityEnforcementLevel: listing.currentSecurityLevel,
    isHM60A: access.isHM60A,
    onUnitChanged: listing.mutate,
  })

  const label = (
    <Tooltip message={t('t3528', { totalFiles })} placement="bottom" styles={CENTRED}>
      <PanelLabel testId="local-view-count">{t('t3527', { totalFiles })}</PanelLabel>
    </Tooltip>
  )
  return (
    <CommandBar
      items={[{ onRender: () => label }]}
      farItems={[
        {
          text: t('t3027'),
          iconOnly: true,
          styles: ICON_BUTTON,
          iconProps: { glyph: ICON.IMPORT, size: 32 },
          tooltipProps: {
            message: t(isFull ? 't3575' : 't3027'),
            placement: 'bottom',
            styles: NARROW,
          },
          disabled: !isReady || isFull,
          onClick: openImport,
        },
        {
          text: t('t2214'),
          iconOnly: true,
          styles: ICON_BUTTON,
          iconProps: { glyph: ICON.SHARE, size: 32 },
          tooltipProps: { message: t('t2214'), placement: 'left' },
          disabled: !isReady || files.length === 0,
          onClick: openExport,
        },
      ]}
    />
  )
}

// In line with the buttons of the list above.
const ICON_BUTTON = { root: { width: 50, px: 0 } }
// A wider bubble would reach beyond the edge of the window.
const NARROW = { bubble: { maxWidth: 150 } }
/**
 * Spreading NARROW keeps its limit on the bubble. The component above may use these constants
 * although they stand below it, because it reads them when it renders, after the module has run.
 */
const CENTRED = { ...NARROW, root: { display: 'flex', alignItems: 'center' } }
