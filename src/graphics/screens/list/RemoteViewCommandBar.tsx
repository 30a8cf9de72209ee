/*
 * Draws the bar over the remote views: a label, a search field and buttons to replace backgrounds,
 * migrate and export. The search text belongs to the caller, which hands back the views to show.
 * useButtons derives from these and from the state of the list which buttons can be used, and ties
 * each to a dialog. The export and migration dialogs get a command from here as their callback, so
 * the work itself runs outside them.
 */
import { useTranslation } from 'react-i18next'
import { SearchInput } from '@/design/components/fields/SearchInput'
import { CommandBar, type CommandItem } from '@/design/foundation/buttons/CommandBar'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useIsExtraSmall } from '@/design/foundation/layout/useScreenSize'
import { Div } from '@/design/foundation/styling/primitives'
import { useModal } from '@/runtime/modals/useModal'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import { isEmbedded } from '@/runtime/settings/settings'
import { exportListedViews } from '@/unit/graphics/exportViews'
import { rereadViews } from '@/unit/graphics/storage/changeViews'
import { filterViewsByName, type ListedView } from '@/unit/graphics/viewList'
import { isUnitGeneration, UnitGeneration } from '@/unit/site/generations'
import { ExportAllViewsModal } from './ExportAllViewsModal'
import { PanelLabel } from './listParts'
import { useListCommand } from './useListCommand'
import type { ViewList } from './useViewList'

const GraphicMigrationModal = lazyComponent(
  async () => (await import('../../core/migration/GraphicMigrationModal')).GraphicMigrationModal,
)
const SvgBackgroundReplaceModal = lazyComponent(
  async () => (await import('./SvgBackgroundReplaceModal')).SvgBackgroundReplaceModal,
)

interface RemoteViewCommandBarProps {
  list: ViewList
  /**
   * The very array list.views when no search applies. The export relies on this identity.
   */
  shown: ListedView[]
  searchText: string
  onSearch: (text: string) => void
}

export function RemoteViewCommandBar(props: RemoteViewCommandBarProps) {
  const { list, searchText, onSearch } = props
  const { t } = useTranslation()
  const isExtraSmall = useIsExtraSmall()
  const buttons = useButtons(props)

  const label = <PanelLabel testId="remoteView-label">{t('t3529')}</PanelLabel>
  // Locked only while the list loads with no views in the storage yet; a reload with views at hand
  // leaves the field usable.
  const search = (
    <Div flex={1} minWidth={0} maxWidth={420} alignSelf="center" mx="8px">
      <SearchInput
        name="treeFilter"
        testId="search-input"
        aria-label={t('t594')}
        placeholder={t('t594')}
        autoComplete="off"
        value={searchText}
        disabled={list.isLoading && !list.storage?.getViews().length}
        onChange={({ target }) => onSearch(target.value)}
      />
    </Div>
  )
  return (
    <>
      {/* A phone has no room for it beside the field and the buttons. */}
      {isExtraSmall && <Div py="10px">{label}</Div>}
      <CommandBar
        testId="graphsRemoteControlPanel-commandBar"
        styles={{ root: { zIndex: 2 }, leftSide: { flex: '100 1 0' } }}
        items={[
          { key: 'remote-view-count', onRender: () => !isExtraSmall && label },
          { key: 'remote-view-search', onRender: () => search },
        ]}
        farItems={buttons}
      />
    </>
  )
}

function useButtons({ list, shown, searchText }: RemoteViewCommandBarProps): CommandItem[] {
  const { storage, site, refresh, isLoading } = list
  const { t } = useTranslation()
  // Compared with null exactly, so any other value, undefined included, counts as units that are
  // not loaded.
  const hasUnits = list.unitLoadError === null

  const exportAll = useListCommand(
    async () => {
      // Reads the list again, so that the export holds what is stored now and not what was last
      // drawn. The entries in shown belong to the old list, which is why the search is applied
      // once more.
      const views = await list.readAnew()
      // Tests the array and not the text, because after a change to the list the field can still
      // hold text while all views are shown. If 3 of 10 views are shown, the fresh list is
      // filtered by the same text; if shown is the whole list, all fresh views go out.
      const wanted = shown === list.views ? views : filterViewsByName(views, searchText)
      if (site) await exportListedViews(wanted, site)
    },
    { allowsOverlap: true },
  )
  // Runs when the migration dialog reports that it is done. The refresh after the reread is the
  // one that can take in what rereadViews has changed; without a storage only the refreshes
  // remain.
  const reconnect = useListCommand(async () => {
    refresh()
    if (storage) await rereadViews(storage)
    refresh()
  })
  const [openReplace] = useModal(SvgBackgroundReplaceModal, { storage })
  const [openMigration] = useModal(GraphicMigrationModal, { storage, onCompleted: reconnect.run })
  const [openExport] = useModal(ExportAllViewsModal, { onExport: exportAll.run })

  const cannotMigrate = isEmbedded || isLoading || !storage || list.isStorageFull || !hasUnits
  // The first match wins: embedded, then a storage error, then any other obstacle. While the list
  // is loading the tooltip just repeats the button's text, because that obstacle passes by itself.
  function describeMigration() {
    if (isEmbedded) return 't3879'
    if (list.storageError) return 't3803'
    return cannotMigrate && !isLoading ? 't3575' : 't3027'
  }

  // The search decides only whether this button is enabled, which takes one shown view with a
  // stored record. The dialog gets the whole storage and can also change views that the search
  // hides.
  const replace: CommandItem = {
    ...iconButton('replaceBackground', ICON.GRAPHICEDIT),
    text: t(isEmbedded ? 't3884' : 't3200'),
    testId: 'replace-background-button',
    tooltipProps: { ...BELOW, testId: 'graphsremotecontrolpanel-replace-background-image' },
    disabled: isEmbedded || !shown.some(({ stored }) => stored),
    onClick: openReplace,
  }
  const migrate: CommandItem = {
    ...iconButton('migrate', ICON.IMPORT),
    text: t('t3027'),
    testId: 'migrate-graphics-button',
    tooltipProps: { ...BELOW, message: t(describeMigration()) },
    disabled: cannotMigrate || Boolean(list.storageError),
    onClick: openMigration,
  }
  const saveAll: CommandItem = {
    ...iconButton('exportAll', ICON.SHARE),
    text: t('t2214'),
    testId: 'export-all-graphics-button',
    tooltipProps: { placement: 'left' },
    // While a part of the list is still on its way, the zip would lack it.
    disabled: shown.length === 0 || !hasUnits || isLoading,
    onClick: openExport,
  }
  // If the units do not pass this test the button is left out altogether, whereas the conditions
  // above merely disable it.
  const canMigrate = isUnitGeneration(site?.units ?? [], Object.values(UnitGeneration))
  return canMigrate ? [replace, migrate, saveAll] : [replace, saveAll]
}

// Narrow enough to stay inside the window under the last buttons of the bar.
const BELOW = { placement: 'bottom', styles: { bubble: { maxWidth: 150 } } } as const

/**
 * Callers spread this first and add text, state and handler after it, so a property they set wins
 * over one from here.
 */
function iconButton(key: string, glyph: string): CommandItem {
  return {
    key,
    iconOnly: true,
    iconProps: { glyph, size: 32 },
    styles: { root: { width: 50, px: 0 } },
  }
}
