/*
 * Shows the settings of the chosen source controller as an accordion with a section for each group
 * name, and writes edited rows to the unit. The step itself reads the names; every SettingsGroup
 * then reads the rows of its group, which it addresses by position and not by name. Writes go
 * through the step's shared write function, which locks both wizard buttons while it runs, and the
 * group then brings its own list up to date. Groups also report which rows are being edited, which
 * decides whether a closed section stays mounted.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ConfigurationListItem } from '@/configuration/rows/ConfigurationListItem'
import { Accordion } from '@/design/components/accordion/Accordion'
import { AccordionSection } from '@/design/components/accordion/AccordionSection'
import { pause } from '@/lib/pause'
import { PollDisplay } from '@/runtime/page/PollDisplay'
import {
  readSettingsGroup,
  readSettingsGroupNames,
  SETTINGS_TABLE,
  writeCopySettingsItem,
} from '@/unit/copy-settings/sourceSettings'
import { CopyWizardStep } from '@/unit/menus/enumerations'
import { type ItemChange, updateListPageItem } from '@/unit/menus/itemChanges'
import type { ConfigurationItem } from '@/unit/menus/listItem'
import { getListItemTestKey } from '@/unit/menus/listRules'
import { useWizardSignal } from '../../window/useWizardSignal'
import { useButtonLocks, useRefrigCopy } from '../RefrigCopyProvider'
import { StepPage, type StepProps } from '../StepPage'
import { useItemWrite } from '../useItemWrite'
import { useStepRead } from '../useStepRead'
import { REREAD_DELAY_MS } from './useSourceController'

const FAILURE = { text: 't3453', testId: 'copyItem-settings-notification' }
const MENU_ID = `${SETTINGS_TABLE}-${CopyWizardStep.SOURCE_SETTINGS}`

export function SourceSettingsStep({ table }: StepProps) {
  const { t } = useTranslation()
  const bpidx = useRefrigCopy().source?.selectedDeviceBpidx ?? ''
  const groups = useStepRead(() => readSettingsGroupNames(table, bpidx), FAILURE)
  const { write, isWriting } = useItemWrite(table.unit)
  useButtonLocks({ isBackLocked: isWriting, isNextLocked: isWriting })

  // A closed section goes, but not before its rows: read again too early, it would show a value
  // that the unit is about to change.
  const [editedRows, setEditedRows] = useState<readonly string[]>([])
  // The functional form lets several rows report before the next render without overwriting each
  // other. A row is known as `group/position`, so the test for `2/` below finds '2/0' but not
  // '12/0'. A row reported twice as edited is removed by a single report that it no longer is.
  const setIsEdited = (row: string, isEdited: boolean) =>
    setEditedRows((rows) => (isEdited ? [...rows, row] : rows.filter((other) => other !== row)))

  return (
    <StepPage testId="settings-page-div" title="t3454" subTitle="t3455">
      <PollDisplay poll={groups} failedText={t(FAILURE.text)}>
        {(names) => (
          <Accordion enableSingleSectionOpen>
            {names.map((name, position) => (
              <AccordionSection
                key={position}
                // A section is known by its name; blanks that do not show tell namesakes apart.
                name={name + ' '.repeat(position)}
                defaultOpen={position === 0}
                keepSectionContentInDOM={editedRows.some((row) => row.startsWith(`${position}/`))}
                styles={{ sectionContent: { p: 0 } }}
              >
                <SettingsGroup {...{ table, bpidx, write, setIsEdited }} group={String(position)} />
              </AccordionSection>
            ))}
          </Accordion>
        )}
      </PollDisplay>
    </StepPage>
  )
}

interface SettingsGroupProps extends StepProps {
  bpidx: string
  group: string
  /**
   * Owned by the step and not by the group, so that a write in one section locks the buttons of
   * the whole step.
   */
  write: ReturnType<typeof useItemWrite>['write']
  setIsEdited: (row: string, isEdited: boolean) => void
}

function SettingsGroup({ table, bpidx, group, write, setIsEdited }: SettingsGroupProps) {
  const { t } = useTranslation()
  const { unit, user } = table
  const { currentUnitUrl: url } = useRefrigCopy()
  const getSignal = useWizardSignal()
  const settings = useStepRead(() => readSettingsGroup(table, bpidx, group), FAILURE)

  async function rereadSoon() {
    await pause(REREAD_DELAY_MS)
    // The wizard's signal may have been aborted during the pause; in that case no new read is
    // started.
    if (!getSignal().aborted) await settings.refresh()
  }

  async function save(item: ConfigurationItem, change: ItemChange) {
    const { value, ival, fval } = change
    const outcome = await write(
      writeCopySettingsItem(url, user, group, item, value, ival, fval, bpidx),
      item,
    )
    // An outcome that is neither 'refused' nor 'done' may still have changed the unit, so the
    // reread has to be started before the throw below. It is not awaited, and the row need not
    // wait for it.
    if (outcome !== 'refused') void rereadSoon()
    // The rejection goes to the row that called onSave, and it skips the patch, so the list keeps
    // its old value until a reread tells otherwise. After 'done' the patch shows the new value at
    // once and the reread confirms it about a second later.
    if (outcome !== 'done') throw new Error('The unit has not taken the setting')
    settings.patch((items) => updateListPageItem(items, item, change))
  }

  return (
    <PollDisplay poll={settings} failedText={t(FAILURE.text)} emptyText={t('t3402')}>
      {(items) =>
        items.map((item, position) => (
          <ConfigurationListItem
            key={position}
            item={item}
            list={{ unit, menuId: MENU_ID, group, items }}
            htmlId={getListItemTestKey(item, `${position}${group}`)}
            isEditable
            isAuthorized
            showTooltip={false}
            onSave={save}
            onEditingChange={(isEdited) => setIsEdited(`${group}/${position}`, isEdited)}
          />
        ))
      }
    </PollDisplay>
  )
}
