/*
 * Edits a device definition that is started empty or read from an .ed3 file, and downloads it or
 * uploads it to a unit. Documents enter the form through formOf, whether they are new or parsed.
 * On the way out, whenValid validates the values, writes the text and hands it to the download or
 * the upload. Messages are kept outside the form: the result of the last check or upload, and the
 * parse error of the last file.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useFilePicker } from '@/design/components/forms/useFilePicker'
import { Button } from '@/design/foundation/buttons/Button'
import { CommandBar } from '@/design/foundation/buttons/CommandBar'
import { Alert } from '@/design/foundation/feedback/Alert'
import { ICON } from '@/design/foundation/icons/glyphs'
import {
  type DeviceDefinitionForm,
  type EdfDocument,
  emptyEdfDocument,
} from '../description/edfDocument'
import { DeviceCategory, type Option, optionOf } from '../description/enumerations'
import { parseEdfFile } from '../description/parseEdfFile'
import { readChosenFile } from '../description/reading'
import { validateDeviceDefinition } from '../description/validateDeviceDefinition'
import { saveDescription } from '../description/writeDeviceFile'
import { writeEdfFile } from '../description/writeEdfFile'
import { ALERT_STYLES, EditorFrame, ErrorAlert } from '../fields/EditorFrame'
import { IsSubmitting, useEditor } from '../fields/useEditor'
import { ALL_SECTIONS, DefinitionFields } from './DefinitionFields'
import { useDeviceFileUpload } from './useDeviceFileUpload'

export function DeviceIntegrationEditor() {
  const { t } = useTranslation()
  const editor = useEditor(formOf(emptyEdfDocument()))
  const { form } = editor
  const [result, setResult] = useState<{ summary?: string; explanation?: string }>({})
  const [parseErrorMessage, setParseErrorMessage] = useState('')
  const [openSections, setOpenSections] = useState(ALL_SECTIONS)
  // What the upload reports replaces the whole result, so an explanation from an earlier check
  // goes away with it.
  const { upload, isChecking, pending, dialogs } = useDeviceFileUpload((summary) =>
    setResult({ summary }),
  )

  // Replaces the form together with its messages, so that none of them outlives the document it
  // was about. The open sections stay as they are.
  function show(document: EdfDocument, fileName?: string, selected?: Option) {
    editor.replaceValues(formOf(document, fileName, selected))
    setParseErrorMessage(document.parseErrorMessage)
    setResult({})
  }

  const picker = useFilePicker({
    accept: '.ed3',
    async onPick([file]) {
      const { fileName, text } = await readChosenFile(file)
      // The category is read from the form after the file has been read and before the values are
      // replaced. It is kept if the file names none.
      show(parseEdfFile(text), fileName, form.getValues('basicInfo.deviceCategory'))
    },
  })

  /** The one way to a file's text, so that what is downloaded is what is uploaded. */
  const whenValid = (act: (text: string, fileName: string) => unknown) => () =>
    editor.submit((values) => {
      const category = values.basicInfo.deviceCategory
      const { errors, ...lines } = validateDeviceDefinition(values, category, t)
      // Set before the decision, so a successful check also clears the messages of an earlier one.
      setResult(lines)
      // The summary decides and not the errors, because missing tags or an overfull group stop the
      // file without any field error.
      if (!lines.summary) return act(writeEdfFile(values, category), values.fileName)

      const firstName = errors[0]?.name
      // Opens the section of the first error and leaves the open ones open. Filtering ALL_SECTIONS
      // keeps their order and avoids duplicates. An error in the file name matches no section, and
      // without field errors nothing changes.
      setOpenSections((open) =>
        ALL_SECTIONS.filter((name) => open.includes(name) || firstName?.startsWith(name)),
      )
      editor.showErrors(errors)
    })
  // Used when a button that checks the form gets the focus, since whenValid itself does not remove
  // the field errors of an earlier check.
  const clearErrors = () => form.clearErrors()

  const commandBar = (
    <CommandBar
      styles={{ item: { px: ['6px', '12px'] } }}
      items={[
        {
          text: t('t3061'),
          iconProps: { glyph: ICON.CLOSE },
          disabled: isChecking,
          // With no name or category passed on, the file name becomes empty, and the category is
          // General if the empty document names none.
          onClick: () => editor.askBefore(() => show(emptyEdfDocument())),
        },
      ]}
      farItems={[
        {
          text: t('t5160'),
          iconProps: { glyph: ICON.SHARE },
          disabled: isChecking,
          // Goes through askBefore like the reset, because a picked file replaces everything in
          // the form.
          onClick: () => editor.askBefore(picker.open),
        },
        {
          text: t('t5161'),
          iconProps: { glyph: ICON.DOWNLOAD },
          onFocus: clearErrors,
          onClick: whenValid((text, fileName) => {
            saveDescription(text, fileName)
            // Not after an upload: what a unit holds cannot be opened here again.
            editor.noteSaved()
          }),
        },
      ]}
    />
  )
  // Each line of the explanation becomes an alert of its own, with its text as the key. Closing
  // the summary empties the whole result, and so removes these alerts as well.
  const alerts = (
    <>
      <ErrorAlert testId="edf-summary" message={result.summary} onClose={() => setResult({})} />
      {result.explanation?.split('\n').map((line) => (
        <Alert
          key={line}
          type="info"
          message={line}
          styles={ALERT_STYLES}
          testId="edf-explanation"
        />
      ))}
    </>
  )
  // The upload gets the same checked text as the download, under the name that the download would
  // have. It does not call noteSaved.
  const footer = (
    <Button
      variant="primary"
      width={150}
      toolTip={{ message: t('t3242'), styles: { root: { width: 'auto' } } }}
      disabled={pending}
      keepsFocus
      onFocus={clearErrors}
      onClick={whenValid((text, fileName) => upload({ name: `${fileName}.ed3`, text }))}
    >
      {t('t3031')}
    </Button>
  )

  return (
    <EditorFrame {...{ editor, commandBar, alerts, footer }}>
      <ErrorAlert
        testId="edf-parse-error"
        message={parseErrorMessage}
        onClose={() => setParseErrorMessage('')}
      />
      <IsSubmitting value={isChecking}>
        <DefinitionFields openSections={openSections} onSectionsChange={setOpenSections} />
      </IsSubmitting>
      {picker.input}
      {dialogs}
    </EditorFrame>
  )
}

/** The form always has a group. `selected` stays the category where the document names none. */
function formOf(
  { basicInfo, parameters, alarms, dynlists, groups }: EdfDocument,
  fileName = '',
  selected = optionOf(DeviceCategory, DeviceCategory.General),
): DeviceDefinitionForm {
  // An empty label means that the document names no category.
  const deviceCategory = basicInfo.deviceCategory.label ? basicInfo.deviceCategory : selected
  // The default group gives parameters without a chosen group a place to belong to, since they
  // count towards the first one.
  return {
    fileName,
    basicInfo: { ...basicInfo, deviceCategory },
    parameters,
    alarms,
    dynlists,
    groups: groups.length > 0 ? groups : [{ name: 'Parameters', invisible: false }],
  }
}
