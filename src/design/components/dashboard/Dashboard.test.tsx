/*
 * Drives the gallery's dashboards in a browser with mouse and finger gestures, then checks both
 * what is drawn and what the widgets listener last heard. Most tests start from `renderDashboard`,
 * which waits for the grid to come to rest. Reports arrive after React's effects, so many checks
 * poll instead of reading once.
 */
import { StrictMode } from 'react'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render, renderHook } from 'vitest-browser-react'
import { dragFinger, dragMouse } from '../../../../testing/dragMouse'
import { Dashboard } from './Dashboard'
import { Arrangeable, FixedRowsWithoutCompaction } from './Dashboard.gallery'
import { DashboardProvider, useDashboard, type WidgetsListener } from './DashboardProvider'

const tile = (id: string) => page.getByTestId(`tile-${id}`)
/**
 * Measured anew at each call, because tiles move between the steps of a test.
 */
const boxOf = (id: string) => tile(id).element().getBoundingClientRect()
const press = (id: string, name: string) => tile(id).getByRole('button', { name }).click()

/**
 * Gestures aim at measured boxes, so the running animations must end first. `stored` looks up the
 * last report when it is called, which lets a poll see later ones; with no report or no list it
 * gives an empty object.
 */
async function renderDashboard() {
  const onChange = vi.fn<WidgetsListener>()
  await render(<Arrangeable onWidgetsChanged={onChange} />, { wrapper: StrictMode })
  await expect.element(tile('bare')).toBeVisible()
  await expect.poll(() => document.getAnimations().length).toBe(0)
  const stored = () =>
    Object.fromEntries(onChange.mock.lastCall?.[0]?.map(({ id, layout }) => [id, layout]) ?? [])
  return { onChange, stored }
}

test('the end of a drag or a resize is written back', async () => {
  const { stored } = await renderDashboard()
  // Twelve columns in 1280 px are about 106 px apart, so 220 px is two columns: `x` goes from 8 to
  // 10, the last place where a width of 2 fits.
  await dragMouse(
    tile('bare').element(),
    [50, 80],
    [
      [10, 0],
      [20, 0],
      [220, 0],
    ],
  )
  await expect.poll(() => stored().bare).toEqual({ x: 10, y: 0, w: 2, h: 1, isResizable: true })

  const { width, height } = boxOf('alarms')
  // Takes hold 8 px inside the corner, on the 20 px resize handle. About 105 px left is one column
  // less, and 160 px down is one row of 150 and its gap of 10, so 4 by 1 becomes 3 by 2.
  await dragMouse(
    tile('alarms').element(),
    [width - 8, height - 8],
    [
      [-10, 10],
      [-105, 160],
    ],
  )
  await expect.poll(() => stored().alarms).toMatchObject({ x: 0, y: 0, w: 3, h: 2 })
  // Two rows and their gap are 310 px, less the 50 px header. The bare tile below has no header
  // and keeps its full 150.
  await expect.poll(() => page.getByTestId('content-alarms').element().clientHeight).toBe(260)
  expect(page.getByTestId('content-bare').element().clientHeight).toBe(150)
})

test('a narrow window, and a click or a slip in it, rearrange nothing that is stored', async () => {
  const { onChange } = await renderDashboard()
  // Drops the reports of the first rendering, so that the last check counts only what follows.
  onChange.mockClear()
  await page.viewport(600, 800)
  await expect.poll(() => boxOf('cases').top >= boxOf('alarms').bottom).toBe(true)
  await page.getByTestId('content-alarms').click()
  // Five pixels are far less than a column, so the widget ends in the place where it began and
  // `writeBack` returns early.
  await dragMouse(
    tile('alarms').element(),
    [50, 80],
    [
      [4, 0],
      [5, 0],
    ],
  )
  // Back on one row in the wide window, the tiles show that the stacking was only derived.
  await page.viewport(1280, 800)
  await expect.poll(() => boxOf('cases').top - boxOf('alarms').top).toBe(0)
  expect(onChange).not.toHaveBeenCalled()
})

test('a finger scrolls the page from a tile’s content, and moves the tile by its header', async () => {
  await page.viewport(400, 800)
  const { onChange, stored } = await renderDashboard()
  onChange.mockClear()
  const swipeUp = (id: string, y: number) =>
    dragFinger(
      tile(id).element(),
      [100, y],
      [20, 40, 100, 180].map((distance) => [0, -distance]),
    )
  const scroller = page.getByTestId('dashboard').element().parentElement
  // 250 px down is below the 50 px grip, so the touch turns dragging off and the page scrolls. The
  // later swipe at 25 px starts within the grip.
  await swipeUp('cases', 250)
  expect(onChange).not.toHaveBeenCalled()
  await expect.poll(() => scroller?.scrollTop).toBeGreaterThan(0)

  scroller?.scrollTo(0, 0)
  await swipeUp('cases', 25)
  // `cases` starts with `y` 0 as well, but the listener was cleared, so this stays undefined until
  // the drag itself is reported.
  await expect.poll(() => stored().cases?.y).toBe(0)
})

test('a locked tile does not move', async () => {
  const { stored } = await renderDashboard()
  await press('alarms', 'Lock')
  // The same gesture would carry an unlocked tile about four columns to the right.
  await dragMouse(
    tile('alarms').element(),
    [50, 80],
    [
      [10, 0],
      [20, 0],
      [420, 0],
    ],
  )
  expect(stored().alarms).toMatchObject({ x: 0, static: true })
  await press('alarms', 'Unlock')
  expect(stored().alarms).toMatchObject({ static: false, isResizable: true })
})

test('a removed tile comes back with one undo', async () => {
  const { stored } = await renderDashboard()
  const undo = page.getByRole('button', { name: 'Undo removal' })
  await press('alarms', 'Remove')
  await expect.element(tile('alarms')).not.toBeInTheDocument()
  await undo.click()
  // Disabled means an empty undo stack, so the one click on Remove stored one widget, even under
  // `StrictMode`.
  await expect.element(undo).toBeDisabled()
  expect(Object.keys(stored())).toEqual(['cases', 'bare', 'alarms'])
})

test('a maximised tile alone fills the area, and the grid returns as it was', async () => {
  const { stored } = await renderDashboard()
  const before = stored()
  await press('cases', 'Maximise')
  // The 500 px are the height of the gallery's box, which the maximised tile fills in place of the
  // grid.
  await expect.element(page.getByText('1280 by 500 px')).toBeVisible()
  await expect.element(tile('alarms')).not.toBeInTheDocument()
  await press('cases', 'Restore')
  await expect.element(tile('alarms')).toBeVisible()
  expect(stored()).toEqual(before)
})

test('fixed rows share the height, and without compaction no tile covers another', async () => {
  await page.viewport(400, 800)
  await render(<FixedRowsWithoutCompaction />)
  await expect.poll(() => boxOf('alarms').height).toBe(80)
  // Both widgets are stored at `y` 0, so in four columns they would overlap. `gapKeeper` puts the
  // second below the first, one row gap away.
  await expect.poll(() => boxOf('cases').top - boxOf('alarms').bottom).toBe(10)
})

test('the spinner stands for no list, not for an empty one', async () => {
  const onChange = vi.fn<WidgetsListener>()
  const { rerender } = await render(<Dashboard onWidgetsChanged={onChange} />)
  await expect.element(page.getByTestId('spinner-wrapper')).toBeVisible()
  await rerender(<Dashboard onWidgetsChanged={onChange} widgets={[]} />)
  await expect.element(page.getByTestId('spinner-wrapper')).not.toBeInTheDocument()
  // Each entry is one call's arguments: the provider's initial empty list, then the missing list,
  // then the empty one supplied.
  expect(onChange.mock.calls).toEqual([[[]], [undefined], [[]]])
})

test('a refused action fails for its sender and leaves the state', async () => {
  const { result } = await renderHook(() => useDashboard(), { wrapper: DashboardProvider })
  const [state, dispatch] = result.current
  // The reducer throws before the provider stores anything, so the sender gets the error and the
  // state stays the same object.
  expect(() => dispatch({ type: 'LOCK_LAYOUT', payload: { id: 'x' } })).toThrow('with id x')
  expect(result.current[0]).toBe(state)
})
