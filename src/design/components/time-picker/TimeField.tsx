/*
 * Provides the input columns of the time panel: one for numbers, one that goes round a short list
 * of options. Both sit in a TimeFieldStepper and send its buttons and the arrow keys through the
 * same local step function, while Enter goes to the owner. The value lives with the owner; the
 * number field keeps just the text being typed, until a step or a blur puts the formatted value
 * back.
 */
import { type KeyboardEvent, useState } from 'react'
import { InputBox } from '../../foundation/inputs/InputBox'
import { TextInput } from '../../foundation/inputs/TextInput'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'
import { TimeFieldStepper } from './TimeFieldStepper'
import { stepWithin, type TimeOption, twoDigits } from './timeValues'

interface TimeFieldProps {
  label: string
  value?: number
  min: number
  max: number
  /** Besides the empty text. */
  acceptedText: RegExp
  onChange: (value?: number) => void
  onEnter: () => void
  testId: string
}

const BOX_WIDTH = 60

/** The hours or the minutes. */
export function TimeField(props: TimeFieldProps) {
  const { label, value, min, max, onChange, testId } = props
  const theme = useTheme()
  // Padded at once, a first digit would leave no room for the second.
  const [typedText, setTypedText] = useState<string>()

  // The typed text has to go first, or the box would go on showing it in place of the stepped
  // value.
  function step(direction: 1 | -1) {
    setTypedText(undefined)
    onChange(stepWithin(value, direction, min, max))
  }

  return (
    <TimeFieldStepper testId={`timeField-${testId}`} onStep={step}>
      <TextInput
        {...{ label, testId }}
        value={typedText ?? twoDigits(value)}
        maxLength={2}
        inputMode="numeric"
        autoComplete="off"
        textAlign="center"
        styles={{
          root: { width: BOX_WIDTH },
          label: {
            pr: 0,
            textAlign: 'center',
            fontSize: theme.typography.fontSizeSmall,
            transform: `translateY(${spacingPx(theme).xxs})`,
          },
        }}
        onChange={({ target: { value: text } }) => {
          // The box is controlled, so returning without a state change leaves its text as it was:
          // on a 12-hour clock, 3 typed after 1 is refused and 1 stays. The pattern is tested at
          // every keystroke, so it must also accept a first digit alone.
          if (text && !props.acceptedText.test(text)) return
          setTypedText(text)
          // An empty box reports undefined, because Number would turn the empty text into 0. The
          // empty text itself stays on show, since the fallback to twoDigits needs typedText to be
          // undefined.
          onChange(text ? Number(text) : undefined)
        }}
        onFocus={(event) => event.target.select()}
        onBlur={() => setTypedText(undefined)}
        onKeyDown={fieldKeys(step, props.onEnter)}
      />
    </TimeFieldStepper>
  )
}

interface TimeOptionFieldProps<Value> {
  name: string
  options: TimeOption<Value>[]
  value: Value
  textTransform: 'uppercase' | 'capitalize'
  /**
   * Receives the whole option, not just its value.
   */
  onChange: (option: TimeOption<Value>) => void
  onEnter: () => void
  testId: string
}

/** AM or PM, before or after: changed by the step buttons, the arrow keys or a click. */
export function TimeOptionField<Value>(props: TimeOptionFieldProps<Value>) {
  const { name, options, textTransform, testId } = props
  const position = options.findIndex((option) => option.value === props.value)
  const labels = options.map((option) => option.label)
  // Sizes the box so that its width stays the same when the option changes. A longest label of 6
  // letters asks for 7ch, and 60px is the least.
  const longest = Math.max(...labels.map((label) => label.length))

  function step(direction: 1 | -1) {
    // The lookup is checked because an index outside the list, as with no options, gives
    // undefined; nothing is reported then.
    const option = options[stepWithin(position, direction, 0, options.length - 1)]
    if (option) props.onChange(option)
  }

  return (
    <TimeFieldStepper testId={`timeField-${testId}`} onStep={step}>
      <InputBox
        {...{ name, textTransform, testId }}
        aria-label={labels.join(' / ')}
        value={labels[position]}
        readOnly
        width={`max(${BOX_WIDTH}px, ${longest + 1}ch)`}
        pl={0}
        pr={0}
        textAlign="center"
        cursor="pointer"
        onClick={() => step(1)}
        onKeyDown={fieldKeys(step, props.onEnter)}
      />
    </TimeFieldStepper>
  )
}

/**
 * Built anew at each render, so step works on the value of that render. Keys outside the table
 * return early and keep their normal effect, which typing and Tab depend on.
 */
function fieldKeys(step: (direction: 1 | -1) => void, onEnter: () => void) {
  const actions: Record<string, () => void> = {
    ArrowUp: () => step(1),
    ArrowDown: () => step(-1),
    Enter: onEnter,
  }
  return (event: KeyboardEvent) => {
    const action = actions[event.key]
    if (!action) return
    // Enter would also submit a form around the picker.
    event.preventDefault()
    action()
  }
}
