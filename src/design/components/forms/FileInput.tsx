/*
 * Lets a form hold one chosen file, with its name, its size and any error shown beside a button
 * that opens the chooser. A pick goes from the picker through `take` into the form's value, and
 * the list is drawn from that value, not from the file input. A reset by the form's owner is
 * noticed by the value becoming empty after a pick. The form is reached through props or through
 * the context around it.
 */
import { type RefObject, useEffect, useEffectEvent, useRef } from 'react'
import {
  type Control,
  type FieldErrors,
  type FieldValues,
  type Path,
  type PathValue,
  type UseControllerProps,
  type UseFormSetValue,
  useController,
  useFormContext,
} from 'react-hook-form'
import { useTranslation } from 'react-i18next'
import { formatFileSize } from '@/lib/fileSize'
import { toArray } from '@/lib/lists'
import { Button } from '../../foundation/buttons/Button'
import { singleLineStyles } from '../../foundation/inputs/fieldLook'
import { Div } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'
import { FormFieldError } from './FormErrors'
import { useFilePicker } from './useFilePicker'

/** `control`, `errors` and `setValue` are needed only where there is no form context around it. */
export interface FileInputProps<Values extends FieldValues> {
  name: Path<Values>
  /** The chooser takes several files; still only the first becomes the field's value. */
  multiple?: boolean
  accept?: string
  formRef?: RefObject<HTMLFormElement | null>
  control?: Control<Values>
  errors?: FieldErrors<Values>
  setValue?: UseFormSetValue<Values>
  rules?: UseControllerProps<Values>['rules']
}

/**
 * Only a default: passing `rules` replaces it whole, so `rules={{}}` makes the file optional.
 */
const REQUIRED = { required: 'Minimum one file is required' }

export function FileInput<Values extends FieldValues>(props: FileInputProps<Values>) {
  const { name, multiple = false, accept, formRef, control, rules = REQUIRED } = props
  const { t } = useTranslation()
  const { xs, md } = spacingPx(useTheme())
  // Null without a provider, hence the `?.` where it is used.
  const form = useFormContext<Values>()
  const defaultValue = '' as PathValue<Values, Path<Values>>
  // The ref and the blur handler go to the visible button below, since the file input is hidden
  // and could not take the focus when validation fails.
  const { field, formState } = useController({ name, control, rules, defaultValue })
  const files = toArray<File>(field.value)
  // Tells an emptied field from one that was never filled. Without it, the effect below would show
  // the error on the first render.
  const hasPicked = useRef(false)
  const picker = useFilePicker({
    accept,
    multiple,
    testId: 'inputFile',
    onPick: ([file]) => take(file),
  })

  // Takes a new file or, after a reset, the empty value. `field.onChange` tells the form of the
  // change; `setValue` then validates at once, whatever the form's own validation mode.
  function take(file: File | '') {
    const setValue = props.setValue ?? form?.setValue
    // Must turn false when the field is emptied, or a later run of the effect would take the
    // emptiness for another reset.
    hasPicked.current = file !== ''
    field.onChange(file)
    setValue?.(name, file as typeof defaultValue, { shouldValidate: true })
  }

  // After its owner's reset the field is judged anew, and says that it wants a file.
  const isEmpty = files.length === 0
  // An effect event sees the current props without being a dependency, so the effect runs on mount
  // and when `isEmpty` flips, not whenever `formRef` or `setValue` changes.
  const followReset = useEffectEvent(() => {
    formRef?.current?.reset()
    take('')
  })
  useEffect(() => {
    if (isEmpty && hasPicked.current) followReset()
  }, [isEmpty])

  return (
    <Div
      display="flex"
      flexDirection={whenLarge('column', 'row')}
      alignItems={whenLarge('stretch', 'center')}
    >
      <Div flex="1 1 auto" minWidth={0} mb={whenLarge(xs, '0')} mr={whenLarge('0', md)}>
        <Caption>{t('t653')}</Caption>
        {isEmpty && <div>{t('t3008')}</div>}
        {files.map((file) => (
          <div key={file.name}>
            <Div title={file.name} {...singleLineStyles}>
              {file.name}
            </Div>
            <Caption>{`${t('t646')}: ${formatFileSize(file.size)}`}</Caption>
          </div>
        ))}
        <FormFieldError name={name} errors={props.errors ?? formState.errors} />
      </Div>
      <Div flex="none" width={whenLarge('100%', '144px')}>
        <Button
          block
          textCenter
          variant="secondary"
          maxHeight={60}
          testId="form-fileInput-button"
          elRef={field.ref}
          onClick={picker.open}
          onBlur={field.onBlur}
        >
          {t('t834')}
        </Button>
        {picker.input}
      </Div>
    </Div>
  )
}

/** A responsive value that changes at the theme's fourth breakpoint. */
function whenLarge(otherwise: string, large: string) {
  // The first place is the base and the fifth the fourth breakpoint: `whenLarge('100%', '144px')`
  // gives `['100%', null, null, null, '144px']`.
  return [otherwise, null, null, null, large]
}

const Caption = styled(Div).attrs(({ theme }) => ({
  fontSize: theme.typography.fontSizeSmall,
  color: theme.palette.text.secondary,
}))``
