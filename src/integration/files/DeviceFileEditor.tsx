/*
 * Lets the user start, open, change and save one device file as a single form. A picked file is
 * read and parsed, and its content replaces the form's values through `show`, with any parse
 * message in an alert above the fields. Saving goes the other way: the current values are checked,
 * and either the fields at fault are marked or the file is written and the form counts as saved.
 * Both commands that replace the values first ask about unsaved changes.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useFilePicker } from '@/design/components/forms/useFilePicker'
import { Button } from '@/design/foundation/buttons/Button'
import { CommandBar } from '@/design/foundation/buttons/CommandBar'
import { ICON } from '@/design/foundation/icons/glyphs'
import {
  type DeviceFileContent,
  DeviceFileGroup,
  findUnwritableNames,
} from '../description/deviceFile'
import { type Choice, optionsOf } from '../description/enumerations'
import { parseDeviceFile } from '../description/parseDeviceFile'
import { readChosenFile } from '../description/reading'
import { writeDeviceFile } from '../description/writeDeviceFile'
import { findWrongNumbers } from '../description/wrongNumbers'
import { SelectField, TextField } from '../fields/BoundFields'
import { EditorFrame, ErrorAlert } from '../fields/EditorFrame'
import { FieldLine, SectionHeading } from '../fields/layout'
import { useEditor } from '../fields/useEditor'
import { DeviceFileAlarmFields, DeviceFileParameterFields } from './DeviceFileFields'

/**
 * The group is held as the whole option, which the select field works with, while the parser and
 * the writer deal in its bare value.
 */
interface DeviceFileForm extends Omit<DeviceFileContent, 'deviceGroup'> {
  fileName: string
  deviceGroup: Choice<string>
}

/**
 * The values become strings because a parsed group is looked up among them with `===`.
 */
const GROUPS = optionsOf(DeviceFileGroup).map(({ value, label }) => ({
  value: String(value),
  label,
}))

const EMPTY_FORM: DeviceFileForm = {
  fileName: '',
  description: '',
  model: '',
  deviceGroup: null,
  parameters: [],
  alarms: [],
}

export function DeviceFileEditor() {
  const { t } = useTranslation()
  const editor = useEditor(EMPTY_FORM)
  const [parseErrorMessage, setParseErrorMessage] = useState('')

  // The message is set each time, so that an empty form also clears the error of the file before.
  function show(values: DeviceFileForm, message = '') {
    editor.replaceValues(values)
    setParseErrorMessage(message)
  }

  const picker = useFilePicker({
    accept: '.ed3',
    async onPick([file]) {
      const { fileName, text } = await readChosenFile(file)
      // The two error entries are taken out so that only content reaches the form, which is filled
      // even when there is a message to show.
      const { parseError: _, parseErrorMessage, ...content } = parseDeviceFile(text)
      const deviceGroup = GROUPS.find(({ value }) => value === content.deviceGroup) ?? null
      show({ ...content, fileName, deviceGroup }, parseErrorMessage)
    },
  })

  function save(values: DeviceFileForm) {
    const { parameters, alarms } = values
    // The first entry gets the focus, so names that cannot be written go before wrong numbers.
    const errors = [
      ...findUnwritableNames(values).map((name) => ({ name, message: t('t3272') })),
      ...findWrongNumbers({ parameters, alarms }).map((name) => ({ name, message: t('t5250') })),
    ]
    // Nothing is written, and the changes still count as unsaved.
    if (errors.length > 0) return editor.showErrors(errors)
    writeDeviceFile({ ...values, deviceGroup: values.deviceGroup?.value })
    editor.noteSaved()
  }

  const commandBar = (
    <CommandBar
      items={[
        {
          key: 'new-cdf',
          text: t('t946'),
          iconProps: { glyph: ICON.ADD },
          onClick: () => editor.askBefore(() => show(EMPTY_FORM)),
        },
        {
          key: 'open-cdf',
          text: t('t947'),
          iconProps: { glyph: ICON.FOLDER },
          // The question comes before the file dialog, and the old values stay until a file has
          // been read and parsed.
          onClick: () => editor.askBefore(picker.open),
        },
      ]}
    />
  )
  const footer = (
    <Button variant="primary" width={150} onClick={() => editor.submit(save)}>
      {t('t948')}
    </Button>
  )

  return (
    <EditorFrame {...{ editor, commandBar, footer }}>
      <ErrorAlert
        testId="edf-parse-error"
        message={parseErrorMessage}
        onClose={() => setParseErrorMessage('')}
      />
      <SectionHeading>{t('t292')}</SectionHeading>
      <FieldLine>
        <TextField name="fileName" label={t('t76')} />
        <TextField name="description" label={t('t132')} />
        <SelectField name="deviceGroup" label={t('t949')} options={GROUPS} />
        <TextField name="model" label={t('t950')} />
      </FieldLine>
      <DeviceFileParameterFields />
      <DeviceFileAlarmFields />
      {picker.input}
    </EditorFrame>
  )
}
