/*
 * Tests the app on touch screens: what finger gestures do, what fits on a low screen, and what
 * survives when a keyboard takes part of the page's height. Each test enters the app with a touch
 * context, measures an element with placesIn and hands the resulting points to taps or
 * moveFingers. The keyboard is imitated by shrinking the viewport while a field has the focus.
 * Whether something can really be seen is decided in the browser by isSeen and isWhole.
 */
import type { Locator } from 'playwright'
import { describe, expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { storedIdOf } from '../simulator/graphics/storedViews'
import { menuSite, twoUnitSite } from '../simulator/sites/smallSites'
import { stillSupermarket } from '../simulator/sites/supermarket'
import { editorDialog } from './pages/configurationDialogs'
import { configurationRows } from './pages/configurationRows'
import { DEVICE_INTEGRATION, deviceEditor, WITH_EDITORS } from './pages/deviceEditors'
import { DIAGRAM_SITE, diagramScreen } from './pages/diagram'
import { historySection, openDevice } from './pages/equipment'
import { editRoute, graphicEditor } from './pages/graphicEditor'
import { historyPage } from './pages/history'
import { mainLayout } from './pages/mainLayout'
import { statusRoute } from './pages/statusView'
import { test } from './support/fixtures'
import { moveFingers } from './support/moveFingers'

const UPRIGHT = { width: 390, height: 800 }
const SIDEWAYS = { width: 844, height: 390 }
const TABLET = { width: 1024, height: 700 }
const POINTS = ['Dairy 1: u17 Ther air', 'Dairy 1: --- Defrost State']

/**
 * Playwright's tap needs hasTouch; isMobile makes the browser treat the page as a phone does, with
 * its viewport tag and pinch zoom.
 */
const touch = (viewport: typeof UPRIGHT) => ({ viewport, hasTouch: true, isMobile: true })

/** Places in an element, by shares of its width and height. */
async function placesIn(element: Locator) {
  // Measured once, in window coordinates, so the places go stale as soon as the page scrolls and
  // must then be taken again. With a left edge of 10 and a width of 300, a share of 0.4 lies at
  // 130. Shares above 1 lie outside the element, which some tests use on purpose. A hidden element
  // has no box and fails the test here.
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
    // Fingers seldom move straight up.
    await moveFingers(page, [at(0.4, 0.7), at(0.7, 0.3)])
    await tooltip.waitFor({ state: 'detached' })
    // The canvas has left its old place, so the swipe scrolled the page.
    await expect.poll(async () => (await placesIn(canvas))(0, 0)).not.toEqual(at(0, 0))

    at = await placesIn(canvas)
    // Two fingers close in from 0.8 of the width to 0.2, with two values for the second one's
    // landing. Neither may zoom the chart, which would enable the reset button.
    for (const landsAt of [0, 0.5]) {
      await moveFingers(page, [at(0.1, 0.6), at(0.4, 0.6)], [at(0.9, 0.6), at(0.6, 0.6), landsAt])
      expect(await resetButton.isDisabled(), `the second at ${landsAt}`).toBe(true)
    }
    // One finger drawn sideways does zoom. This also shows that the button can become enabled, so
    // the checks above mean something.
    await moveFingers(page, [at(0.3, 0.6), at(0.7, 0.6)])
    await expect.poll(() => resetButton.isDisabled()).toBe(false)

    // The fingers part from 0.2 of the width to 0.6, which must enlarge the page itself.
    await moveFingers(page, [at(0.4, 0.6), at(0.2, 0.6)], [at(0.6, 0.6), at(0.8, 0.6)])
    expect(await page.evaluate(() => visualViewport?.scale)).toBeGreaterThan(1)
  })

  test("a device's chart keeps no values after a swipe, and a pull across it is not Back", async ({
    enterApp,
  }) => {
    const options = { site: stillSupermarket(), context: touch(TABLET) }
    const { page } = await enterApp('/equipment', options)
    await openDevice(page, 'Dairy 1')
    const { chart, lines } = historySection(page)
    const values = chart.getByText(/^[\d.]+ °C$/).filter({ visible: true })
    await lines.waitFor()
    // Touches are given in window coordinates, so the chart has to be inside the window before it
    // is measured.
    await chart.scrollIntoViewIfNeeded()

    let at = await placesIn(chart)
    await page.touchscreen.tap(...at(0.4, 0.3))
    await values.waitFor()
    await moveFingers(page, [at(0.4, 0.3), at(0.4, 0.6)])
    await values.waitFor({ state: 'detached' })

    // The downward swipe may have scrolled the page, so the old places no longer hold.
    at = await placesIn(chart)
    await moveFingers(page, [at(0.2, 0.3), at(0.8, 0.3)])
    await values.waitFor()
    // Going back would have left the status view.
    expect(mainLayout(page).route()).toMatch(/status$/)
  })

  test('a point pulled out of the list of the floor plan editor is not Back', async ({
    enterApp,
  }) => {
    // Starting on another screen gives the browser an entry to go back to; without one, the check
    // at the end could not fail that way.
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
    // Ends two and a half widths from the point's left edge, well outside the list.
    await moveFingers(page, [at(0.5, 0.5), at(2.5, 0.5)])
    // A browser goes back a moment after the finger is lifted.
    await page.waitForTimeout(500)
    expect(await background.isVisible()).toBe(true)
  })

  test('a point of the diagram editor that only scrolls with its list is not dropped later', async ({
    enterApp,
  }) => {
    const options = { ...DIAGRAM_SITE, context: touch(TABLET) }
    const { page } = await enterApp(editRoute(storedIdOf('Sales floor')), options)
    const { canvas, texts } = diagramScreen(page)
    const { filter, points, unsavedMark } = graphicEditor(page)
    await texts.first().waitFor()
    await filter.fill('Dairy')
    const ofList = await placesIn(points.first())
    // Starts five heights below the top of the first point and moves up to it, along the list and
    // not out of it.
    await moveFingers(page, [ofList(0.5, 5), ofList(0.5, 0)])
    const at = await placesIn(canvas)
    // A second, unrelated touch on the canvas: a point still held from the scroll would be dropped
    // here and leave the drawing unsaved.
    await moveFingers(page, [at(0.5, 0.85), at(0.6, 0.9)])
    expect(await unsavedMark.count()).toBe(0)
  })
})

describe("held sideways, with the browser's own bars", () => {
  test.for([
    ['/alarms/active', 'Alarms loaded: 2 of 2'],
    ['/diagnostics', '2'],
  ] as const)(
    '%s shows whole rows, and a swipe what is below them',
    async ([route, foot], { enterApp }) => {
      const { page } = await enterApp(route, { context: touch({ width: 640, height: 280 }) })
      const main = page.getByRole('main')
      // Only rows that hold a time of day count.
      const row = main.getByRole('row').filter({ hasText: /\d\d:\d\d/ })
      await expect.poll(() => row.first().evaluate(isWhole)).toBe(true)

      const at = await placesIn(main)
      // On the bar above the list, which would scroll itself.
      await moveFingers(page, [at(0.75, 0.5), at(0.75, 0)])
      // A short text such as "2" can occur several times; the last one is meant.
      const below = main.getByText(foot, { exact: true }).last()
      await expect.poll(() => below.evaluate(isWhole)).toBe(true)
    },
  )

  test.for([
    { width: 568, height: 320 },
    { width: 640, height: 280 },
  ])("a device's points can be drawn at $width by $height", async (viewport, { enterApp }) => {
    // The graph shares the device's address with the status view, except for the last part.
    const route = statusRoute(twoUnitSite(), 'Dairy 1').replace('status', 'graph')
    const { page } = await enterApp(route, { context: touch(viewport) })
    await page.getByRole('button', { name: en.t4405 }).tap()
    const strip = page.getByTestId('history-treeview-draw-button-div')
    await expect.poll(() => strip.evaluate(isWhole)).toBe(true)
  })
})

describe('a keyboard that shrinks the page', () => {
  // As wide as SIDEWAYS, so that only the height changes.
  const LOW = { width: 844, height: 160 }

  test('leaves the field or dialog of a setting with what was typed', async ({ enterApp }) => {
    const options = { site: menuSite(), context: touch(SIDEWAYS) }
    const { page, site } = await enterApp('/configuration/20091-5/20083-1/20059-0', options)
    const rows = configurationRows(page)
    const setpoint = rows.row('Setpoint')
    await setpoint.fill('1.7')
    await page.setViewportSize(LOW)
    // Typed at whatever has the focus, not into a located field: if shrinking the page had
    // replaced or left the field, the 5 would be lost.
    await page.keyboard.type('5')
    await expect.poll(() => setpoint.input.evaluate(isSeen)).toBe(true)
    await page.setViewportSize(SIDEWAYS)
    await page.keyboard.press('Enter')
    // Read from the simulated unit and not from the page. "1.7" and "5" make 1.75 only if both
    // parts reached the same field.
    await expect
      .poll(() => site.units[0].row('20059-0', 'Setpoint', { device: 'Suction MT' }).text)
      .toBe('1.75 bar')

    await rows.row('Days').button.click()
    const dialog = editorDialog(page, `${en.t902}: Days`)
    await dialog.check('Mon').check()
    await page.setViewportSize(LOW)
    await page.setViewportSize(SIDEWAYS)
    // The tick was never saved, so it lasts only if the dialog was kept through both changes of
    // size.
    expect(await dialog.check('Mon').isChecked()).toBe(true)
  })

  test('leaves the field of a long list in the device editor', async ({ enterApp }) => {
    const options = { ...WITH_EDITORS, context: touch(SIDEWAYS) }
    const { page } = await enterApp(DEVICE_INTEGRATION, options)
    const editor = deviceEditor(page)
    await editor.add('alarms.0', { name: 'Do' })
    await page.setViewportSize(LOW)
    await page.keyboard.type('or')
    const name = editor.field('alarms.0.name')
    await expect.poll(() => name.evaluate(isSeen)).toBe(true)
    // "Do" from before the change and "or" from after it.
    expect(await name.inputValue()).toBe('Door')
  })

  test.for([
    ['upright', UPRIGHT, { width: 390, height: 400 }],
    ['sideways', SIDEWAYS, LOW],
  ] as const)(
    'leaves the filter of the history points in sight, %s',
    async ([, whole, low], { enterApp }) => {
      const options = { site: stillSupermarket(), context: touch(whole) }
      const { page } = await enterApp('/history', options)
      const { filter } = historyPage(page)
      await page.getByRole('button', { name: en.t4405 }).tap()
      await filter.tap()
      // The tap has put the focus in the filter, so the page shrinks under a field in use, and the
      // typing below needs no further tap.
      await page.setViewportSize(low)
      await page.keyboard.type('Dairy')
      await expect.poll(() => filter.evaluate(isSeen)).toBe(true)
    },
  )
})

/** In the middle of its text, where nothing else may lie over it. */
function isSeen(field: HTMLElement | SVGElement) {
  // Runs in the browser through evaluate, so it can use nothing from this module. Outside the
  // window elementFromPoint gives null, so a field scrolled out of sight counts as unseen too.
  const { left, top, height } = field.getBoundingClientRect()
  return document.elementFromPoint(left + 20, top + height / 2) === field
}

/** Neither its upper nor its lower edge is cut or covered. */
function isWhole(element: HTMLElement | SVGElement) {
  const { left, top, width, bottom } = element.getBoundingClientRect()
  // The middle of the part that can show: an element 1000 wide that starts at -50 in a window of
  // 640 is probed at 320, not at its own middle, 450.
  const x = Math.max(left, 0) + Math.min(width, innerWidth) / 2
  // Probes 3 pixels inside each edge. A child found there counts as the element; null, from beyond
  // the window, does not.
  return [top + 3, bottom - 3].every((y) => element.contains(document.elementFromPoint(x, y)))
}
