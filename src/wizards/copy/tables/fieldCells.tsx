/*
 * Provides the select and the toggle that the source tables use as cells. Both hand a change to
 * the field's `choose` at once, with no separate save. A choice held by the field takes precedence
 * over the value read with the row, and a field that is not idle disables its control while a mark
 * shows its status.
 */
import { useTranslation } from 'react-i18next'
import { StatusMark } from '@/configuration/rows/ListEditInputAddOn'
import { CONTROL_HEIGHT, ControlLine, markColor } from '@/configuration/rows/rowLayout'
import { Toggle } from '@/design/components/fields/Toggle'
import { SelectInput } from '@/design/foundation/select/SelectInput'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import type { Choice } from '@/unit/menus/itemValues'
import type { Field } from './useFieldWrites'

interface CellProps {
  field: Field
  /** For a screen reader: the row and the column. */
  label: string
}

export function SelectCell(props: CellProps & { choices: readonly Choice[]; text: string }) {
  const { field, label, choices, text } = props
  const theme = useTheme()
  // The row brings its stored value as text, so it is looked up by label. A text that matches no
  // choice, for instance one the unit no longer offers, becomes a choice of its own with an empty
  // value, so that the select can still show it.
  const stored = choices.find((choice) => choice.label === text) ?? { value: '', label: text }
  return (
    <ControlLine>
      <SelectInput<Choice>
        aria-label={label}
        testId="configuration-select"
        options={choices}
        value={field.chosen ?? stored}
        onChange={(choice) => choice && choice !== stored && field.choose(choice)}
        disabled={field.status !== 'idle'}
        // Choosing writes at once, so passing through must not choose.
        tabSelectsValue={false}
        // The scrolling table would cut the menu off.
        menuPortalTarget={document.body}
        menuPosition="fixed"
        menuPlacement="auto"
        maxMenuHeight={200}
        styles={{
          root: { m: 0 },
          input: { height: CONTROL_HEIGHT, borderColor: markColor(field.status, theme) },
          valueContainer: { pt: 0, pb: 0 },
        }}
      />
      <StatusMark status={field.status} />
    </ControlLine>
  )
}

export function ToggleCell(props: CellProps & { name: string; isOn: boolean }) {
  const { field, label, name } = props
  const { t } = useTranslation()
  // With a row that is on and a chosen value of '0', the toggle already shows off, before the row
  // has been read again. Any chosen value other than '1' counts as off.
  const isOn = field.chosen ? field.chosen.value === '1' : props.isOn
  return (
    <ControlLine maxWidth={90}>
      <Toggle
        aria-label={label}
        name={`toggle-${name}-${isOn}`}
        isChecked={isOn}
        isDisabled={field.status !== 'idle'}
        onChange={(_, on) =>
          field.choose({ value: on ? '1' : '0', label: t(on ? 't3415' : 't3404') })
        }
      />
      <StatusMark status={field.status} />
    </ControlLine>
  )
}
