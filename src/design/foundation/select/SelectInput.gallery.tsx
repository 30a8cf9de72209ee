import { useState } from 'react'
import { Button } from '../buttons/Button'
import { ICON } from '../icons/glyphs'
import { Icon } from '../icons/Icon'
import { InputAddon } from '../inputs/InputAddon'
import { Modal } from '../modal/Modal'
import { SelectInput } from './SelectInput'
import type { SelectOption } from './selectTypes'

const LEVELS: SelectOption<number>[] = [
  { value: 0, label: 'Log only' },
  { value: 1, label: 'Normal' },
  { value: 2, label: 'Severe', isDisabled: true },
  { value: 3, label: 'Critical', renderLabel: () => <i>Critical, with a call-out</i> },
]

export function States() {
  const [level, setLevel] = useState<SelectOption<number> | null>(null)
  const bell = (position: 'start' | 'end') => (
    <InputAddon position={position}>
      <Icon glyph={ICON.BELL} />
    </InputAddon>
  )
  return (
    <div className="gallery-column">
      <SelectInput
        name="level"
        testId="level"
        label="Alarm level"
        options={LEVELS}
        value={level}
        onChange={setLevel}
        searchable
        clearable
      />
      <SelectInput label="Small" size="small" options={LEVELS} defaultValue={LEVELS[1]} />
      <SelectInput aria-label="Without a label" options={LEVELS} defaultValue={LEVELS[1]} />
      <SelectInput
        label="With addons"
        options={LEVELS}
        defaultValue={LEVELS[0]}
        startInputAddon={bell('start')}
        endInputAddon={bell('end')}
      />
      <SelectInput
        label="Several"
        testId="several"
        isMulti
        clearable
        options={LEVELS}
        defaultValue={LEVELS.slice(0, 1)}
      />
      <SelectInput label="In error" options={LEVELS} error={{ errorMessage: 'Choose a level.' }} />
      <SelectInput
        label="Disabled"
        testId="disabled"
        options={LEVELS}
        defaultValue={LEVELS[1]}
        disabled
      />
      <SelectInput
        label="Read-only"
        testId="readOnly"
        options={LEVELS}
        defaultValue={LEVELS[1]}
        readOnly
      />
    </div>
  )
}

export function InsideDialog() {
  const [isOpen, setIsOpen] = useState(false)
  return (
    <>
      <Button variant="secondary" onClick={() => setIsOpen(true)}>
        Edit alarm
      </Button>
      <Modal
        isOpen={isOpen}
        onClose={() => setIsOpen(false)}
        header={<Modal.Header title="Door open" />}
      >
        <SelectInput label="Level" testId="inDialog" options={LEVELS} />
      </Modal>
    </>
  )
}

export function OpenAtFirst() {
  return (
    <div className="gallery-column" style={{ height: 240 }}>
      <SelectInput label="Open" options={LEVELS} defaultValue={LEVELS[1]} defaultOpen />
    </div>
  )
}
