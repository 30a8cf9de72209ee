/*
 * Puts the dropdown and its menus among other controls and shows several ways to open, fill and
 * close them: through a render function, through a ref from outside, with a button drawn by the
 * caller and with one passed as an element. The examples keep just enough state to make the effect
 * of a click visible.
 */
import { useRef, useState } from 'react'
import { Button } from '../../foundation/buttons/Button'
import { ICON } from '../../foundation/icons/glyphs'
import { Checkbox } from '../../foundation/inputs/Checkbox'
import { TextInput } from '../../foundation/inputs/TextInput'
import { Dropdown, type DropdownHandle } from './Dropdown'
import { DotsDropdownMenu, DropdownMenu } from './DropdownMenu'

/**
 * The `output` at the end of the row repeats the choice, so it can be seen that an item's handler
 * ran.
 */
export function BesideOtherControls() {
  const [chosen, setChosen] = useState('nothing')
  return (
    <div className="gallery-row">
      <div>
        <Dropdown
          label="Export"
          icon={{ glyph: ICON.DOWNLOAD }}
          showCaret
          buttonProps={{ variant: 'secondary' }}
          renderList={({ closeDropdown }) => (
            <>
              {['CSV', 'PDF'].map((format) => (
                <Dropdown.Item
                  key={format}
                  onClick={() => {
                    // The handler stores the choice and then closes the menu through the function
                    // that `renderList` receives; "Cancel" calls that function alone.
                    setChosen(format)
                    closeDropdown()
                  }}
                >
                  As {format}
                </Dropdown.Item>
              ))}
              <Dropdown.Divider />
              <Dropdown.Item onClick={closeDropdown}>Cancel</Dropdown.Item>
            </>
          )}
        />
      </div>
      <Counter />
      <Checkbox aria-label="Include alarms" />
      <TextInput label="File name" size="small" />
      <output>Chosen: {chosen}</output>
    </div>
  )
}

export function Triggers() {
  // Lets the button beside the dropdown open its menu without holding any open flag here.
  const dropdown = useRef<DropdownHandle>(null)
  // One element for two dropdowns; React mounts a separate item in each place it is used.
  const item = <Dropdown.Item>Restart the unit</Dropdown.Item>
  return (
    <div className="gallery-row">
      <Dropdown
        ref={dropdown}
        label="More"
        iconOnly
        icon={{ glyph: ICON.DOTS_HORIZONTAL }}
        portalContainer={document.body}
      >
        {item}
      </Dropdown>
      <Button onClick={() => dropdown.current?.openDropdown()}>Open it from here</Button>
      <Dropdown isDisabled showCaret />
      <Dropdown
        placement="top-end"
        renderButton={({ ref, toggleDropdown }) => (
          <Button variant="tertiary-outlined" elRef={ref} onClick={toggleDropdown}>
            Own button, menu above
          </Button>
        )}
      >
        {item}
      </Dropdown>
    </div>
  )
}

/**
 * `closeOnSelect` is set for the menu of actions and not for the one with checkboxes, where more
 * than one may be ticked. Each level also serves as the id that ties a label to its checkbox, so
 * it has to be unique in the page.
 */
export function Menus() {
  return (
    <div className="gallery-row">
      <DropdownMenu button={<Button variant="secondary">Filter</Button>}>
        {['Critical', 'Severe'].map((level) => (
          <label
            key={level}
            htmlFor={level}
            style={{ display: 'flex', alignItems: 'center', gap: 8, padding: '8px 16px' }}
          >
            <Checkbox id={level} /> {level}
          </label>
        ))}
      </DropdownMenu>
      <DotsDropdownMenu closeOnSelect>
        <Dropdown.Item>Edit</Dropdown.Item>
        <Dropdown.Item>Remove</Dropdown.Item>
      </DotsDropdownMenu>
      <Counter />
    </div>
  )
}

/**
 * The number shows whether a click made beside an open menu also reached this button. Each
 * instance counts for itself.
 */
function Counter() {
  const [count, setCount] = useState(0)
  return <Button onClick={() => setCount(count + 1)}>Clicks: {count}</Button>
}
