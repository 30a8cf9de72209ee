/*
 * A checkbox is drawn as an invisible native input laid over a styled box or a lettered circle, so
 * the browser supplies focus and keyboard behaviour while the span after it supplies the looks.
 * `Checkbox` and its `Circle` pass their props through `useOwnCheckedFlag`, which folds `checked`
 * and `defaultChecked` into one boolean, and hand the result to `ControlledCheckbox`. A click
 * travels back the other way: the native event becomes a change record, the hook may store it, and
 * then the caller hears of it.
 */
import { type ComponentProps, type ReactNode, type Ref, useLayoutEffect, useRef } from 'react'
import { useSeededState } from '../hooks/useSeededState'
import { type ChangeRecord, toChangeRecord } from './changeRecord'
import {
  CheckboxBox,
  CheckboxCircle,
  CheckboxInput,
  type CheckboxLook,
  CheckboxRoot,
} from './checkboxParts'

export type CheckboxChange = ChangeRecord<CheckboxProps & { checked: boolean }>

export interface CheckboxProps
  extends Omit<ComponentProps<'input'>, 'onChange' | 'children' | 'type' | 'size'>,
    CheckboxLook {
  onChange?: (change: CheckboxChange) => void
  elRef?: Ref<HTMLInputElement>
  testId?: string
}

/** Follows a click at once, unless `checked` is on: then it waits for its owner. */
export function Checkbox(props: CheckboxProps) {
  return <ControlledCheckbox {...useOwnCheckedFlag(props)} />
}

// The circle is hidden from assistive technology, so the input carries the letters as its name. An
// `aria-label` among the props overrides it, as they are spread later.
Checkbox.Circle = function Circle({ labelText, ...props }: CheckboxProps & { labelText: string }) {
  return (
    <ControlledCheckbox
      aria-label={labelText}
      {...useOwnCheckedFlag(props)}
      circleText={labelText}
    />
  )
}

/** Shows `checked` and nothing else: for marks that are worked out from other marks. */
export function ControlledCheckbox({
  circleText,
  ...props
}: CheckboxProps & { circleText?: ReactNode }) {
  const { checked = false, indeterminate, dashedIndeterminate, styles, onChange, ...native } = props
  const look = { checked, indeterminate, dashedIndeterminate, styles, disabled: props.disabled }
  const root = useRef<HTMLSpanElement>(null)
  // A native box is mixed by a property, for which there is no attribute.
  useLayoutEffect(() => {
    const input = root.current?.querySelector('input')
    // A tick wins over the mixed state: with both flags set the property is false. The effect has
    // no dependency list because a click clears the property in the browser, so it is written
    // again after each drawing.
    if (input) input.indeterminate = Boolean(indeterminate) && !checked
  })

  return (
    <CheckboxRoot ref={root} $look={look}>
      <CheckboxInput
        {...native}
        $look={look}
        type="checkbox"
        checked={checked}
        onChange={(event) =>
          onChange?.(
            toChangeRecord(event, { ...props, type: 'checkbox', checked: event.target.checked }),
          )
        }
      />
      {circleText ? (
        <CheckboxCircle $look={look} aria-hidden>
          {circleText}
        </CheckboxCircle>
      ) : (
        <CheckboxBox $look={look} />
      )}
    </CheckboxRoot>
  )
}

function useOwnCheckedFlag({ checked, defaultChecked, onChange, ...props }: CheckboxProps) {
  const [isOn, setIsOn] = useSeededState(checked, checked ?? defaultChecked)
  return {
    ...props,
    checked: Boolean(isOn),
    onChange(change: CheckboxChange) {
      // This tests the caller's `checked`, not the flag on show: undefined and false both let the
      // click into the own state.
      if (!checked) setIsOn(change.target.checked)
      onChange?.(change)
    },
  }
}
