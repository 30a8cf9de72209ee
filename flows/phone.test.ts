import type { Locator } from 'playwright'
import { describe, expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { storedIdOf } from '../simulator/graphics/storedViews'
import { stillSupermarket } from '../simulator/sites/supermarket'
import { historySection, openDevice } from './pages/equipment'
import { editRoute, graphicEditor } from './pages/graphicEditor'
import { historyPage } from './pages/history'
import { mainLayout } from './pages/mainLayout'
import { test } from './support/fixtures'
import { moveFingers } from './support/moveFingers'

const UPRIGHT = { width: 390, height: 800 }
const TABLET = { width: 1024, height: 700 }
const POINTS = ['Dairy 1: u17 Ther air', 'Dairy 1: --- Defrost State']

const touch = (viewport: typeof UPRIGHT) => ({ viewport, hasTouch: true, isMobile: true })

/** Places in an element, by shares of its width and height. */
async function placesIn(element: Locator) {
  const box = (await element.boundingBox()) ?? expect.unreachable(`${element} is not shown`)
  return (across: number, down: number) =>
    [box.x + across * box.width, box.y + down * box.height] as const
}

describe('fingers', () => {
  test('on a history chart one reads, scrolls and zooms, and two enlarge the page', async ({
    enterApp,
  }) => {
    const options = { site: stillSupermarket(), context: touch(UPRIGHT) }
    const { page } = await enterApp('/history', options)
    const history = historyPage(page)
    const { canvas, tooltip, resetButton } = history.chart('Analog')
    await page.getByRole('button', { name: en.t4405 }).tap()
    await history.draw(...POINTS)

    let at = await placesIn(canvas)
    await page.touchscreen.tap(...at(0.4, 0.2))
    await tooltip.waitFor()
    await moveFingers(page, [at(0.4, 0.7), at(0.4, 0.3)])
    await tooltip.waitFor({ state: 'detached' })
    await expect.poll(async () => (await placesIn(canvas))(0, 0)).not.toEqual(at(0, 0))

    at = await placesIn(canvas)
    await moveFingers(page, [at(0.2, 0.6), at(0.4, 0.6)], [at(0.8, 0.6), at(0.6, 0.6)])
    expect(await resetButton.isDisabled()).toBe(true)
    await moveFingers(page, [at(0.3, 0.6), at(0.7, 0.6)])
    await expect.poll(() => resetButton.isDisabled()).toBe(false)

    await moveFingers(page, [at(0.4, 0.6), at(0.2, 0.6)], [at(0.6, 0.6), at(0.8, 0.6)])
    expect(await page.evaluate(() => visualViewport?.scale)).toBeGreaterThan(1)
  })

  test("a device's chart keeps no values after a swipe, and a pull across it is not Back", async ({
    enterApp,
  }) => {
    const options = { site: stillSupermarket(), context: touch(TABLET) }
    const { page } = await enterApp('/equipment', options)
    await openDevice(page, 'Dairy 1')
    const { chart } = historySection(page)
    const values = chart.getByText(/^[\d.]+ °C$/).filter({ visible: true })
    await chart.scrollIntoViewIfNeeded()

    let at = await placesIn(chart)
    await page.touchscreen.tap(...at(0.4, 0.3))
    await values.waitFor()
    await moveFingers(page, [at(0.4, 0.3), at(0.4, 0.6)])
    await values.waitFor({ state: 'detached' })

    at = await placesIn(chart)
    await moveFingers(page, [at(0.2, 0.3), at(0.8, 0.3)])
    await values.waitFor()
    expect(mainLayout(page).route()).toMatch(/status$/)
  })

  test('a point pulled out of the list of the floor plan editor is not Back', async ({
    enterApp,
  }) => {
    const { page, url } = await enterApp('/alarms', {
      site: stillSupermarket(),
      settings: { SCADA_STORAGE: 'xml' },
      context: touch(TABLET),
    })
    await page.goto(`${url}#${editRoute(storedIdOf('Sales floor'))}`)
    const { filter, points, background } = graphicEditor(page)
    await background.waitFor()
    await filter.fill('Dairy 1')
    const at = await placesIn(points.first())
    await moveFingers(page, [at(0.5, 0.5), at(2.5, 0.5)])
    // A browser goes back a moment after the finger is lifted.
    await page.waitForTimeout(500)
    expect(await background.isVisible()).toBe(true)
  })
})
