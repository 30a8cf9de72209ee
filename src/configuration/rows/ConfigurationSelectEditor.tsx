/*
 * Draws a setting with a fixed set of choices as a drop-down and writes a choice as soon as it is
 * made. The choices come from the item, and the one shown comes from the item too, except while a
 * write or its mark is in progress, when the user's choice stands in. `onSave` runs inside `run`,
 * whose status also disables the input and colours its border. A row for the security level gets a
 * second component that draws nothing and reports to the configuration page.
 */
import { useEffect, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { SelectInput } from '@/design/foundation/select/SelectInput'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { isFileListItem } from '@/unit/menus/editTypes'
import { type Choice, getChoiceField, getChoices, getStoredChoice } from '@/unit/menus/itemValues'
import { toInteger } from '@/unit/menus/listItem'
import { isHomeScreenItem } from '@/unit/menus/listRules'
import { ConfigurationMenuId } from '@/unit/menus/menuIds'
import { PreferredUrl } from '@/unit/session/appState'
import { isDefaultUnitIp } from '@/unit/site/networkWarnings'
import { getUnitUrl } from '@/unit/site/unitUrls'
import { getSecurityMode, SecurityMode } from '@/unit/wire/metadata'
import { stripXmlCgi } from '@/unit/wire/urls'
import { useConfiguration } from '../state/ConfigurationProvider'
import { StatusMark } from './ListEditInputAddOn'
import { CONTROL_HEIGHT, ControlLine, markColor } from './rowLayout'
import type { EditorProps } from './rowTypes'
import { useKeepRow } from './useKeepRow'
import { FIELD_MARK_MS, useWriteStatus } from './useWriteStatus'
import { ValueText } from './ValueBox'

export function ConfigurationSelectEditor(props: EditorProps) {
  const { item, htmlId, getList, onSave, isSearchable = true } = props
  const { t } = useTranslation()
  const theme = useTheme()
  const [isOpen, setOpen] = useState(false)
  const [chosen, setChosen] = useState<Choice>()
  const { status, run } = useWriteStatus(FIELD_MARK_MS)
  // A row that was unmounted while its menu is open would take the menu with it.
  useKeepRow(isOpen)

  // `getList` keeps its identity, so the choices are built again only for a new item.
  const choices = useMemo(() => {
    const { menuId, items } = getList()
    // Through a unit's own access point there are no graphic views.
    const hasNoViews = isDefaultUnitIp(location.host) && isHomeScreenItem(menuId, item, items)
    return getChoices(item).filter(
      ({ value }) => !(hasNoViews && value === PreferredUrl.GraphicViewer),
    )
  }, [item, getList])
  // Has to stay below the hooks, which must run in the same order on every draw.
  if (choices.length === 0) return <ValueText value={item.value} />

  // A wizard offers the first choice whatever is stored, until the user has chosen; with a
  // controller selected to copy from, the stored one counts. For a row that stores 'On' out of
  // 'Off' and 'On', the wizard shows 'Off', so picking 'On' is a change and gets written.
  const startsAtFirst = props.isWizards && !props.isCopyControllerSelected && !chosen
  const stored = startsAtFirst ? choices[0] : getStoredChoice(item, choices, isFileListItem(item))
  // During the write the item still holds the old value, so the choice is shown instead. Once
  // idle, the item decides again, which also takes back a choice that was not stored.
  const shown = status === 'idle' ? stored : chosen

  function choose(choice: Choice | null) {
    const writesAgain = getList().menuId === ConfigurationMenuId.MISC_CALCULATIONS
    // Choices are compared by identity, which works because `shown` and the options come from the
    // same array.
    if (!choice || (choice === shown && !writesAgain)) return
    const { value } = choice
    setChosen(choice)
    // Nothing waits for the write here; its outcome reaches the user through `status`.
    void run(() =>
      onSave(item, { ival: value, valueProperty: getChoiceField(item), tmpValue: value }),
    )
  }

  return (
    <ControlLine>
      <SelectInput<Choice>
        testId="configuration-select"
        inputId={htmlId}
        options={choices}
        value={shown}
        onChange={choose}
        disabled={status !== 'idle' || props.isCopyLoading}
        searchable={isSearchable}
        noOptionsMessage={() => t('t3341')}
        // Choosing writes at once, so passing through must not choose.
        tabSelectsValue={false}
        onMenuOpen={() => setOpen(true)}
        onMenuClose={() => setOpen(false)}
        // The scrolling list would cut the menu off.
        menuPortalTarget={document.body}
        menuPosition="fixed"
        menuPlacement="auto"
        styles={{
          input: { height: CONTROL_HEIGHT, borderColor: markColor(status, theme) },
          valueContainer: { pt: 0, pb: 0 },
        }}
      />
      <StatusMark status={status} />
      {item.token?.includes('Security_Enf_Level') && <SecurityLevelWatch {...props} />}
    </ControlLine>
  )
}

/**
 * Indexed by the item's `iVal`: 0 is compatible, 1 migration and 2 enforcing. Any other number
 * finds no mode and is reported as no change.
 */
const MODE_BY_LEVEL = [SecurityMode.COMPATIBLE, SecurityMode.MIGRATION, SecurityMode.ENFORCING]

/** Tells the screen whether the chosen level is another than the one in force on its unit. */
function SecurityLevelWatch({ item, getList }: EditorProps) {
  const { onSetSecurityEnforcementChanged } = useConfiguration()
  const unitUrl = stripXmlCgi(getUnitUrl(useXmlUrl().url, getList().unit))
  const chosenMode = MODE_BY_LEVEL[toInteger(item.iVal)]

  useEffect(() => {
    // A unit that states no mode is spoken to as a compatible one.
    const mode = getSecurityMode(unitUrl) ?? SecurityMode.COMPATIBLE
    // Runs again when a write or a poll brings another level, so choosing the mode in force takes
    // the report back.
    onSetSecurityEnforcementChanged(getList(), chosenMode !== undefined && chosenMode !== mode)
  }, [chosenMode, unitUrl, getList, onSetSecurityEnforcementChanged])
  // A component of its own so that its hooks run only for the rows that need them.
  return null
}
