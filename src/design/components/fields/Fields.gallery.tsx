import { useState } from 'react'
import { ICON } from '../../foundation/icons/glyphs'
import { PasswordInput } from './PasswordInput'
import { Radio } from './Radio'
import { RadioGroup } from './RadioGroup'
import { SearchInput } from './SearchInput'
import { Toggle } from './Toggle'

export function PasswordAndSearch() {
  return (
    <div className="gallery-column">
      <PasswordInput label="Password" defaultValue="example" />
      <PasswordInput
        label="Small, shown at first"
        size="small"
        type="text"
        defaultValue="example"
      />
      <SearchInput aria-label="Search" placeholder="Search devices" />
      <SearchInput label="Find a user" iconGlyph={ICON.USER} />
    </div>
  )
}

export function Toggles() {
  const [isChecked, setIsChecked] = useState(false)
  const shared = { isChecked, onChange: (_: unknown, isOn: boolean) => setIsChecked(isOn) }
  return (
    <div className="gallery-row">
      <Toggle {...shared} name="sound" renderLabels={(isOn) => (isOn ? 'Sound on' : 'Sound off')} />
      <Toggle {...shared} isLarge labelPlacement="left" renderLabels={() => 'Large'} />
      <Toggle {...shared} isDisabled renderLabels={() => 'Disabled'} />
      <Toggle isChecked aria-label="Held on" />
      <Toggle isChecked isLarge isDisabled aria-label="Disabled and on" />
    </div>
  )
}

export function Radios() {
  const [format, setFormat] = useState('csv')
  return (
    <div className="gallery-column">
      <RadioGroup horizontal selected={format} onChange={({ target }) => setFormat(target.value)}>
        <Radio value="csv" label="CSV" />
        <Radio value="hst" label="HST" isDisabled />
        <Radio value="pdf" label="PDF" />
      </RadioGroup>
      <output>Format: {format}</output>
      <RadioGroup selected="http">
        <Radio value="http" label="HTTP" isDisabled />
        <Radio value="https" label="HTTPS" />
      </RadioGroup>
    </div>
  )
}
