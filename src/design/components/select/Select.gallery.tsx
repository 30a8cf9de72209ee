/*
 * Sample scenes for both selects, which the tests also use. Each scene plays the owner: it holds
 * the state that the select reports to and prints it in an `output` element, where a test can read
 * it.
 */
import { useState } from 'react'
import type { TreeItem } from '../tree/treeItem'
import { PriorNextTreeSelect } from './PriorNextTreeSelect'
import { Select } from './Select'

const toOption = (address: string) => ({ value: address, label: address })

export function Creatable() {
  const [addresses, setAddresses] = useState(['north.example.com', 'south.example.com'])
  const [address, setAddress] = useState<string>()
  // Derived from the state, so a created address is offered by all four selects.
  const options = addresses.map(toOption)
  return (
    <div className="gallery-column">
      <Select
        name="address"
        label="Unit address"
        searchable
        options={options}
        value={address ? toOption(address) : null}
        onChange={(option) => setAddress(option?.value)}
        onCreateOption={(text) => {
          // Select neither stores the new option nor chooses it, so the owner has to do both.
          setAddresses([...addresses, text])
          setAddress(text)
        }}
      />
      <output>Address: {address}</output>
      <Select
        label="Small, fixed choices"
        size="small"
        options={options}
        defaultValue={options[0]}
      />
      <Select label="Disabled" disabled options={options} defaultValue={options[0]} />
      <Select label="Read-only" readOnly options={options} defaultValue={options[0]} />
    </div>
  )
}

/**
 * A constant outside the component: reporting a selection renders the scene again, and an inline
 * object would then be new and undo that selection.
 */
const frozen = { id: 'frozen', name: 'Frozen food island by the check-outs' }

const DEVICES: TreeItem[] = [
  { id: 'lighting', name: 'Lighting' },
  { id: 'pack', name: 'Pack', items: [{ id: 'dairy', name: 'Dairy' }, frozen] },
]

export function PriorAndNext() {
  // Stays undefined until the first step or choice, since the preselection is not reported.
  const [reported, setReported] = useState<TreeItem>()
  return (
    <div className="gallery-column" style={{ height: 240 }}>
      <PriorNextTreeSelect
        label="Equipment"
        data={DEVICES}
        preselectedItem={frozen}
        onSelectItem={setReported}
        closeOnSelect
        customStyles={{
          wrapper: { width: 250, height: 60 },
          main: { bg: '#484848', color: '#FFFFFF' },
          arrows: { color: '#BFBEBE' },
        }}
      />
      <output>Reported: {reported?.id}</output>
    </div>
  )
}
