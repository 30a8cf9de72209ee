import { MemoryRouter } from 'react-router'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { countPressesAsSafari, tap } from '../../../../testing/tap'
import { AppLayout } from './AppLayout'
import { FrameWithSideMenu, PeekingSideMenu } from './AppLayout.gallery'
import { Header } from './Header'

const layer = () => document.querySelector('.sidebar') as HTMLElement
const isMenuShown = () => layer().style.visibility !== 'hidden'
const path = () => document.querySelector('output')?.textContent
const boxOf = (testId: string) => page.getByTestId(testId).element().getBoundingClientRect()

/** What it gives hears of each click from then on, and whether that lies in the menu. */
async function renderOpenFrame() {
  const pressed = vi.fn()
  await render(
    <div onClickCapture={({ target }) => pressed((target as Element).closest('.sidebar') !== null)}>
      <FrameWithSideMenu />
    </div>,
    { wrapper: MemoryRouter },
  )
  expect(isMenuShown()).toBe(false)
  await page.getByTestId('menu').click()
  await expect.poll(() => layer().getBoundingClientRect().left).toBe(0)
  pressed.mockClear()
  return pressed
}

test('a disabled tile only explains itself; another follows its link and closes the menu', async () => {
  await renderOpenFrame()
  await page.getByRole('link', { name: 'Device integration' }).click({ force: true })
  await expect.element(page.getByText('Not available on this unit')).toBeVisible()
  expect(path()).toBe('/')
  await page.getByRole('link', { name: 'History' }).click()
  await expect.poll(path).toBe('/history')
  await expect.poll(isMenuShown).toBe(false)
})

test('on its way out the menu does not cover the button that opens it again', async () => {
  await renderOpenFrame()
  const toggle = page.getByTestId('menu').getByRole('button').element() as HTMLElement
  const { left, top } = toggle.getBoundingClientRect()
  const tile = page.getByRole('link', { name: 'History' }).element() as HTMLElement
  tile.click()
  await expect.poll(() => layer().querySelector('[inert]'), { interval: 1 }).not.toBeNull()
  expect(toggle.contains(document.elementFromPoint(left + 20, top + 20))).toBe(true)
})

test('the second half of a double click on a tile presses nothing of the page below', async () => {
  const pressed = await renderOpenFrame()
  await page.getByRole('link', { name: 'History' }).dblClick({ delay: 50 })
  expect(pressed.mock.calls).toEqual([[true]])
})

test('nor does the second half of a double tap on an iPad', async () => {
  countPressesAsSafari()
  const pressed = await renderOpenFrame()
  const { x, y } = page.getByRole('link', { name: 'History' }).element().getBoundingClientRect()
  await tap([x + 20, y + 20], [x + 22, y + 25])
  expect(pressed.mock.calls).toEqual([[true]])
})

test('a tap beside the menu closes it, and presses nothing of the page below', async () => {
  const pressed = await renderOpenFrame()
  await tap([1000, 300])
  await expect.poll(isMenuShown).toBe(false)
  expect(pressed).not.toHaveBeenCalled()
})

test('the menu covers the bottom bar, and a click beside it closes it', async () => {
  await renderOpenFrame()
  expect(layer().getBoundingClientRect().top).toBe(boxOf('menu').top)
  await userEvent.click(layer(), { position: { x: 1000, y: 200 } })
  await expect.poll(isMenuShown).toBe(false)
})

test('the keyboard goes into the open menu and comes back to the toggle', async () => {
  await renderOpenFrame()
  const toggle = page.getByTestId('menu').getByRole('button')
  await userEvent.keyboard('{Escape}')
  await expect.element(toggle).toHaveFocus()
  await expect.poll(isMenuShown).toBe(false)
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('complementary')).toHaveFocus()
  await userEvent.keyboard('{Tab}{Tab}{Tab}{Enter}')
  await expect.poll(path).toBe('/equipment')
  await expect.element(toggle).toHaveFocus()
})

test('the menu closes when the focus leaves it, and lets the focus go', async () => {
  await renderOpenFrame()
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}')
  const next = document.activeElement
  await expect.poll(isMenuShown).toBe(false)
  expect(document.activeElement).toBe(next)
})

test('bottom items follow their links by mouse and keyboard, and back goes back', async () => {
  await render(<FrameWithSideMenu />, { wrapper: MemoryRouter })
  await page.getByRole('link', { name: 'HVAC (3)' }).click()
  await expect.poll(path).toBe('/equipment/HVAC')
  await userEvent.keyboard('{Tab}{Enter}')
  await expect.poll(path).toBe('/equipment/Lighting')
  await page.getByTestId('back').click()
  await expect.poll(path).toBe('/equipment/HVAC')
})

test('a bottom item’s own click runs once, and not when it is disabled', async () => {
  const onClick = vi.fn()
  const items = [
    { title: 'Usable', onClick },
    { title: 'Barred', onClick, isDisabled: true },
  ]
  await render(<Header bottomMenuItems={items} />)
  await page.getByText('Barred').click({ force: true })
  await page.getByText('Usable').click()
  expect(onClick).toHaveBeenCalledOnce()
})

test.each([
  [1280, [{ title: 'Tab' }], 110],
  [400, [{ title: 'Tab' }], 100],
  [1280, [], 60],
])('at %i px with the items %j the content fills all below %i px', async (width, items, top) => {
  await page.viewport(width, 800)
  await render(
    <div style={{ height: 500 }}>
      <AppLayout testId="page" header={<Header bottomMenuItems={items} />}>
        <div data-testid="content" style={{ height: '100%' }} />
      </AppLayout>
    </div>,
  )
  expect(boxOf('content')).toMatchObject({ top, bottom: 500 })
  expect(boxOf('scroll-content-page')).toMatchObject({ top, bottom: 500 })
})

test('a menu without an owner peeks and hides again', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  await render(<PeekingSideMenu />)
  for (const [wait, isShown] of [
    [500, true],
    [800, false],
  ] as const) {
    expect(isMenuShown()).toBe(!isShown)
    vi.advanceTimersByTime(wait)
    // Not a poll, which would move the timers on.
    while (isMenuShown() !== isShown) await new Promise(requestAnimationFrame)
  }
})
