/*
 * Checks in a real browser that the drawn arc, the number and the width of SpinnerProgress follow
 * its props.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { SpinnerProgress } from './SpinnerProgress'

function filledPart() {
  // Takes the first ring in the document, so a test should render one at a time.
  const circle = document.querySelector('.progress-indicator') as SVGCircleElement
  const offset = Number(circle.getAttribute('stroke-dashoffset'))
  // The offset is the unfilled length: at 25 per cent it is 0.75 of the circumference, which gives
  // 0.25.
  return 1 - offset / (2 * Math.PI * circle.r.baseVal.value)
}

test('ring and number follow the value, up to 100', async () => {
  const { rerender } = await render(<SpinnerProgress value={25} />)
  // The spring starts after a delay and then takes time, hence the polling.
  await expect.poll(filledPart, { timeout: 5000 }).toBeCloseTo(0.25)
  await rerender(<SpinnerProgress value={150} disabled />)
  await expect.element(page.getByText('100%')).toBeVisible()
  expect(filledPart()).toBeCloseTo(1)
})

// The width is twice the radius; in the last case `size` gives 65 and wins over the radius of 20.
test.each([
  [{}, 90],
  [{ radius: 20 }, 40],
  [{ radius: 20, size: 'large' as const }, 130],
])('with %j it is %i px wide', async (props, width) => {
  await render(<SpinnerProgress {...props} />)
  expect(page.getByRole('progressbar').element().clientWidth).toBe(width)
})
