/*
 * Sample fields and checkboxes in their various states, for looking at and for tests to render.
 * Text and number fields stand in a column each, mixing ones whose value is held here with ones
 * that keep their own. The checkboxes are generated from a table of states, once enabled and once
 * disabled.
 */
import { useState } from 'react'
import { ICON } from '../icons/glyphs'
import { Icon } from '../icons/Icon'
import { Checkbox } from './Checkbox'
import { InputAddon } from './InputAddon'
import { InputNumber } from './InputNumber'
import type { NumberValue } from './numberRules'
import { TextInput } from './TextInput'

/**
 * The two addons of the user field differ on purpose: the start one ignores the pointer, so a
 * click on its icon is not caught there, while the end one takes clicks itself.
 */
export function TextFields() {
  // The starting text contains a blank, so the error look is visible at once and goes away when
  // the blank is deleted.
  const [address, setAddress] = useState('store 12')
  const error = address.includes(' ') ? { errorMessage: 'An address has no blanks.' } : undefined
  return (
    <div className="gallery-column">
      <TextInput name="site" label="Site name" />
      <TextInput name="case" label="Case name" size="small" defaultValue="Dairy 1" />
      <TextInput aria-label="Note" placeholder="Without a label" />
      <TextInput
        name="address"
        label="Address"
        value={address}
        error={error}
        onChange={(event) => setAddress(event.target.value)}
      />
      <TextInput
        name="user"
        label="User"
        startInputAddon={
          <InputAddon position="start" isPointerEventsDisabled>
            <Icon glyph={ICON.USER} />
          </InputAddon>
        }
        endInputAddon={
          <InputAddon position="end">
            <Icon glyph={ICON.KEY} />
          </InputAddon>
        }
      />
      <TextInput label="Serial number" defaultValue="0815-4711" disabled />
      <TextInput label="Software" defaultValue="4.2.17" readOnly />
    </div>
  )
}

/**
 * The caret test renders this component and finds the field by its label "Energy", so that label,
 * the starting number and the formatter belong together with its expected text.
 */
export function NumberFields() {
  const [cutOut, setCutOut] = useState<NumberValue>(2)
  // The formatter puts a comma wherever the digits up to the end split into threes: 1234567
  // becomes "1,234,567". `\B` keeps 123456 from getting a comma in front.
  const [energy, setEnergy] = useState<NumberValue>(1234567)
  return (
    <div className="gallery-column">
      <InputNumber
        label="Cut-out, -50 to 50"
        min={-50}
        max={50}
        step={0.5}
        value={cutOut}
        onChange={setCutOut}
      />
      <InputNumber
        label="Energy"
        value={energy}
        onChange={setEnergy}
        formatter={(text) => text.replace(/\B(?=(\d{3})+$)/g, ',')}
      />
      <InputNumber
        label="Pressure"
        size="small"
        precision={2}
        decimalSeparator=","
        defaultValue={1.5}
      />
      <InputNumber label="Node" error={{ errorMessage: 'Enter a node number.' }} />
      <InputNumber label="Compressors" defaultValue={4} isDisabled />
      <InputNumber label="Circuits" defaultValue={12} readOnly />
    </div>
  )
}

/**
 * Each key is used as the visible label, the React key and a part of the id, so the names must be
 * unique.
 */
const CHECKBOX_STATES = {
  Off: {},
  On: { defaultChecked: true },
  Mixed: { indeterminate: true },
  Dashed: { indeterminate: true, dashedIndeterminate: true },
}

export function Checkboxes() {
  // The flag is part of each id, as in "On-false" and "On-true"; otherwise labels in the second
  // row would switch boxes in the first. A click on a mixed box shows a tick, and a second click
  // brings the mixed mark back, since `indeterminate` stays set.
  return [false, true].map((disabled) => (
    <div key={String(disabled)} className="gallery-row" style={{ marginBottom: 12 }}>
      {Object.entries(CHECKBOX_STATES).map(([name, state]) => (
        <label key={name} htmlFor={`${name}-${disabled}`}>
          <Checkbox id={`${name}-${disabled}`} disabled={disabled} {...state} /> {name}
        </label>
      ))}
      <Checkbox.Circle labelText="m" disabled={disabled} />
      <Checkbox.Circle labelText="t" disabled={disabled} defaultChecked />
    </div>
  ))
}
