import { useTranslation } from 'react-i18next'
import { SelectionBox } from '@/design/foundation/table/SelectionBoxes'
import { type CopyTable, deviceOf, requireOwnSource } from '@/unit/copy-settings/copyTable'
import type { CopyWizardStep } from '@/unit/menus/enumerations'
import type { ConfigurationItem } from '@/unit/menus/listItem'
import { useLineTicks } from '../../lists/useLineTicks'
import type { StepColumn } from './StepTable'

interface TickRow {
  li: ConfigurationItem
  name: string
  page?: string
}

interface TickColumnOptions {
  rows: readonly TickRow[] | undefined
  /** The lines that the box in the header writes, and their page. Without them there is no box. */
  chooseAll?: { selectAll?: ConfigurationItem; clearAll?: ConfigurationItem; page?: string }
  reread: () => Promise<unknown>
}

/** Not the table's own boxes: with Shift they tick a range, and here each tick is one write. */
export function useTickColumn(table: CopyTable, step: CopyWizardStep, options: TickColumnOptions) {
  const { rows = [], chooseAll, reread } = options
  const { t } = useTranslation()
  // A heading among them has no switch, and so no box.
  const lines = rows.map(({ li }) => li).filter(({ toggleVal }) => toggleVal)
  const { isTicked, tick, tickAll, isWriting } = useLineTicks({
    unit: table.unit,
    menuId: `${table.tableAddress}-${step}`,
    device: deviceOf(step),
    lines,
    beforeWrite: () => requireOwnSource(table),
    reread,
  })

  const tickedCount = lines.filter(isTicked).length
  const isAllTicked = tickedCount > 0 && tickedCount === lines.length
  const control = isAllTicked ? chooseAll?.clearAll : chooseAll?.selectAll

  const column: StepColumn<TickRow> = {
    width: [44, 52],
    title: chooseAll && (
      <SelectionBox
        label={t('t3154')}
        checked={isAllTicked}
        indeterminate={tickedCount > 0 && !isAllTicked}
        disabled={!control}
        onToggle={() => control && tickAll(control, !isAllTicked, chooseAll.page)}
      />
    ),
    draw: ({ li, name, page }) =>
      li.toggleVal && (
        <SelectionBox
          label={t('t4772', { name })}
          checked={isTicked(li)}
          onToggle={() => tick(li, page)}
        />
      ),
  }
  return { column, isWriting }
}
