/*
 * Checks in a real browser which state `UnitsGuard` puts first, and how wide the panes of
 * `TwoPaneLayout` come out.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { TwoPaneLayout } from './TwoPaneLayout'
import { UnitsGuard } from './UnitsGuard'

// The viewport outlasts a test, so a width of 700 would otherwise reach the next one.
afterEach(() => page.viewport(1280, 800))

test('a page waits for the units, and says when there are none or they cannot be read', async () => {
  const onRetry = vi.fn()
  // All three states are set at once, and the empty text shows that loading wins.
  const screen = await render(
    <UnitsGuard isLoading isFailed units={[]}>
      Page
    </UnitsGuard>,
  )
  expect(screen.container.textContent).toBe('')

  await screen.rerender(<UnitsGuard isFailed units={[]} onRetry={onRetry} />)
  await screen.getByRole('button', { name: 'Retry' }).click()
  expect(onRetry).toHaveBeenCalledOnce()

  await screen.rerender(<UnitsGuard units={[]}>Page</UnitsGuard>)
  await expect.element(screen.getByText('No units found')).toBeVisible()

  await screen.rerender(<UnitsGuard units={[{}]}>Page</UnitsGuard>)
  expect(screen.container.textContent).toBe('Page')
})

// At 1280 pixels the shares are 20% and 80%, so 256 and 1024; the border counts within the 256. At
// 700 the chosen pane fills the width and the tree is missing from the result.
test.for([
  [1280, { Tree: 256, List: 1024 }],
  [700, { List: 700 }],
] as const)('at %i pixels the panes are %j wide', async ([width, expected]) => {
  await page.viewport(width, 800)
  const screen = await render(
    <div style={{ width }}>
      <TwoPaneLayout leftPane="Tree" rightPane="List" visiblePaneOnSm="right" />
    </div>,
  )
  const panes = screen.getByText(/^(Tree|List)$/).elements()
  const widths = panes.map((pane) => [pane.textContent, pane.getBoundingClientRect().width])
  expect(Object.fromEntries(widths)).toEqual(expected)
})
