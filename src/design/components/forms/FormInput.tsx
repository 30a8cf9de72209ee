/*
 * Joins a `TextInput` to a react-hook-form field: the controller supplies value and handlers, and
 * its state decides the red border, the error line and whether the input is disabled. An unset
 * value is turned into an empty text, which keeps the input controlled from its first render.
 */
import { type FieldValues, type UseControllerProps, useController } from 'react-hook-form'
import { TextInput } from '../../foundation/inputs/TextInput'
import { Div } from '../../foundation/styling/primitives'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { FormFieldError } from './FormErrors'

export type FormInputProps<Values extends FieldValues> = UseControllerProps<Values> & {
  label?: string
}

/** A text field of the form context around it. Its height leaves room for the error line. */
export function FormInput<Values extends FieldValues>({
  label,
  ...options
}: FormInputProps<Values>) {
  const { shape, spacing, palette } = useTheme()
  // The options may carry their own `control`; without it the controller takes the one from the
  // context. `formState.isSubmitting` disables the input until the submit handler has settled.
  const { field, fieldState, formState } = useController(options)

  return (
    <Div height={shape.inputHeight + spacing.md + spacing.sm}>
      <TextInput
        {...field}
        value={field.value ?? ''}
        label={label}
        autoComplete="false"
        disabled={field.disabled || formState.isSubmitting}
        aria-invalid={fieldState.invalid}
        testId={field.name}
        styles={fieldState.invalid ? { input: { borderColor: palette.error.main } } : undefined}
      />
      <FormFieldError name={field.name} errors={formState.errors} />
    </Div>
  )
}
