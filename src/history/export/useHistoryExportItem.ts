/*
 * Builds the command that opens the export dialog with the live view's current selection. Range,
 * points and formats come from the shared history context, so the dialog gets the choice as it
 * stands, which may differ from the chart already drawn.
 */
import { useTranslation } from 'react-i18next'
import type { CommandItem } from '@/design/foundation/buttons/CommandBar'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useModal } from '@/runtime/modals/useModal'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import type { HistoryPointConfig } from '@/unit/history/pointConfig'
import { findSelectedConfigs } from '@/unit/history/pointSelection'
import { useHistoryContext } from '../state/HistoryContext'

const HistoryExportModal = lazyComponent(
  async () => (await import('./HistoryExportModal')).HistoryExportModal,
)

/** The live view's command that opens the export dialog. `cfgs` are of the unit at `url`. */
export function useHistoryExportItem(
  url: string,
  cfgs: readonly HistoryPointConfig[],
): CommandItem {
  const { t } = useTranslation()
  const { formats, live } = useHistoryContext()
  const { dateRange, selectedItemsToDraw: selectedIds, drawing } = live
  const selection = { url, cfgs, selectedIds, dateRange, formats }
  // The PDF export is a picture of the chart and needs one to be drawn, while the other formats
  // query the unit.
  const [open] = useModal(HistoryExportModal, { ...selection, hasChart: drawing !== undefined })

  // Counted among `cfgs`, so ids that match no point of this unit do not enable the button.
  const hasPoints = findSelectedConfigs(selectedIds, cfgs).length > 0
  return {
    key: 'export',
    testId: 'export-history',
    text: t(hasPoints ? 't2214' : 't3851'),
    iconOnly: true,
    iconProps: { glyph: ICON.SHARE },
    tooltipProps: { placement: 'left' },
    disabled: !hasPoints,
    keepsFocus: true,
    onClick: open,
  }
}
