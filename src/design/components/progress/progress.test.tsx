/*
 * Browser tests for the bar, the animated check icon and the ring. They measure what is rendered,
 * such as pixel widths, computed opacities and the dash offset, instead of looking at props. Where
 * a spring is still moving, the expectation is polled.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { AnimatedIcons } from './Progress.gallery'
import { ProgressBar } from './ProgressBar'
import { SpinnerProgress } from './SpinnerProgress'

// In a track of 200 px, 150 is capped to the full width and 2 is raised to 5 per cent, thus 10 px.
// Zero and NaN leave the minimum width of 3 px.
test.each([
  { progress: 150, width: 200 },
  { progress: 2, minProgress: 5, width: 10 },
  { progress: 0, width: 3 },
  { progress: Number.NaN, width: 3 },
])('$progress % fills $width of 200 px', async ({ width, ...props }) => {
  await render(
    <div style={{ width: 200 }}>
      <ProgressBar {...props} />
    </div>,
  )
  expect(page.getByRole('progressbar').element().clientWidth).toBe(width)
})

test('the tick draws itself and fades again', async () => {
  await render(<AnimatedIcons />)
  const paths = [...page.getByTestId('check').element().children]
  // Rounding lets a spring that has nearly settled compare as 0 or 1.
  const opacities = () => paths.map((path) => Math.round(Number(getComputedStyle(path).opacity)))
  // Needs no polling: while hidden, the springs start at their target.
  expect(opacities()).toEqual([0, 0, 0])
  await page.getByText('Show').click()
  await expect.poll(opacities).toEqual([1, 1, 1])
  await page.getByText('Hide').click()
  await expect.poll(opacities).toEqual([0, 0, 0])
})

function filledPart() {
  const circle = document.querySelector('.progress-indicator') as SVGCircleElement
  const offset = Number(circle.getAttribute('stroke-dashoffset'))
  return 1 - offset / (2 * Math.PI * circle.r.baseVal.value)
}

test('ring and number follow the value, up to 100', async () => {
  const { rerender } = await render(<SpinnerProgress value={25} />)
  await expect.poll(filledPart).toBeCloseTo(0.25)
  // `disabled` makes the spring jump to its target, which is 150 capped to 100.
  await rerender(<SpinnerProgress value={150} disabled />)
  await expect.element(page.getByText('100%')).toBeVisible()
  // Read once, because number and arc come from the same spring and the number has already
  // arrived.
  expect(filledPart()).toBeCloseTo(1)
})

test.each([
  [{}, 90],
  [{ radius: 20 }, 40],
  [{ radius: 20, size: 'large' as const }, 130],
])('with %j the ring is %i px wide', async (props, width) => {
  await render(<SpinnerProgress {...props} />)
  expect(page.getByRole('progressbar').element().clientWidth).toBe(width)
})
