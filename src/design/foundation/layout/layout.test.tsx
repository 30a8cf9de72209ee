/*
 * Checks the layout parts in a real browser, mostly through the gallery's components. The tests
 * set the window's size or send events, then read boxes and printed text. Most chosen widths lie
 * on a breakpoint or one pixel beside it, where an off-by-one would show.
 */
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ClicksOutside, Grid, Menu, ScreenSize } from './Layout.gallery'
import { type Measurement, ResizeDetector } from './ResizeDetector'

const boxOf = (testId: string) => page.getByTestId(testId).element().getBoundingClientRect()

// Shares of the row's width. At 767 px `growing` shares its line with `narrowOnly`, at 768 px it
// has the line alone, and at 992 px it stands beside `half`.
test.each([
  { width: 767, half: 1, growing: 0.5, isNarrow: true },
  { width: 768, half: 1, growing: 1, isNarrow: false },
  { width: 992, half: 0.5, growing: 0.5, isNarrow: false },
])('grid columns in a window of $width px', async ({ width, half, growing, isNarrow }) => {
  await page.viewport(width, 800)
  await render(<Grid />)
  const row = boxOf('row')
  expect(boxOf('half').width / row.width).toBeCloseTo(half)
  expect(boxOf('growing').width / row.width).toBeCloseTo(growing)
  // The hidden column is still found in the page, with a box 0 px wide.
  expect(boxOf('narrowOnly').width > 0).toBe(isNarrow)
  // Compared to within half a pixel.
  expect(boxOf('offset').right).toBeCloseTo(row.right - 4, 0)
})

test('only clicks outside are reported, a tap once, and the mouse goes on to count', async () => {
  await render(
    <>
      <ClicksOutside />
      <p>Elsewhere</p>
    </>,
  )
  const elsewhere = page.getByText('Elsewhere')
  // A click inside comes first: if it counted, the next one would make 2, not 1.
  await page.getByText('Clicks outside').click()
  await elsewhere.click()
  await expect.element(page.getByText('Clicks outside: 1')).toBeVisible()

  // The touch raises the count to 2. The real click right after it passes for the echo of the same
  // tap and must not make it 3.
  const touch = new Event('touchend', { bubbles: true })
  elsewhere.element().dispatchEvent(touch)
  await elsewhere.click()
  await expect.element(page.getByText('Clicks outside: 2')).toBeVisible()

  const later = new Event('click', { bubbles: true })
  // The event's own stamp is read-only, so a property is laid over it. `touchEchoes` takes less
  // than 1000 ms for an echo; at 1000 ms the click counts again, without the test having to wait.
  Object.defineProperty(later, 'timeStamp', { value: touch.timeStamp + 1000 })
  elsewhere.element().dispatchEvent(later)
  await expect.element(page.getByText('Clicks outside: 3')).toBeVisible()
})

test('the detector draws once for each size of its parent', async () => {
  const draw = vi.fn(({ width, height }: Measurement) => `${width} by ${height}`)
  await render(
    <div data-testid="measured" style={{ width: 300, height: 80 }}>
      <ResizeDetector>{draw}</ResizeDetector>
    </div>,
  )
  // Lets some frames pass.
  await page.getByText('300 by 80').hover()
  page.getByTestId('measured').element().style.width = '420px'
  await expect.element(page.getByText('420 by 80')).toBeVisible()
  // Once for 300 px and once for 420 px. The observer's opening report of a known size must add no
  // third drawing.
  expect(draw).toHaveBeenCalledTimes(2)
})

// With a height of 800 px, 768 is portrait and 992 landscape.
test.each([
  [768, '768 px, sm, portrait, at most sm'],
  [992, '992 px, sm, landscape, above sm'],
  [993, '993 px, md, landscape, above sm'],
])('the screen size settles at %i px', async (width, text) => {
  // Drawn before the window changes, so that the hook has to hear the resize and settle.
  await render(<ScreenSize />)
  await page.viewport(width, 800)
  await expect.element(page.getByText(text)).toBeVisible()
})

test('a menu item without a target answers the keyboard', async () => {
  await render(<Menu />)
  await userEvent.keyboard('{Tab}{Tab}{Enter}')
  await expect.element(page.getByText('Chosen: delete')).toBeVisible()
})
