/*
 * Shows the time picker on both clocks, as a signed offset and in its special states, plus the
 * bare stepper with limits. Held plays the owner: it keeps the reported value in state, feeds it
 * back and prints it. The tests render several of these examples and read the printed value, so a
 * changed start value or label can break them.
 */
import { useState } from 'react'
import { TimeFieldStepper } from './TimeFieldStepper'
import { TimePicker, type TimePickerProps } from './TimePicker'
import { RelativeFieldPosition } from './timeValues'

export function TwentyFourHours() {
  return <Held value="23:59:00" />
}

export function TwelveHours() {
  return <Held value="00:15:00" useMeridiem />
}

/**
 * Puts the sign on the left and the panel into the document body, which the tests use to try an
 * offset outside a dialog.
 */
export function SignedOffset() {
  return (
    <Held
      value="+01:30:00"
      mode="relative"
      size="small"
      labels={{ main: 'Offset', before: '-', after: '+' }}
      relativeFieldPosition={RelativeFieldPosition.LEFT}
      dropdownProps={{ portalContainer: document.body }}
    />
  )
}

/**
 * The value 9:3 is no complete time and shows the error look. The empty label in the last one
 * leaves the box to its default accessible name.
 */
export function States() {
  return (
    <div className="gallery-row" style={{ alignItems: 'flex-start' }}>
      <Held labels={{ main: 'Empty' }} useMeridiem />
      <Held labels={{ main: 'Relative' }} value="-00:45:00" mode="relative" />
      <Held labels={{ main: 'Panel only' }} value="06:00:00" isInlineEditMode={false} />
      <Held labels={{ main: 'Invalid' }} value="9:3" />
      <Held labels={{ main: 'Read-only' }} value="06:00:00" isReadOnly />
      <Held labels={{ main: 'Disabled' }} value="06:00:00" disabled />
      <Held labels={{ main: '' }} value="18:05:00" size="small" useMeridiem />
    </div>
  )
}

/**
 * The count stays between 1 and 3 because the button that would leave the range is disabled;
 * onStep itself checks nothing.
 */
export function StepperWithLimits() {
  const [count, setCount] = useState(3)
  return (
    <div style={{ width: 200 }}>
      <TimeFieldStepper
        onStep={(direction) => setCount(count + direction)}
        isUpDisabled={count === 3}
        showUpDisabledMessage
        upDisabledMessage="At most 3"
        isDownDisabled={count === 1}
        showDownDisabledMessage
        downDisabledMessage="At least 1"
      >
        <output>{count}</output>
      </TimeFieldStepper>
    </div>
  )
}

/**
 * The props are spread first, so the state wins over the initial value. Text that is still
 * incomplete is stored and printed too.
 */
function Held(props: TimePickerProps) {
  const [value, setValue] = useState(props.value)
  return (
    <div style={{ width: 180 }}>
      <TimePicker {...props} value={value} onChange={setValue} />
      <output>{value}</output>
    </div>
  )
}
