/*
 * Drives `ScrollMenu` and `Tabs` in a real browser with clicks, drags, keys and window sizes. Most
 * tests draw `Paged` or `Days`, act on it, then read the position from the inner wrapper's
 * transform and the calls from mocks. The expected numbers follow from the widths of items and
 * frame, so changing the samples changes them too.
 */
import { createRef } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { dragMouse } from '../../../../testing/dragMouse'
import { ScrollMenu, type ScrollMenuHandle } from './ScrollMenu'
import { Paged } from './ScrollMenu.gallery'
import { Tab } from './Tab'
import { Tabs } from './Tabs'

const find = (selector: string) => document.querySelector(selector) as HTMLElement
const arrow = (side: 'first' | 'last') => find(`.scroll-menu-arrow:${side}-child`)
const isDisabled = (side: 'first' | 'last') => arrow(side).matches('.scroll-menu-arrow--disabled')
/**
 * `e` is the horizontal translation of the matrix; a negative number means the strip has moved
 * left.
 */
const shift = () => Math.round(new DOMMatrix(find('.menu-wrapper--inner').style.transform).e)

/** The first move after a press only tells the strip where the pointer is. */
function drag(path: number[], msPerMove?: number) {
  // Each step is put 1 px to the left, the leading 0 included, so the first move goes to -1 and
  // the strip then travels exactly the distance in `path`.
  const area = find('.menu-wrapper--inner').parentElement as HTMLElement
  return dragMouse(
    area,
    [251, 25],
    [0, ...path].map((x) => [x - 1, 0]),
    msPerMove,
  )
}

test('the arrows page through the strip, report each rest and know the ends', async () => {
  const onUpdate = vi.fn()
  await render(<Paged onUpdate={onUpdate} />)
  expect([isDisabled('first'), isDisabled('last')]).toEqual([true, false])
  for (let clicks = 0; clicks < 4; clicks++) await userEvent.click(arrow('last'))
  expect([isDisabled('first'), isDisabled('last')]).toEqual([false, true])
  await userEvent.click(arrow('first'))
  // The third click stops at -700, the end of 1000 px in a 300 px frame. The fourth changes
  // nothing and so reports nothing; the last entry belongs to the click back.
  expect(onUpdate.mock.calls.map(([{ translate }]) => translate)).toEqual([-300, -600, -700, -300])
})

test('a centred strip centres what a step or a drag brings into view', async () => {
  await render(<Paged width={350} alignCenter transition={0} />)
  await userEvent.click(arrow('last'))
  // The frame then shows 275 to 625, which holds items 3 to 5 (300 to 600) with 25 px to spare on
  // each side.
  expect(shift()).toBe(-275)
  await drag([400])
  // The drag alone would end at 125. The strip settles at 25 instead, so that the first three
  // items stand in the middle of the 350 px.
  expect(shift()).toBe(25)
})

// What counts is the way travelled, not the distance from the start: 3 px there and back make 6
// and select nothing, while 5 px still pass as a click.
test.each([
  ['5 px', [-5], false, 1],
  ['3 px there and back', [-3, 0], false, 0],
  ['40 px with clickWhenDrag', [-40], true, 1],
])('the click that ends a drag of %s', async (_, path, clickWhenDrag, selections) => {
  const [onSelect, onClick] = [vi.fn(), vi.fn()]
  // The item puts `onClick` on no element, so the calls counted below can only come from the menu.
  // They come without arguments, even where nothing is selected.
  const Item = (_: { onClick: () => void }) => <div style={{ width: 100, height: 50 }} />
  const data = [...'abcde'].map((key) => <Item key={key} onClick={onClick} />)
  await render(<Paged {...{ data, onSelect, clickWhenDrag }} />)
  await drag(path)
  expect(onClick.mock.calls).toEqual([[]])
  expect(onSelect).toHaveBeenCalledTimes(selections)
  expect(document.querySelectorAll('.menu-item-wrapper.active')).toHaveLength(selections)
})

// The drag itself covers 90 px; the quick one glides 60 px further. An expected shift of 0 also
// means that no update is reported.
test.each([
  ['glides on after a quick drag', { inertiaScrolling: true }, 50, -150],
  ['stays after a slow drag', { inertiaScrolling: true }, 200, -90],
  ['stays without inertia', {}, 50, -90],
  ['does not move with dragging off', { dragging: false }, 50, 0],
])('the strip %s', async (_, settings, msPerMove, expected) => {
  const onUpdate = vi.fn()
  await render(<Paged {...settings} onUpdate={onUpdate} />)
  await drag([-30, -60, -90], msPerMove)
  expect(shift()).toBe(expected)
  expect(onUpdate).toHaveBeenCalledTimes(expected ? 1 : 0)
})

test('the owner moves the strip by selected, translate and scrollTo', async () => {
  const ref = createRef<ScrollMenuHandle>()
  const { rerender } = await render(<Paged scrollToSelected selected="Case 4" />)
  expect(shift()).toBe(-400)
  await rerender(<Paged scrollToSelected selected="Case 8" />)
  // `Case 8` begins at 800, but the strip ends at 700.
  expect(shift()).toBe(-700)
  await rerender(<Paged ref={ref} translate={-50} />)
  expect(shift()).toBe(-50)
  ref.current?.scrollTo('Case 2')
  await expect.poll(shift).toBe(-200)
})

test('a window that becomes wide enough shows all items and needs no arrows', async () => {
  await page.viewport(400, 800)
  // Eight items of 100 px overflow a window of 400 px and just fit into one of 800. The old shift
  // of -150 must then go.
  const data = [...'abcdefgh'].map((key) => <Wide key={key} />)
  await render(
    <ScrollMenu
      data={data}
      alignCenter={false}
      translate={-150}
      hideArrows
      arrowLeft="<"
      arrowRight=">"
    />,
  )
  await page.viewport(800, 800)
  await expect
    .poll(() => [shift(), isDisabled('first'), isDisabled('last')], { timeout: 5000 })
    .toEqual([0, true, true])
})

// `translate` stays the same in both drawings, so the return to 0 has to come from the shorter
// data: one item of 100 px fits the frame.
test('fewer items do not stay hidden behind the old shift', async () => {
  const { rerender } = await render(<Paged translate={-600} />)
  await rerender(<Paged translate={-600} data={[<Wide key="only" />]} />)
  expect(shift()).toBe(0)
})

function Wide() {
  return <div style={{ width: 100 }} />
}

/**
 * The `false` child checks that only real tabs are counted: `Sat` must still be 5.
 */
function Days({ value, onChange }: { value?: unknown; onChange?: (value: unknown) => void }) {
  return (
    <div style={{ width: 300 }}>
      <Tabs value={value} onChange={onChange}>
        {false}
        {['Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'].map((day) => (
          <Tab key={day} tab={day} disabled={day === 'Tue'} styles={{ a: { width: 68 } }} />
        ))}
      </Tabs>
    </div>
  )
}

const activeTabs = () =>
  page
    .getByRole('tab', { selected: true })
    .elements()
    .map((tab) => tab.textContent)

test('tabs count from 0, match the value by type, and the owner’s value moves nothing', async () => {
  const onChange = vi.fn()
  const { rerender } = await render(<Days value={5} onChange={onChange} />)
  // `Sat` is active although it lies out of view, and the strip stays at 0.
  expect([activeTabs(), shift()]).toEqual([['Sat'], 0])
  // `force` skips the wait for a clickable element, which a disabled tab would never end.
  await page.getByText('Tue').click({ force: true })
  // At the very edge, where the left arrow lies while there is something to go back to.
  await page.getByRole('tab', { name: 'Mon' }).click({ position: { x: 5, y: 25 } })
  // Only `Mon` reports, with its position 0; the click on the disabled `Tue` leaves no call.
  expect(onChange.mock.calls).toEqual([[0]])
  await rerender(<Days value="5" />)
  expect(activeTabs()).toEqual([])
})

test('a drag changes no tab, and the next drawing brings the clicked tab back', async () => {
  const onChange = vi.fn()
  const { rerender } = await render(<Days onChange={onChange} />)
  await page.getByText('Mon').click()
  await drag([-200])
  // The single call is from the click on `Mon`; the drag has moved the strip but added none.
  expect([shift(), onChange.mock.calls]).toEqual([-200, [[0]]])
  await rerender(<Days onChange={onChange} />)
  expect(shift()).toBe(0)
})

test('the keyboard reaches and chooses a tab that lies out of view', async () => {
  const onChange = vi.fn()
  await render(<Days onChange={onChange} />)
  // The fifth press of Tab lands on `Fri`, position 4, and the strip must have followed the focus
  // there.
  await userEvent.keyboard('{Tab}{Tab}{Tab}{Tab}{Tab}{Enter}')
  expect([shift(), onChange.mock.calls]).toEqual([-300, [[4]]])
})
