/*
 * Supplies two building blocks of the form for a new view: a radio row for a kind of view, and a
 * file field made of a read-only text box and a picker. Neither keeps the choice itself: the form
 * passes the current state in and hears of changes through onChoose and onChange. Picking and
 * removing a file share onChange, where undefined stands for removing.
 */
import { useTranslation } from 'react-i18next'
import { Radio } from '@/design/components/fields/Radio'
import { useFilePicker } from '@/design/components/forms/useFilePicker'
import { Button } from '@/design/foundation/buttons/Button'
import { Tooltip } from '@/design/foundation/feedback/Tooltip'
import { ICON } from '@/design/foundation/icons/glyphs'
import { TextInput } from '@/design/foundation/inputs/TextInput'
import { Div } from '@/design/foundation/styling/primitives'
import { FieldLabel } from '@/design/foundation/text/FieldLabel'
import { ViewFormField } from '../frame/constants'
import type { KindOption } from './kindOptions'

interface ViewKindOptionRowProps {
  option: KindOption
  isChecked: boolean
  onChoose: () => void
}

// Wide and below: above or beside it, the dialog's edge would cut a long text off.
const REASON = {
  placement: 'bottom',
  styles: { root: { flex: 1 }, bubble: { maxWidth: 290 } },
} as const

/**
 * label, information and refusal are message keys, translated here. A refusal disables the radio
 * and becomes its tooltip, so the user can learn why; without one the tooltip is switched off.
 */
export function ViewKindOptionRow({ option, isChecked, onChoose }: ViewKindOptionRowProps) {
  const { kind, label, information, refusal } = option
  const { t } = useTranslation()
  // The info button shows only an icon, so aria-label gives screen readers the text that others
  // get from the tooltip.
  return (
    <Div display="flex" alignItems="center" testId={`view-kind-${kind}`}>
      <Tooltip {...REASON} message={refusal && t(refusal)} disableToolTip={!refusal}>
        <Radio
          name={ViewFormField.VIEW_SELECTION_OPTION}
          value={kind}
          label={t(label)}
          isChecked={isChecked}
          isDisabled={Boolean(refusal)}
          onChange={onChoose}
          styles={{ root: { minHeight: 36 } }}
        />
      </Tooltip>
      <Tooltip message={t(information)} placement="left" styles={{ bubble: { maxWidth: 300 } }}>
        <Button
          variant="tertiary"
          p="6px"
          aria-label={t(information)}
          iconProps={{ glyph: ICON.INFO_CIRCLE }}
        />
      </Tooltip>
    </Div>
  )
}

interface FileFieldProps {
  name: ViewFormField
  /**
   * Unlike the texts of a KindOption, caption and label arrive already translated.
   */
  caption: string
  label: string
  accept: string
  /**
   * Undefined means that no file is attached: the box is then empty and the remove button is not
   * rendered.
   */
  file?: File
  disabled: boolean
  onChange: (file?: File) => void
}

/**
 * The text box merely displays the name. It is read-only, because a file can be set through the
 * picker but not by typing.
 */
export function FileField({
  name,
  caption,
  label,
  accept,
  file,
  disabled,
  onChange,
}: FileFieldProps) {
  const { t } = useTranslation()
  const picker = useFilePicker({
    accept,
    testId: 'new-view-file',
    // Takes the first picked file and ignores others. An empty list would give undefined, which
    // the form treats as removing the file.
    onPick: ([file]) => onChange(file),
  })
  // minWidth 0 lets the box shrink below the width of its content, so a long name ends in an
  // ellipsis instead of pushing the buttons out of the row. The title attribute still gives the
  // full name.
  return (
    <Div mt="16px">
      <FieldLabel>{caption}</FieldLabel>
      <Div display="flex" alignItems="center" mt="6px">
        <Div flex={1} minWidth={0}>
          <TextInput
            readOnly
            {...{ name, label }}
            value={file?.name ?? ''}
            title={file?.name}
            style={{ textOverflow: 'ellipsis' }}
          />
        </Div>
        {file && (
          <Button
            variant="tertiary"
            p="8px"
            aria-label={t('t4934')}
            iconProps={{ glyph: ICON.CLOSE }}
            disabled={disabled}
            onClick={() => onChange(undefined)}
          />
        )}
        <Button variant="secondary" ml="8px" flex="none" disabled={disabled} onClick={picker.open}>
          {t('t3218')}
        </Button>
      </Div>
      {picker.input}
    </Div>
  )
}
