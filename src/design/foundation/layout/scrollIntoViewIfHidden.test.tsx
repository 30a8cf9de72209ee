/*
 * Checks how far a scrolling box moves for a target below its visible part, with and without
 * centring.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { scrollIntoViewIfHidden } from './scrollIntoViewIfHidden'

// The target is 20 px high. Nearest: 320 - 100 = 220. Centred: 310 - 50 = 260. At 90 px half of it
// shows already, so `center` is ignored: 110 - 100 = 10.
test.each([
  { top: 300, center: false, scrollTop: 220 },
  { top: 300, center: true, scrollTop: 260 },
  { top: 90, center: true, scrollTop: 10 },
])(
  'an element at $top px of a 100 px box, centring $center',
  async ({ top, center, scrollTop }) => {
    await render(
      <div data-testid="box" style={{ height: 100, overflow: 'auto' }}>
        <div data-testid="target" style={{ height: 20, margin: `${top}px 0 500px` }} />
      </div>,
    )
    scrollIntoViewIfHidden(page.getByTestId('target').element(), center)
    // Polled, because the observer reports only after the call has returned.
    await expect.poll(() => page.getByTestId('box').element().scrollTop).toBe(scrollTop)
  },
)
