/*
 * Measures in a real browser which font size a value gets for each screen width and size flag, and
 * checks that loading hides value and suffix.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { BigValue } from './BigValue'

test.each([
  [1280, {}, 5.97],
  [1280, { medium: true }, 3.38],
  [1280, { small: true, medium: true }, 2.88],
  [499, { small: true }, 2.535],
  [499, { styles: { bigValue: { fontSize: '2em' } } }, 2],
])('at %i px with %j the value is %f em high', async (width, props, size) => {
  await page.viewport(width, 800)
  await render(<BigValue value="4.2" {...props} />)
  const { fontSize } = getComputedStyle(page.getByText('4.2').element())
  // Turns pixels into em, with 14px as the inherited size: 83.6px gives 5.97.
  expect(Number.parseFloat(fontSize) / 14).toBeCloseTo(size)
})

test('while loading only the placeholder shows', async () => {
  const { container } = await render(<BigValue value="4.2" suffix="°C" loading />)
  await expect.element(page.getByTestId('bigValueSkeletonLoader')).toBeVisible()
  expect(container.textContent).toBe('')
})
