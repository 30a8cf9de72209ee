/*
 * Opens views in the viewer and follows their labels through waiting, live, stale and failed
 * readings. The simulated units are put into a state before the app starts or while it runs, by
 * holding back an answer, causing trouble or recovering, and the labels, warning and details then
 * have to follow. Text sizes are measured before and after new values arrive, as a redraw must not
 * undo the zoom.
 */
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { STORED_VALUE } from '../../../simulator/graphics/storedViews'
import { DIAGRAM_SITE, diagramScreen } from '../../pages/diagram'
import { graphicViewer, VIEWER, viewRoute } from '../../pages/graphicViewer'
import { test } from '../../support/fixtures'
import { passTimeUntil } from '../../support/passTime'

test('a stored view shows live values, their details and their list', async ({ enterApp }) => {
  let answer = () => {}
  const { page, site } = await enterApp(VIEWER, {
    ...DIAGRAM_SITE,
    prepare({ site: { units } }) {
      units[0].device('Dairy 1').value = 9.5
      // `hold` keeps the reading unanswered until the returned function is called. That makes the
      // waiting state last long enough to be looked at.
      answer = units[0].hold({ action: 'read_val' })
    },
  })
  const screen = diagramScreen(page)
  const viewer = graphicViewer(page)
  await screen.waitingIcons.first().waitFor()
  // The drawing carries a value from the time it was stored. It must not appear while the real one
  // is still on its way.
  expect(await screen.label(STORED_VALUE).count()).toBe(0)
  answer()

  const dairy = screen.label('9.5 °C')
  await screen.label(/Stockroom temp.*°C/).waitFor()
  await screen.alarmIcons.first().waitFor()
  expect(await screen.label(en.t128).count()).toBe(1)
  expect(await screen.waitingIcons.count()).toBe(0)

  await screen.click(dairy)
  await viewer.details.getByRole('heading', { name: 'Dairy 1' }).waitFor()
  await viewer.details.getByText('u17 Ther air Unit:°C').waitFor()
  await viewer.details.getByRole('link', { name: en.t2240 }).waitFor()
  await screen.click(screen.alarmIcons.last())
  await viewer.details.getByRole('heading', { name: 'Frozen food 3' }).waitFor()

  // The next values must not take the text size back.
  const formerSize = await screen.fontSizeOf(dairy)
  await screen.button(en.t4911).click({ clickCount: 2 })
  site.units[0].device('Dairy 1').value = 9.7
  // Two clicks take the text from 14 to 16, so the label should be about 1.14 times its former
  // size. It is looked up by the new value, so the measurement comes after the redraw.
  expect(await screen.fontSizeOf(screen.label('9.7 °C'))).toBeCloseTo((formerSize * 16) / 14)

  expect(await viewer.selector.getByRole('button').allInnerTexts()).toEqual([
    'Sales floor',
    'Plant room',
    'Roof',
  ])
  await viewer.showList()
  await viewer.row('Deli counter').getByText(en.t128).waitFor()
  // The two locators are joined, so a count of 0 means that both the details and the drawing's
  // button are gone.
  expect(await viewer.details.or(screen.button(en.t4911)).count()).toBe(0)
  await viewer.tab('Roof').click()
  await viewer.row('Bakery RTU').waitFor()
  await viewer.showDrawing()
  await screen.temperatures.first().waitFor()
})

test("a unit's file outlasts a unit that goes away", async ({ enterApp, allowErrors }) => {
  allowErrors(/net::ERR_/)
  const app = await enterApp(`${VIEWER}/sitefp1.flp-2`, {
    ...DIAGRAM_SITE,
    async prepare({ page, site }) {
      // The clock has to be replaced before the app sets its timers, as `passTimeUntil` later
      // moves time on to reach the next polls.
      await page.clock.install()
      site.units[1].device('Stockroom temp').value = 15.5
    },
  })
  const screen = diagramScreen(app.page)
  const viewer = graphicViewer(app.page)
  const [, annex] = app.site.units
  await screen.label('15.5 °C').waitFor()

  await screen.click(screen.label('N/A'))
  await viewer.details.getByText('99-1.7').waitFor()
  await screen.button(en.t3314).click()
  await screen.label(en.t128).waitFor()
  await screen.click(screen.label(en.t128))
  await screen.button(en.t3314).click()

  annex.trouble('http-500', { times: Infinity })
  await passTimeUntil(app, viewer.warning)
  // The last value stays, marked as stale. The name and value follow each other without a space
  // because `allTextContents` joins the text of nested elements as it stands.
  expect(await screen.staleLabels.allTextContents()).toEqual(['Stockroom temp15.5 °C'])

  // On a phone the details take the canvas's place.
  await screen.click(screen.label('15.5 °C'))
  await app.page.setViewportSize({ width: 390, height: 800 })
  await screen.canvas.waitFor({ state: 'hidden' })
  expect(await viewer.warning.isVisible()).toBe(true)
  await app.page.setViewportSize({ width: 1280, height: 800 })

  // The value changes while the unit is still away, so 17.5 can come only from a reading made
  // after the recovery.
  annex.device('Stockroom temp').value = 17.5
  annex.recover()
  await passTimeUntil(app, screen.label('17.5 °C'))
  await viewer.warning.waitFor({ state: 'detached' })
  expect(
    await screen
      .label(/N\/A|Offline/)
      .or(screen.staleLabels)
      .count(),
  ).toBe(0)
})

test('values that were never read are not taken from the drawing', async ({ enterApp }) => {
  const { page } = await enterApp(viewRoute('Plant room'), {
    ...DIAGRAM_SITE,
    prepare: ({ site }) =>
      site.units[0].trouble('http-500', { action: 'read_val', times: Infinity }),
  })
  const screen = diagramScreen(page)
  await graphicViewer(page).warning.waitFor()
  await screen.label(en.t128).first().waitFor()
  // The drawing does hold stored temperatures, but with every reading refused from the start they
  // must not be shown. The labels must not go on waiting either.
  expect(await screen.temperatures.or(screen.waitingIcons).count()).toBe(0)
})

test('a label that still waits opens its details, and late values leave the zoom alone', async ({
  enterApp,
}) => {
  let answer = () => {}
  const { page } = await enterApp(VIEWER, {
    ...DIAGRAM_SITE,
    prepare({ site: { units } }) {
      answer = units[1].hold({ action: 'read_sensor' })
    },
  })
  const screen = diagramScreen(page)
  const { details } = graphicViewer(page)
  const doorLabel = screen.label('Freezer room door')
  await doorLabel.waitFor()
  const formerSize = await screen.fontSizeOf(doorLabel)

  // The first click opens the panel, which must not move the label away from the second.
  await screen.doubleClick(screen.waitingIcons.first())
  await details.waitFor()
  expect(await details.getByText(en.t3313).count()).toBe(0)
  const size = await screen.fontSizeOf(doorLabel)
  // The double click zooms in to more than twice the size. The exact comparison after the late
  // answer then proves that the zoom was not touched.
  expect(size).toBeGreaterThan(formerSize * 2)

  answer()
  await details.getByRole('heading', { name: 'Stockroom temp' }).waitFor()
  await screen.label(/Stockroom temp.*°C/).waitFor()
  expect(await screen.fontSizeOf(doorLabel)).toBe(size)
})

test("a unit's file opens without the unit that is away, and gets its labels later", async ({
  enterApp,
}) => {
  const { page, site } = await enterApp(VIEWER, DIAGRAM_SITE)
  const [, annex] = site.units
  const screen = diagramScreen(page)
  await screen.temperatures.first().waitFor()
  // The unit fails before the view is opened, so its labels have no earlier values to fall back
  // on, while those of the other unit still arrive.
  annex.trouble('http-500', { times: Infinity })
  await page.goto(`${page.url().split('#')[0]}#${VIEWER}/sitefp1.flp-2`)
  await screen.label(/Plant room temp.*°C/).waitFor()
  const retry = screen.button(en.t4811)
  await retry.waitFor()

  // The unit has to be back before the retry, which is then expected to bring the missing labels
  // without losing those already there.
  annex.recover()
  await retry.click()
  await screen.label(/Stockroom temp.*°C/).waitFor()
  await screen.label(/Plant room temp.*°C/).waitFor()
  await retry.waitFor({ state: 'detached' })
})
