/*
 * A number field lets the user type freely and turns the text into a bounded number on leaving.
 * `useNumberState` holds the value and the text being edited; this component draws them and feeds
 * it typing, arrow steps, focus and blur. As a formatter may regroup the text at each key, the
 * caret is recorded before the change and put back in a layout effect after the redraw. That
 * record lives in a ref and is used up by one redraw.
 */
import {
  type AriaAttributes,
  type ComponentProps,
  type FocusEvent,
  type KeyboardEvent,
  type Ref,
  useId,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
} from 'react'
import { type CaretRecord, caretAfterRedraw } from './caret'
import { FieldFrame, type FieldProps } from './FieldFrame'
import { InputBox } from './InputBox'
import {
  fixedText,
  leadingNumber,
  type NumberRules,
  type NumberValue,
  shownText,
} from './numberRules'
import { useNumberState } from './useNumberState'

type NativeProps = Pick<
  ComponentProps<'input'>,
  | 'name'
  | 'type'
  | 'role'
  | 'tabIndex'
  | 'required'
  | 'maxLength'
  | 'pattern'
  | 'inputMode'
  | 'autoFocus'
  | 'autoComplete'
  | `on${'Focus' | 'Blur' | 'KeyDown' | 'KeyUp' | 'MouseUp' | 'Click' | 'Paste' | 'Input'}`
>

export interface InputNumberProps
  extends FieldProps,
    Partial<NumberRules>,
    NativeProps,
    AriaAttributes {
  /** The field is controlled whenever this is passed, even without a value. */
  value?: NumberValue
  defaultValue?: number | string
  /** Gets the raw text while it is not a complete number, and a clamped number on leaving. */
  onChange?: (value: number | string | undefined) => void
  onPressEnter?: (event: KeyboardEvent<HTMLInputElement>) => void
  focusOnUpDown?: boolean
  isDisabled?: boolean
  testId?: string
  ref?: Ref<{ focus(): void; blur(): void }>
}

const STEP_DIRECTIONS: Record<string, number> = { ArrowUp: 1, ArrowDown: -1 }

export function InputNumber(props: InputNumberProps) {
  // A missing `min` becomes the smallest safe integer, while a missing `max` stays undefined. What
  // remains in `box`, handlers included, goes on to the `InputBox`.
  const {
    value,
    defaultValue,
    onChange,
    min = Number.MIN_SAFE_INTEGER,
    max,
    step = 1,
    precision,
    decimalSeparator,
    formatter,
    parser,
    isStrict,
    isInteger,
    onPressEnter,
    focusOnUpDown = true,
    isDisabled: disabled,
    styles,
    ref,
    ...box
  } = props
  const { size, label, startInputAddon, endInputAddon, readOnly, error, autoFocus } = box
  const rules = {
    ...{ min, max, step, precision, decimalSeparator },
    ...{ formatter, parser, isStrict, isInteger },
  }
  const owner = { isControlled: 'value' in props, value, defaultValue, autoFocus, onChange }
  const field = useNumberState(owner, rules)
  const { state } = field
  // With focus the user's own text is shown; without it, the held value as the rules write it.
  // Both pass through `shownText`.
  const text = shownText(state.hasFocus ? state.editText : fixedText(state.held, rules), rules)
  const fallbackId = useId()
  // A `name` doubles as the id that the label points to.
  const id = box.name ?? fallbackId

  const input = useRef<HTMLInputElement>(null)
  const caret = useRef<CaretRecord>(undefined)
  function recordCaret(key?: string) {
    const { value: text = '', selectionStart: start, selectionEnd: end } = input.current ?? {}
    // An input of type "number" has no caret that a script could read or set.
    const hasCaret = typeof start === 'number' && typeof end === 'number'
    caret.current = hasCaret ? { text, start, end, key } : undefined
  }

  // Not after every drawing: a redraw by the owner must not collapse the user's selection.
  useLayoutEffect(() => {
    const [element, record] = [input.current, caret.current]
    // Cleared before the focus check, so a record left from an earlier key cannot move the caret
    // in a later redraw.
    caret.current = undefined
    if (!element || !state.hasFocus) return
    // Typing 8 behind the 1 of "1,234,567" records ",234,567" as what follows. In "18,234,567"
    // that ending is 8 long, so the caret goes to 10 - 8 = 2, right behind the 8.
    const position = record && caretAfterRedraw(record, element.value, state.held !== value)
    // Undefined leaves the browser's caret alone. The lower limit is for Backspace at the start,
    // where `start - 1` is -1.
    if (position !== undefined)
      element.selectionStart = element.selectionEnd = Math.max(position, 0)
  }, [state, value])

  useImperativeHandle(ref, () => ({
    focus() {
      input.current?.focus()
      recordCaret()
    },
    blur: () => input.current?.blur(),
  }))

  function handleKeyDown(event: KeyboardEvent<HTMLInputElement>) {
    const direction = STEP_DIRECTIONS[event.key]
    if (direction) {
      // Otherwise the browser would also move the caret to an end of the text.
      event.preventDefault()
      // Ctrl or Meta is asked before Shift, so both together give 0.1. Shift with ArrowDown hands
      // on -10.
      field.step(direction * (event.ctrlKey || event.metaKey ? 0.1 : event.shiftKey ? 10 : 1))
      if (focusOnUpDown) event.currentTarget.focus()
    }
    if (event.key === 'Enter') onPressEnter?.(event)
    // On key down the browser has not changed the text yet, which is the state the caret
    // calculation needs.
    recordCaret(event.key)
    box.onKeyDown?.(event)
  }

  function handleKeyUp(event: KeyboardEvent<HTMLInputElement>) {
    recordCaret()
    box.onKeyUp?.(event)
  }

  function handleBlur(event: FocusEvent<HTMLInputElement>) {
    // Must come before `onBlur`, so that the owner hears the committed number first and the blur
    // handler second.
    const committed = field.leave()
    // Screens read the committed text from the event, before it has been drawn.
    const typed = event.target.value
    event.target.value = shownText(fixedText(committed, rules), rules)
    box.onBlur?.(event)
    // The swap lasts only for the call: after typing 150 with a `max` of 100, `onBlur` reads
    // "100". A handler must therefore read the text at once, not after waiting.
    event.target.value = typed
  }

  // When this is false, the caller's key handlers and `onPressEnter` stay silent too, because
  // undefined replaces the ones spread from `box`.
  const handlesKeys = !disabled && !readOnly
  return (
    <FieldFrame
      {...{ size, label, startInputAddon, endInputAddon, disabled, readOnly, error, styles }}
      inputId={id}
      shouldFloat={text !== '' || state.hasFocus}
    >
      <InputBox
        role="spinbutton"
        autoComplete="off"
        aria-valuemin={min}
        aria-valuemax={max}
        aria-valuenow={leadingNumber(state.held)}
        {...box}
        {...{ id, min, max, step, disabled }}
        {...styles?.input}
        elRef={input}
        value={text}
        onChange={(event) => field.type(event.target.value)}
        onKeyDown={handlesKeys ? handleKeyDown : undefined}
        onKeyUp={handlesKeys ? handleKeyUp : undefined}
        onBlur={handleBlur}
        onFocus={(event) => {
          field.focus()
          box.onFocus?.(event)
        }}
        onMouseUp={(event) => {
          recordCaret()
          box.onMouseUp?.(event)
        }}
      />
    </FieldFrame>
  )
}
