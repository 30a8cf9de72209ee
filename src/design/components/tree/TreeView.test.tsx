/*
 * Drives the gallery's trees in a browser by pointer and keyboard and checks what a user would
 * notice: rows, focus, ticks and the text of the output element. Locators such as row and box are
 * looked up afresh at each use, whereas shownRows reads the page at the instant it is called, so
 * the drag test polls it. Several tests rely on TreeView opening the first top-level item at the
 * start.
 */
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { TreeView } from './TreeView'
import {
  CheckBoxes,
  DragAndDrop,
  KindsOfRows,
  RowTemplate,
  Selecting,
  Table,
} from './TreeView.gallery'

const status = page.getByRole('status')
const row = (name: string) => page.getByRole('button', { name })
const box = (name: string) => page.getByRole('checkbox', { name })
/**
 * Nested rows of a closed item are not drawn, so this lists just the rows that are open to view,
 * in document order.
 */
const shownRows = () =>
  Array.from(document.querySelectorAll('[data-component=TreeViewItem]'), (row) =>
    row.textContent.trim(),
  ).join(', ')

test('the toggle opens without selecting, the label selects without opening', async () => {
  await render(<Selecting />)
  await row('Frozen').getByTestId('icon').click()
  expect(shownRows()).toBe('Pack, Dairy, Frozen, Ice cream, Lighting, Meters')
  await expect.element(status).toHaveTextContent('nothing')
  await page.getByText('Frozen').click()
  await expect.element(status).toHaveTextContent('Frozen')
  await expect.element(row('Frozen')).toHaveStyle({ fontWeight: '700' })
  await expect.element(row('Ice cream')).toBeVisible()
})

test('arrow keys browse the tree and stop at its ends', async () => {
  await render(<Selecting />)
  // Tab lands on Pack and Up stays there, two Downs reach Frozen, Right opens it, and one more
  // Down and Enter select Ice cream.
  await userEvent.keyboard('{Tab}{ArrowUp}{ArrowDown}{ArrowDown}{ArrowRight}{ArrowDown}{Enter}')
  await expect.element(status).toHaveTextContent('Ice cream')
  // Up returns to Frozen, Left closes it, two Downs pass Lighting and reach Meters, the third has
  // nowhere to go, and the space selects.
  await userEvent.keyboard('{ArrowUp}{ArrowLeft}{ArrowDown}{ArrowDown}{ArrowDown} ')
  await expect.element(status).toHaveTextContent('Meters')
  await expect.element(row('Ice cream')).not.toBeInTheDocument()
})

test('an owner of the open list is told once, and decides', async () => {
  const onChange = vi.fn()
  const data = [{ id: 1, name: 'Pack', items: [{ id: 2, name: 'Dairy' }] }]
  // The mock passes no new list back, so openSections stays [7]. Both actions therefore report 7
  // plus the row's own id 1, and Pack stays closed.
  await render(<TreeView data={data} openSections={[7]} onOpenSectionChange={onChange} />)
  await page.getByTestId('icon').click()
  await userEvent.keyboard('{Enter}')
  expect(onChange.mock.calls).toEqual([[[7, 1]], [[7, 1]]])
  expect(shownRows()).toBe('Pack')
})

test('check boxes act on subtrees and show what the descendants are', async () => {
  await render(<CheckBoxes />)
  await box('Dairy').click()
  await expect.element(box('Pack')).toBePartiallyChecked()
  await box('Frozen').click()
  await expect.element(box('Pack')).toBeChecked()
  // Until now Pack's tick came from its descendants alone; this click adds its own id at the end.
  await box('Pack').click()
  await expect.element(status).toHaveTextContent('Checked: dairy ice frozen pack')
  await box('Dairy').click()
  await box('Frozen').click()
  // Only its own id is left, so the click unchecks it, and no tick may appear.
  await box('Pack').click()
  await expect.element(status).toHaveTextContent('nothing')
  await expect.element(box('Pack')).not.toBeChecked()
  // The focus is still on Pack's box. From an empty list the ids come in tree order with Pack
  // last, no longer in the order of the clicks.
  await userEvent.keyboard(' ')
  await expect.element(status).toHaveTextContent('Checked: dairy frozen ice pack')
})

test('dragging reorders across levels, but never into the dragged item', async () => {
  await render(<DragAndDrop />)
  const drag = (name: string, target: string, y: number) =>
    userEvent.dragAndDrop(row(name), row(target), { targetPosition: { x: 200, y } })
  // A drop 36 pixels down the target lands after it, and the later one at 3 pixels lands before
  // it.
  await drag('Meters', 'Dairy', 36)
  await expect.poll(shownRows).toBe('Pack, Dairy, Meters, Frozen, Lighting')
  // Frozen lies inside Pack, so the drag is counted but moves nothing.
  await drag('Pack', 'Frozen', 36)
  await expect.element(status).toHaveTextContent('Drags: 2, moves: 1')
  await drag('Dairy', 'Pack', 3)
  await expect.poll(shownRows).toBe('Dairy, Pack, Meters, Frozen, Lighting')
  expect(document.getElementById('placeholder')).toBeNull()
})

test('a text input in a row keeps its keys, except Up and Down', async () => {
  await render(<KindsOfRows />)
  await page.getByRole('textbox').click()
  // In the field the space and Left edit the text, giving "a bc", while Up leaves for the row
  // above.
  await userEvent.keyboard('a c{ArrowLeft}b{ArrowUp}')
  await expect.element(page.getByRole('textbox')).toHaveValue('a bc')
  await expect.element(row('Sales floor')).toHaveFocus()
  await page.getByText('Spare').hover()
  await expect.element(page.getByRole('tooltip')).toHaveTextContent('Nothing is connected')
  await expect.element(page.getByText('No Data')).toBeVisible()
})

test('a template opens and selects its nested rows through the options', async () => {
  await render(<RowTemplate />)
  // With disableLabelSelection one click on the label both selects and opens.
  await row('Frozen').click()
  await expect.element(row('Frozen')).toHaveAttribute('aria-current', 'true')
  expect(shownRows()).toBe('Pack (2), Dairy, Frozen (1), Ice cream, Lighting, Meters')
  await userEvent.keyboard('{ArrowLeft}')
  expect(shownRows()).toBe('Pack (2), Dairy, Frozen (1), Lighting, Meters')
})

test("a table's values stand under their headings", async () => {
  await render(<Table />)
  const left = (element: Element) => element.getBoundingClientRect().left
  for (const [title, value] of Object.entries({ Address: '12', Model: 'PC 550' })) {
    // Left edges are compared, so a heading and a value of unequal length can still line up.
    const offset =
      left(page.getByText(value).element()) - left(page.getByTestId(`${title}-packs`).element())
    expect(Math.abs(offset)).toBeLessThan(8)
  }
  await expect.element(page.getByText('unused')).not.toBeInTheDocument()
})
