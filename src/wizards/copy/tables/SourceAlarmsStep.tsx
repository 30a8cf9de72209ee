/*
 * Lists the alarms of the source controller, lets the user change the level and action of an
 * alarm, and can switch all alarms on or off at once. usePagedList supplies the pages, the search
 * and a queue for the switch; the pages are flattened into rows, and fieldOf ties a cell to the
 * page and item it writes to. Both kinds of write lock the wizard buttons. The level words of the
 * first page go into the wizard's shared state, where the selection steps pick them up.
 */
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Toggle } from '@/design/components/fields/Toggle'
import { ICON } from '@/design/foundation/icons/glyphs'
import { writeCopyItem } from '@/unit/copy-settings/copyTable'
import {
  buildSourceAlarmRows,
  hasAlarmAction,
  type SourceAlarmRow,
} from '@/unit/copy-settings/sourceRows'
import { CopyWizardStep } from '@/unit/menus/enumerations'
import { getPageIndexes } from '@/unit/menus/listRules'
import { useButtonLocks, useRefrigCopy } from '../RefrigCopyProvider'
import { StepPage, type StepProps } from '../StepPage'
import { useItemWrite } from '../useItemWrite'
import { SelectCell } from './fieldCells'
import { PagedTable } from './PagedTable'
import { type StepColumn, toStepTableIds } from './StepTable'
import { useFieldWrites } from './useFieldWrites'
import { filterRows, usePagedList } from './usePagedList'

const STEP = CopyWizardStep.SOURCE_ALARMS
/**
 * Label and value are the same because SelectCell finds the stored action by comparing its text
 * with the labels.
 */
const ACTIONS = getPageIndexes(9).map((value) => ({ value, label: value }))
const TEST_IDS = {
  ...toStepTableIds('source-alarm-flow-table'),
  search: 'config-sourceAlarm-searchInput',
  pageSelect: 'source-alarm-flow-level-selectInput',
}

export function SourceAlarmsStep({ table }: StepProps) {
  const { t } = useTranslation()
  const list = usePagedList(table, STEP, {
    keepsPages: true,
    failure: { text: 't3417', testId: 'sourceAlarm-fetchLayoutList-notification' },
    searchFailure: { text: 't3417', testId: 'sourceAlarm-fetchAllPages-notification' },
  })
  const { fieldOf, isWriting } = useFieldWrites(table, STEP, list)

  // The choice of alarms to copy finds the level in a line's name by these words.
  const { setAlarmListGroup } = useRefrigCopy()
  const levels = list.firstPage?.options
  useEffect(() => {
    // An option without text becomes an empty string instead of being dropped, so that each word
    // keeps the position of its option. An empty list of options leaves the earlier words in
    // place.
    if (levels?.length) setAlarmListGroup(levels.map(({ _ = '' }) => _))
  }, [levels, setAlarmListGroup])

  const [enableAllAlarms, setEnableAllAlarms] = useState(false)
  const [isSwitching, setSwitching] = useState(false)
  const { write } = useItemWrite(table.unit)
  async function switchAll(isOn: boolean) {
    // The first item of the first page switches everything on, the second switches everything off.
    // If the item is missing, nothing is sent and the toggle does not move.
    const item = list.firstPage?.items[isOn ? 0 : 1]
    if (!item) return
    // The toggle moves before the unit has answered, and goes back on any outcome but 'done'.
    setEnableAllAlarms(isOn)
    setSwitching(true)
    await list.enqueue(async () => {
      const change = { ival: '', fval: '' }
      const outcome = await write(writeCopyItem(table, STEP, item, change, '0'), item)
      if (outcome !== 'done') setEnableAllAlarms(!isOn)
      // Only a refusal means that the pages read so far still hold. After any other outcome, an
      // unanswered write included, any alarm may have changed, so the pages must be dropped before
      // the refresh below.
      if (outcome !== 'refused') list.forget()
    })
    await list.poll.refresh()
    setSwitching(false)
  }
  const isBusy = isWriting || isSwitching
  useButtonLocks({ isBackLocked: isBusy, isNextLocked: isBusy })

  const columns: StepColumn<SourceAlarmRow>[] = [
    { title: 't3407', width: [130, 320], draw: ({ name }) => name },
    {
      title: 't304',
      width: [170, 240],
      draw({ key, page, li, name, level, levelList }) {
        // With a chosen label such as 'Delete', the cell gets a replacement choice with the text
        // of t3404. Status and choose still come from the field. A longer label that contains the
        // word counts as well.
        const field = fieldOf(page, li)
        // An alarm that is "deleted" is only switched off. A unit may lack the user's language.
        const isOff = ['Delete', t('t2215')].some((word) => field.chosen?.label.includes(word))
        return (
          <SelectCell
            key={key}
            label={`${name}: ${t('t304')}`}
            field={isOff ? { ...field, chosen: { value: '', label: t('t3404') } } : field}
            choices={levelList}
            text={level}
          />
        )
      },
    },
    {
      title: 't599',
      width: [130, 160],
      // The cell stays empty unless the row has an action item and also passes hasAlarmAction.
      draw: (row) =>
        row.actionItem &&
        hasAlarmAction(row) && (
          <SelectCell
            key={row.key}
            label={`${row.name}: ${t('t599')}`}
            field={fieldOf(row.page, row.actionItem)}
            choices={ACTIONS}
            text={row.action}
          />
        ),
    },
  ]
  // During a switch of all alarms the data is withheld until the refresh has ended, so no outdated
  // level is shown. Undefined rows make the table report its spinner state, where an empty array
  // would mean an empty list.
  const rows = (isSwitching ? undefined : list.poll.data)?.flatMap(({ items, options, page }) =>
    buildSourceAlarmRows(items, options, page),
  )

  return (
    <StepPage
      testId="source-alarm-page-div"
      glyph={ICON.ALARM_URGENT}
      title="t3405"
      subTitle="t3406"
    >
      <PagedTable
        {...{ list, columns }}
        rows={rows && filterRows(rows, list.search, ({ name }) => name)}
        placeholder="t3414"
        testIds={TEST_IDS}
        showsSinglePage={false}
      >
        <Toggle
          name="enable-all-alarms"
          labelPlacement="left"
          renderLabels={() => t('t3413')}
          isChecked={enableAllAlarms}
          isDisabled={isSwitching || !list.firstPage?.items.length}
          onChange={(_, isOn) => void switchAll(isOn)}
        />
      </PagedTable>
    </StepPage>
  )
}
