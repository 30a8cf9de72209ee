/*
 * Checks that controls still show their state when the browser forces the colours of a contrast
 * theme. Each case is drawn twice, with the state on and off, and the two screenshots are compared
 * pixel by pixel, so a state told only by a colour that the theme overrides fails.
 */
import type { ReactElement } from 'react'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { cdp, page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { Button } from '../foundation/buttons/Button'
import { DatePicker } from '../foundation/date-picker/DatePicker'
import { Checkbox } from '../foundation/inputs/Checkbox'
import { Tab } from '../foundation/tabs/Tab'
import { Toggle } from './fields/Toggle'
import { ProgressBar } from './progress/ProgressBar'

const emulate = (value: string) =>
  cdp().send('Emulation.setEmulatedMedia', { features: [{ name: 'forced-colors', value }] })

const DAY = new Date(2024, 2, 12)

beforeAll(() => emulate('active'))
// The emulation is set on the browser page, not within a test, so it is undone at the end.
afterAll(() => emulate('none'))

test.each<[string, (isOn: boolean) => ReactElement]>([
  ['a switch that is on', (isOn) => <Toggle isChecked={isOn} />],
  ['a barred switch', (isOn) => <Toggle isDisabled={isOn} />],
  ['a mixed check box', (isOn) => <Checkbox indeterminate={isOn} />],
  ['a chosen weekday', (isOn) => <Checkbox.Circle labelText="M" checked={isOn} />],
  ['a chosen day', (isOn) => <DatePicker defaultMonth={DAY} selected={isOn ? DAY : undefined} />],
  ['the open tab', (isOn) => <Tab tab="Status" isActive={isOn} />],
  ['a pressed button', (isOn) => <Button aria-pressed={isOn}>Drawing</Button>],
  ['how far a work is', (isOn) => <ProgressBar progress={isOn ? 80 : 20} />],
])('a contrast theme shows %s', async (_name, draw) => {
  const [on, off] = [await pixelsOf(draw(true)), await pixelsOf(draw(false))]
  // A few always differ, at the edge of a part that has the colour of its ground.
  expect(on.filter((pixel, at) => pixel !== off[at]).length).toBeGreaterThan(60)
})

async function pixelsOf(element: ReactElement) {
  const { container, unmount } = await render(element)
  const picture = await page.screenshot({ element: container, save: false })
  // Unmounted at once, so that the second drawing does not share the page with the first.
  await unmount()
  const response = await fetch(`data:image/png;base64,${picture}`)
  const bitmap = await createImageBitmap(await response.blob())
  const canvas = new OffscreenCanvas(bitmap.width, bitmap.height).getContext('2d')
  canvas?.drawImage(bitmap, 0, 0)
  // Each entry packs the four channels of one pixel, so a pixel that differs in several channels
  // counts once.
  return new Uint32Array(canvas?.getImageData(0, 0, bitmap.width, bitmap.height).data.buffer ?? [])
}
