/*
 * Lets the user choose an archive, opens it at once and enables the import button only if it
 * opened and the caller did not refuse it. The chosen file lives in the form, the outcome of the
 * check in state beside it. Nothing is imported until the button hands the opened archive to the
 * caller.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import { useForm, useWatch } from 'react-hook-form'
import { useTranslation } from 'react-i18next'
import { FileInput } from '@/design/components/forms/FileInput'
import { Alert } from '@/design/foundation/feedback/Alert'
import { P } from '@/design/foundation/styling/primitives'
import { type OpenedZip, openZip } from '@/lib/readZip'
import { type DialogButton, useDialogButtons } from './useDialogButtons'

interface ZipPickerProps {
  /** The key of the message that says what the archive lacks. */
  findRefusal: (zip: OpenedZip) => string | undefined
  setButtonProps: (buttons: DialogButton[]) => void
  onImport: (zip: OpenedZip) => void
}

/**
 * An outcome carries the file it belongs to, and either the opened archive or the key of a
 * refusal.
 */
interface CheckedFile {
  file: File
  zip?: OpenedZip
  refusal?: string
}

/** The step of an import in which the archive is chosen. */
export function ZipPicker({ findRefusal, setButtonProps, onImport }: ZipPickerProps) {
  const { t } = useTranslation()
  const { control } = useForm<{ file: File | '' }>()
  const file = useWatch({ control, name: 'file' })
  const [checked, setChecked] = useState<CheckedFile>()
  // An outcome counts only for the file chosen now. While another file is being checked, both
  // values are undefined, which disables the button and hides the old alert.
  const { zip, refusal } = (checked?.file === file && checked) || {}

  // As an effect event it calls the latest findRefusal without being a dependency, so a new
  // function from the caller does not open the archive again.
  const check = useEffectEvent(async (file: File): Promise<CheckedFile> => {
    const zip = await openZip(file).catch(() => undefined)
    // Only chooses the message for a file that could not be opened: 'plan.ZIP' gives 't3633',
    // 'plan.txt' gives 't3191'.
    const isNamedZip = /\.zip/i.test(`${file.type} ${file.name}`)
    if (!zip) return { file, refusal: isNamedZip ? 't3633' : 't3191' }
    const refusal = findRefusal(zip)
    return refusal ? { file, refusal } : { file, zip }
  })
  useEffect(() => {
    // Keeps a slow check of an earlier file, or one that outlives the component, from setting the
    // state.
    let isWanted = true
    if (file) void check(file).then((outcome) => isWanted && setChecked(outcome))
    return () => {
      isWanted = false
    }
  }, [file])

  const onClick = () => zip && onImport(zip)
  useDialogButtons(setButtonProps, [
    { text: t('t3027'), variant: 'primary', disabled: !zip, onClick },
  ])

  return (
    <>
      <P mt={0}>{t('t3192')}</P>
      {refusal && (
        <Alert
          type="error"
          message={refusal === 't3191' ? `${t('t3191')}. ${t('t5010')}` : t(refusal)}
          closable
        />
      )}
      <FileInput name="file" accept=".zip" control={control} />
    </>
  )
}
