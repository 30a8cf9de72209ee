/*
 * Lists the graph points of the source controller and writes a changed log choice or HACCP switch
 * to the unit. The pages from usePagedList are flattened into rows, narrowed by the search and
 * drawn by PagedTable. A row carries separate items for its two settings, and fieldOf finds the
 * field by page and item. While a field is being written, both wizard buttons are locked.
 */
import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { buildSourceGraphRows, type SourceGraphRow } from '@/unit/copy-settings/sourceRows'
import { CopyWizardStep } from '@/unit/menus/enumerations'
import { useButtonLocks } from '../RefrigCopyProvider'
import { StepPage, type StepProps } from '../StepPage'
import { SelectCell, ToggleCell } from './fieldCells'
import { PagedTable } from './PagedTable'
import { type StepColumn, toStepTableIds } from './StepTable'
import { useFieldWrites } from './useFieldWrites'
import { filterRows, usePagedList } from './usePagedList'

const STEP = CopyWizardStep.SOURCE_GRAPH
const TEST_IDS = {
  ...toStepTableIds('source-graph-flow-table'),
  search: 'config-graphPoint-searchInput',
  pageSelect: 'source-graph-flow-selectInput',
}

export function SourceGraphStep({ table }: StepProps) {
  const { t } = useTranslation()
  const list = usePagedList(table, STEP, {
    keepsPages: true,
    failure: { text: 't3403', testId: 'sourceAlarm-fetchLayoutList-notification' },
    searchFailure: { text: 't3403', testId: 'sourceAlarm-fetchAllPages-notification' },
  })
  const { fieldOf, isWriting } = useFieldWrites(table, STEP, list, { trustsChoice: true })
  useButtonLocks({ isBackLocked: isWriting, isNextLocked: isWriting })

  const columns: StepColumn<SourceGraphRow>[] = [
    { title: 't35', width: [130, 320], draw: ({ point }) => point },
    {
      title: 't938',
      width: [170, 240],
      // The row's key makes React build a new select when another row takes this place, so an open
      // menu does not pass on to that row.
      draw: ({ key, page, li, point, log, logList }) => (
        <SelectCell
          key={key}
          label={`${point}: ${t('t938')}`}
          field={fieldOf(page, li)}
          choices={logList}
          text={log}
        />
      ),
    },
    {
      title: 't3110',
      width: [110, 160],
      // This writes to `haccpItem`, not to `li` as the log column does. A point without such an
      // item gets an empty cell.
      draw: ({ page, haccpItem, point, haccp }) =>
        haccpItem && (
          <ToggleCell
            label={`${point}: ${t('t3110')}`}
            field={fieldOf(page, haccpItem)}
            name={point}
            isOn={haccp}
          />
        ),
    },
  ]
  // Stays undefined until there is data, which the table tells apart from an empty list.
  const rows = list.poll.data?.flatMap(({ items, options, page }) =>
    buildSourceGraphRows(items, options, page),
  )

  return (
    <StepPage
      testId="source-graph-page-div"
      warning="t3397"
      glyph={ICON.GRAPH}
      title="t3398"
      subTitle="t3399"
      helpText="t3400"
    >
      <PagedTable
        {...{ list, columns }}
        rows={rows && filterRows(rows, list.search, ({ point }) => point)}
        placeholder="t3401"
        testIds={TEST_IDS}
      />
    </StepPage>
  )
}
