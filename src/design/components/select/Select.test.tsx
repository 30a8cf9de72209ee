/*
 * Browser tests for Select and PriorNextTreeSelect, mostly through the gallery scenes. They act by
 * mouse and keyboard and then read the visible options or the reported state. The cases cover
 * creating an option, stepping, opening and closing the list, and following the preselected item.
 */
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { PriorNextTreeSelect } from './PriorNextTreeSelect'
import { Select } from './Select'
import { Creatable, PriorAndNext } from './Select.gallery'

/**
 * `output` has the implicit role `status`.
 */
const status = page.getByRole('status')
const offered = () =>
  page
    .getByRole('option')
    .elements()
    .map((option) => option.textContent)

test('a new text is offered last for creation, a known one in any case is not', async () => {
  await render(<Creatable />)
  const input = page.getByRole('combobox', { name: 'Unit address' })
  await input.fill('NORTH.example.com')
  // No entry for creation, as the kit compares the typed text with known options regardless of
  // case.
  await expect.poll(offered).toEqual(['north.example.com'])
  await input.fill('north')
  await expect.poll(offered).toEqual(['north.example.com', 'Create "north"'])
  await page.getByRole('option').last().click()
  // The end anchor matters: "north.example.com" would match without it.
  await expect.element(status).toHaveTextContent(/Address: north$/)
})

test('without an owner to create it, a typed text changes nothing', async () => {
  const onChange = vi.fn()
  await render(<Select searchable options={[]} onChange={onChange} />)
  // Enter picks the entry for creation; with no `onCreateOption` given, this must end without a
  // change.
  await userEvent.keyboard('{Tab}east{Enter}')
  await expect.element(page.getByRole('listbox')).not.toBeInTheDocument()
  expect(onChange).not.toHaveBeenCalled()
})

test('the arrows step and close the list, which opens down to the preselected item', async () => {
  await render(<PriorAndNext />)
  // An exact name leaves out the current item's button, whose name also contains the label
  // "Equipment".
  const dairy = page.getByRole('button', { name: 'Dairy', exact: true })
  await page.getByText('Equipment').click()
  await expect.element(dairy).toBeVisible()
  await page.getByTestId('next-arrow').click()
  // The preselected item is the last in display order, so the step wraps to the first.
  await expect.element(status).toHaveTextContent('Reported: lighting')
  await expect.element(dairy).not.toBeInTheDocument()

  // Moves the focus from the arrow back to the current item and opens the list by keyboard. "Pack"
  // is still open, since stepping leaves the sections alone.
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}{Enter}')
  await dairy.click()
  await expect.element(page.getByTitle('Dairy')).toBeVisible()
  await expect.element(dairy).not.toBeInTheDocument()
  await page.getByTestId('prev-arrow').click()
  // Display order is lighting, pack, dairy, frozen, so the parent precedes its first child.
  await expect.element(status).toHaveTextContent('Reported: pack')
})

test('the selection follows the preselected item, and falls back on the first', async () => {
  // Stays the same array for both renders, so the changed preselection alone causes the reset.
  const data = [
    { id: 1, path: 'Pack' },
    { id: 2, path: 'Meters' },
  ]
  const select = (id: number) => (
    <PriorNextTreeSelect data={data} displayKey="path" preselectedItem={{ id }} />
  )
  const screen = await render(select(2))
  await expect.element(page.getByTitle('Meters')).toBeVisible()
  // No item has the id 9, which leads to the fallback.
  await screen.rerender(select(9))
  await expect.element(page.getByTitle('Pack')).toBeVisible()
})
