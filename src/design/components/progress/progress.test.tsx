import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { AnimatedIcons } from './Progress.gallery'
import { ProgressBar } from './ProgressBar'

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
  const opacities = () => paths.map((path) => Math.round(Number(getComputedStyle(path).opacity)))
  expect(opacities()).toEqual([0, 0, 0])
  await page.getByText('Show').click()
  await expect.poll(opacities, { timeout: 5000 }).toEqual([1, 1, 1])
  await page.getByText('Hide').click()
  await expect.poll(opacities, { timeout: 5000 }).toEqual([0, 0, 0])
})
