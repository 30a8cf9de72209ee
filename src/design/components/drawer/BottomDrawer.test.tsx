/*
 * Checks in a browser where the drawer's upper edge stands when closed and when open.
 */
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { BottomDrawer } from './BottomDrawer'

const toggler = page.getByTestId('drawer-toggler')
/**
 * The tab sits on the drawer's upper edge, so its bottom is the drawer's top. Polling waits for
 * the slide to end.
 */
const drawerTop = () =>
  expect.poll(() => Math.round(toggler.element().getBoundingClientRect().bottom))

function Page({ height, inParent }: { height: number; inParent?: boolean }) {
  return (
    <div data-testid="page" style={{ position: 'relative', height: 400 }}>
      <BottomDrawer sneakPeakPercent={1} shouldRenderInParent={inParent}>
        <div style={{ height }} />
      </BottomDrawer>
    </div>
  )
}

// In a window of 800px, a peek of 1% puts the edge at 792. The 120px of content get 16%, or 128px,
// hence 672; 500px would get 64% but are held to 50%.
test.each([
  ['short content', 120, false, 792, 672],
  ['tall content', 500, false, 792, 400],
  ['tall content in its parent', 500, true, 396, 200],
])('a drawer with %s peeks, opens and closes', async (_, height, inParent, closed, open) => {
  await render(<Page height={height} inParent={inParent} />)
  await drawerTop().toBe(closed)
  await toggler.click()
  await drawerTop().toBe(open)
  await page.getByTestId('page').click({ position: { x: 10, y: 10 } })
  await drawerTop().toBe(closed)
})

test('content that has grown gets its room at the next opening', async () => {
  const { rerender } = await render(<Page height={120} />)
  // Opens and closes it once, so that a height for the 120px is already stored before the content
  // grows.
  await userEvent.keyboard('{Tab}{Enter}{Enter}')
  await rerender(<Page height={240} />)
  await userEvent.keyboard('{Enter}')
  // 240px get 31% of 800, or 248px.
  await drawerTop().toBe(552)
})
