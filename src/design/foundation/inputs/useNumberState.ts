/*
 * Keeps two values for a number field, the held one and the text being edited, and lets the rules
 * of `numberRules` translate between them. Typing stores the cleaned text and reports it
 * unclamped; stepping and leaving turn the text into a valid value and commit it. When the owner
 * changes the value or a bound, the state is adjusted during the render, and an effect then
 * reports a bound that moved past the value.
 */
import { useEffect, useRef, useState } from 'react'
import {
  boundedValue,
  clamp,
  cleanTypedText,
  committedValue,
  currentValidValue,
  fixedText,
  isReported,
  type NumberRules,
  type NumberValue,
  steppedValue,
  typedValue,
} from './numberRules'

interface Owner {
  /**
   * Decides who moves `held` on a commit: a controlled field keeps the old value until the owner
   * passes back the new one.
   */
  isControlled: boolean
  value: NumberValue
  defaultValue: NumberValue
  autoFocus?: boolean
  onChange?: (value: number | string | undefined) => void
}

interface NumberState {
  /** The committed value; while focused, whatever the owner passed back. */
  held: NumberValue
  /** What the box shows while focused. */
  editText: NumberValue
  hasFocus: boolean
  /**
   * Tells `following` how to draw a value that comes back: after typing the text stays, after a
   * step the value appears as it is, otherwise with fixed decimals.
   */
  lastChange?: 'typing' | 'step'
}

/** The values behind a number field, and what typing, stepping and leaving do to them. */
export function useNumberState(owner: Owner, rules: NumberRules) {
  const { isControlled, value, onChange } = owner
  const { min, max } = rules
  const [state, setState] = useState<NumberState>(() => {
    // A starting value outside the bounds is drawn clamped, without a report.
    const held = boundedValue(value ?? owner.defaultValue, rules)
    return { held, editText: fixedText(held, rules), hasFocus: Boolean(owner.autoFocus) }
  })

  // `unbounded` is what the field stood at before the new bounds were applied to it.
  const [followed, setFollowed] = useState({ value, min, max, unbounded: value })
  // Setting state during the render makes React start over before it paints. `Object.is` is needed
  // because NaN differs from itself under `!==` and would repeat this forever.
  if (
    !Object.is(followed.value, value) ||
    !Object.is(followed.min, min) ||
    !Object.is(followed.max, max)
  ) {
    const unbounded = isControlled ? value : state.held
    setFollowed({ value, min, max, unbounded })
    setState(following(unbounded, state, rules))
  }
  // Needs the value from before clamping: when `max` falls to 50 under an 80, an unfocused field
  // already holds 50, and nothing would seem out of bounds.
  useBoundReports(followed.unbounded, rules, onChange)

  function commit(valid: NumberValue, changes: Partial<NumberState>) {
    const committed = committedValue(valid, rules)
    const held = isControlled ? state.held : committed
    setState({ ...state, ...changes, held, editText: fixedText(held, rules) })
    // Compares with the state before this commit, whose text is what the user last saw.
    if (isReported(committed, state, rules)) onChange?.(committed)
    return committed
  }
  const validValue = () => currentValidValue(state.editText, state.held, rules)

  return {
    state,
    focus: () => setState((present) => ({ ...present, hasFocus: true })),
    type(typed: string) {
      const editText = cleanTypedText(typed, rules)
      setState({ ...state, editText, lastChange: state.hasFocus ? 'typing' : undefined })
      onChange?.(typedValue(editText, rules) ?? undefined)
    },
    step(ratio: number) {
      // Starts from what the text stands for: from "12abc" a step of 1 leads to 13, unless the
      // rules are strict.
      const stepped = steppedValue(validValue(), ratio, rules)
      if (stepped !== undefined) commit(stepped, { hasFocus: true, lastChange: 'step' })
    },
    /** Gives the committed value. */
    leave: () => commit(validValue(), { hasFocus: false, lastChange: undefined }),
  }
}

function following(value: NumberValue, state: NumberState, rules: NumberRules): NumberState {
  // Clamping waits until the focus has gone, or a 150 on its way to the owner and back would
  // become 100 while it is being typed.
  const held = state.hasFocus ? value : clamp(value, rules)
  if (state.lastChange === 'typing') return { ...state, held }
  const editText = state.lastChange === 'step' ? held : fixedText(held, rules)
  return { hasFocus: state.hasFocus, held, editText }
}

/** Tells the owner when it moves a bound past the value. */
function useBoundReports(value: NumberValue, { min, max }: NumberRules, report: Owner['onChange']) {
  const previous = useRef({ min, max })
  useEffect(() => {
    // The old bounds are replaced before any return, so each change of a bound is judged once,
    // even if the value was no number then.
    const before = previous.current
    previous.current = { min, max }
    if (typeof value !== 'number') return
    if (max !== before.max && max !== undefined && value > max) report?.(max)
    if (min !== before.min && value < min) report?.(min)
  }, [value, min, max, report])
}
