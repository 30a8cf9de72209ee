/*
 * A text field joins the frame and the input box and works out when the label has to make way. It
 * floats for text, focus or a placeholder. The text may be the caller's `value` or sit in the
 * native input alone, so that input is read after each drawing as well as on change.
 */
import { useId, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react'
import { FieldFrame, type FieldProps } from './FieldFrame'
import { InputBox, type InputBoxProps } from './InputBox'

export type TextInputProps = Omit<InputBoxProps, keyof FieldProps> & FieldProps

export function TextInput({ styles, elRef, ref, ...props }: TextInputProps) {
  const { size, label, startInputAddon, endInputAddon, disabled, readOnly, error } = props
  const input = useRef<HTMLInputElement>(null)
  // The field needs the element itself, so the caller's ref gets it second-hand; `elRef` wins over
  // `ref`.
  useImperativeHandle(elRef ?? ref, () => input.current as HTMLInputElement, [])
  const fallbackId = useId()
  const id = props.id ?? props.name ?? fallbackId

  const [hasFocus, setHasFocus] = useState(false)
  // The effect below sets a boolean, and React stops when it is unchanged, so running after every
  // drawing does not loop.
  const [hasOwnText, setHasOwnText] = useState(false)
  // After every drawing, as a form writes into a registered input without any event.
  useLayoutEffect(() => setHasOwnText(Boolean(input.current?.value)))
  // A given `value` decides alone: null counts as empty, the number 0 as text.
  const hasText = props.value === undefined ? hasOwnText : String(props.value ?? '') !== ''

  return (
    <FieldFrame
      {...{ size, label, startInputAddon, endInputAddon, disabled, readOnly, error, styles }}
      inputId={id}
      shouldFloat={hasText || hasFocus || Boolean(props.placeholder)}
    >
      <InputBox
        {...props}
        {...styles?.input}
        id={id}
        elRef={input}
        onChange={(event) => {
          setHasOwnText(event.target.value !== '')
          props.onChange?.(event)
        }}
        onFocus={(event) => {
          setHasFocus(true)
          props.onFocus?.(event)
        }}
        onBlur={(event) => {
          setHasFocus(false)
          props.onBlur?.(event)
        }}
      />
    </FieldFrame>
  )
}
