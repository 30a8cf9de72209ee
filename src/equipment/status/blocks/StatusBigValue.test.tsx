import { afterAll, beforeAll, expect, test } from 'vitest'
import { cdp, page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { StatusBigValue } from './StatusBigValue'

const emulate = (value: string) =>
  cdp().send('Emulation.setEmulatedMedia', { features: [{ name: 'forced-colors', value }] })

beforeAll(() => emulate('active'))
afterAll(() => emulate('none'))

test('under a contrast theme, the ground of the value covers nothing of its name', async () => {
  const { getByText, getByTestId } = await render(
    <StatusBigValue label="Average supply" value="4.5" symbol="°C" />,
  )
  const picture = () => page.screenshot({ element: getByText('Average supply'), save: false })
  await Promise.all(document.getAnimations().map(({ finished }) => finished))
  const withValue = await picture()
  getByTestId('currentValue').element().setAttribute('style', 'visibility: hidden')
  expect(withValue).toBe(await picture())
})
