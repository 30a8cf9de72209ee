/*
 * Checks how clicks, keys, reordering and animation behave in a rendered list. The gallery's log
 * serves as the record of events, so a single comparison proves both which handlers ran and in
 * what order.
 */
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { List } from './List'
import { ActionsAndSubItems, CompactAndAnimated } from './List.gallery'

const events = () => page.getByRole('status').element().textContent
/**
 * The test id marks the row alone, with the sub-items outside it, so "Meat" finds the sub-item and
 * not also its parent.
 */
const row = (name: string) => page.getByTestId('listItem').filter({ hasText: name })

test('buttons keep their click from the row; a sub-item’s reaches the item after its own', async () => {
  await render(<ActionsAndSubItems />)
  await row('Pack A').getByText('Edit').click()
  await row('Pack A').getByTestId('chevron').click()
  await row('Meat').click()
  // The click on "Meat" accounts for the last two entries, the sub-item's first. Four entries are
  // all that the log holds.
  expect(events()).toBe('edit Pack A, expanded, Meat, Pack A')
  expect(row('Lighting').getByTestId('chevron').query()).toBeNull()
})

test('the keyboard chooses, expands and collapses a row', async () => {
  await render(<ActionsAndSubItems />)
  // The first tab reaches the row and Enter chooses it; two more tabs pass "Edit" and stop at the
  // chevron, which the last two Enters open and close.
  await userEvent.keyboard('{Tab}{Enter}{Tab}{Tab}{Enter}{Enter}')
  expect(events()).toBe('Pack A, expanded, collapsed')
  expect(row('Meat').query()).toBeNull()
})

test('an item keeps its state when the list is reordered', async () => {
  const list = (names: string[]) => (
    <List
      dataSource={names}
      itemKey={(name) => name}
      renderItem={(name) => <List.Item subItems={`under ${name}`}>{name}</List.Item>}
    />
  )
  const { rerender } = await render(list(['first', 'second']))
  await row('first').getByTestId('chevron').click()
  // The expansion lives inside the item, so it survives only if the key moves the same instance to
  // its new place.
  await rerender(list(['second', 'first']))
  await expect.element(page.getByText('under first')).toBeVisible()
})

test('animated items enter one after another, and compact rows are lower', async () => {
  const { container } = await render(<CompactAndAnimated />)
  const opacities = () =>
    Array.from(container.querySelectorAll<HTMLElement>('.list-wrapper > div'), ({ style }) =>
      Number(style.opacity),
    )
  // The end state alone could not show a staggered entrance, so the observer notes whether the
  // first item was ever more opaque than the last.
  let isFirstEverAhead = false
  const observer = new MutationObserver(() => {
    const [first = 0, , last = 0] = opacities()
    isFirstEverAhead ||= first > last
  })
  // Must watch before the button is clicked. It observes the container, which outlives the list
  // that the click replaces.
  observer.observe(container, { subtree: true, attributes: true })
  await page.getByRole('button', { name: 'Enter again' }).click()
  await expect.poll(opacities).toEqual([1, 1, 1])
  observer.disconnect()
  expect([isFirstEverAhead, row('Pack A').element().clientHeight]).toEqual([true, 64])
})
