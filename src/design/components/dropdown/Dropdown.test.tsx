import { expect, test, vi } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { Modal } from '../../foundation/modal/Modal'
import { SelectInput } from '../../foundation/select/SelectInput'
import { Dropdown } from './Dropdown'
import { BesideOtherControls, Menus, Triggers } from './Dropdown.gallery'
import { DropdownMenu } from './DropdownMenu'

const button = page.getByTestId('dropdownButton')
const menu = page.getByTestId('dropdownContent')
const counter = page.getByText('Clicks')

test('a click outside only closes the menu, whatever it lands on', async () => {
  await render(<BesideOtherControls />)
  const [checkbox, textbox] = [page.getByRole('checkbox'), page.getByRole('textbox')]
  for (const control of [button, counter, checkbox, textbox]) {
    await button.click()
    await expect.element(menu).toBeVisible()
    await control.click()
    await expect.element(menu).not.toBeInTheDocument()
  }
  await expect.element(checkbox).not.toBeChecked()
  await expect.element(textbox).not.toHaveFocus()
  await counter.click()
  await expect.element(counter).toHaveTextContent('Clicks: 1')
})

test('the menu hangs under its button and is worked by the keyboard', async () => {
  await render(<BesideOtherControls />)
  await userEvent.keyboard('{Tab}{Enter}')
  const { left, bottom } = button.element().getBoundingClientRect()
  await expect.poll(() => menu.element().getBoundingClientRect().top).toBeCloseTo(bottom, -0.3)
  expect(menu.element().getBoundingClientRect().left).toBeCloseTo(left, 0)
  await userEvent.keyboard('{Tab}{Escape}')
  await expect.element(button).toHaveFocus()
  await userEvent.keyboard('{Enter}{Tab}{Tab}{Enter}')
  await expect.element(page.getByRole('status')).toHaveTextContent('Chosen: PDF')
  await expect.element(menu).not.toBeInTheDocument()
  expect(button.element()).toHaveFocus()
})

test('an owner who ignores outside clicks keeps the menu open and the page deaf', async () => {
  const [onClick, onIsOpenChange] = [vi.fn(), vi.fn()]
  await render(
    <>
      <button type="button" onClick={onClick}>
        Other
      </button>
      <Dropdown openByDefault onClickOutside={() => {}} onIsOpenChange={onIsOpenChange}>
        Entry
      </Dropdown>
    </>,
  )
  await page.getByText('Other').click()
  await expect.element(menu).toBeVisible()
  expect(onClick).not.toHaveBeenCalled()
  expect(onIsOpenChange.mock.calls).toEqual([[true]])
})

test('opened by its owner into a portal, the menu is next in the tab order', async () => {
  await render(<Triggers />)
  await page.getByText('Open it from here').click()
  await userEvent.keyboard('{Tab}')
  await expect.element(page.getByText('Restart the unit')).toHaveFocus()
  expect(menu.element().parentElement?.parentElement).toBe(document.body)
})

test('a DropdownMenu lets the closing click through and keeps its marks', async () => {
  await render(<Menus />)
  const [trigger, box] = [page.getByText('Filter'), page.getByTestId('dropDown-menu-div')]
  await trigger.click()
  await page.getByText('Severe').click()
  await trigger.click()
  await expect.element(box).toBeVisible()
  await counter.click()
  await expect.element(counter).toHaveTextContent('Clicks: 1')
  await expect.element(box).not.toBeVisible()
  await trigger.click()
  await expect.element(page.getByLabelText('Severe')).toBeChecked()
})

test('the dots open a menu that closes on a choice', async () => {
  await render(<Menus />)
  await page.getByText('...').click()
  await page.getByText('Remove').click()
  await expect.element(page.getByText('Remove')).not.toBeVisible()
  expect(page.getByText('...').element()).toHaveFocus()
})

test.each([
  ['Open', Dropdown],
  ['...', DropdownMenu],
])('a small dialog does not cut off the menu under "%s"', async (trigger, Menu) => {
  await render(
    <Modal isOpen>
      <Menu>
        <div style={{ height: 200 }}>Entries</div>
      </Menu>
    </Modal>,
  )
  await page.getByText(trigger).click()
  await expect.element(page.getByText('Entries')).toBeInViewport({ ratio: 0.99 })
})

test.each([
  ['Open', Dropdown],
  ['...', DropdownMenu],
])(
  'on a low screen the menu under "%s" scrolls to its end, and the page stays',
  async (trigger, Menu) => {
    await page.viewport(667, 375)
    const draw = (reads: number) => (
      <div style={{ height: 1000 }}>
        <Menu>
          <div style={{ height: 600 }}>Read {reads} times</div>
          <div>Last</div>
        </Menu>
      </div>
    )
    const { rerender } = await render(draw(1))
    await page.getByText(trigger).click()
    const last = page.getByText('Last')
    await expect.element(last).not.toBeInViewport()
    for (const _turn of [1, 2]) {
      const wheel = { type: 'mouseWheel', x: 30, y: 200, deltaX: 0, deltaY: 1000 } as const
      await cdp().send('Input.dispatchMouseEvent', wheel)
      await expect.element(last).toBeInViewport({ ratio: 0.9 })
    }
    await rerender(draw(2))
    // The menu is measured anew.
    dispatchEvent(new Event('resize'))
    await expect.element(page.getByText('Read 2 times')).toBeInTheDocument()
    await expect.element(last).toBeInViewport({ ratio: 0.9 })
    expect(scrollY).toBe(0)
  },
)

test('a menu that has room does not cut off that of a select in it', async () => {
  await render(
    <Dropdown openByDefault>
      <SelectInput testId="level" label="Level" options={[{ label: 'Severe', value: 1 }]} />
    </Dropdown>,
  )
  await page.getByTestId('level').click()
  await expect.element(page.getByText('Severe')).toBeInViewport({ ratio: 0.9 })
})
