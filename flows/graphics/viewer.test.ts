/*
 * Opens the viewer of graphic views in a browser against simulated units, and checks what its
 * labels, list, details and warnings show while devices change and units fail, hang or return. The
 * first unit holds the view files and the second is the one that usually goes away, so its points
 * can be told from those that must stay live. Where polling matters, the page's clock is installed
 * in `prepare`, before the app starts its timers, and the test then moves time itself. `trouble`
 * and `hold` last until they are used up, released or ended by `recover`.
 */
import type { Locator } from 'playwright'
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { READ_TIME_LIMIT_MS } from '@/unit/wire/timeLimit'
import { labelMaker } from '../../simulator/graphics/labels'
import { SALES_FLOOR } from '../../simulator/graphics/plans'
import { STORAGE_NAME } from '../../simulator/graphics/siteGraphics'
import { STORED_VALUE, storageFile } from '../../simulator/graphics/storedViews'
import { stillSupermarket } from '../../simulator/sites/supermarket'
import { USERS } from '../../simulator/sites/users'
import { diagramScreen } from '../pages/diagram'
import { graphicViewer, VIEWER, viewRoute } from '../pages/graphicViewer'
import { mainLayout } from '../pages/mainLayout'
import { type App, test } from '../support/fixtures'
import { passTimeUntil } from '../support/passTime'

const settings = { SCADA_STORAGE: 'xml' }
/**
 * A function and not a constant, because tests change devices and faults on the site, and each
 * needs a fresh one.
 */
const store = () => ({ site: stillSupermarket(), settings })
const installClock = ({ page }: App) => page.clock.install()
const UNIT_FILE = { action: 'get_file', attributes: { filename: 'sitefp1.flp' } }
const LISTING = { action: 'get_file', attributes: { filename: 'List_Directory.log' } }
const STORAGE = { action: 'get_file', attributes: { filename: STORAGE_NAME } }

test('the plan follows the plant, and never shows what was stored', async ({ enterApp }) => {
  const app = await enterApp('/', { ...store(), prepare: installClock })
  const { page, site } = app
  const [main, annex] = site.units
  const viewer = graphicViewer(page)
  main.device('Dairy 1').value = 3.1
  annex.device('Stockroom temp').value = 17.2
  // Holds back the first values, so that the labels are drawn while nothing has been read. That is
  // the moment in which the value saved with the drawing could slip through.
  const release = main.hold({ action: 'read_val' })

  await mainLayout(page).tab('Graphic views').click()
  await viewer.labels.first().waitFor()
  expect(page.url()).toContain(viewRoute('Sales floor'))
  expect(await viewer.labels.allInnerTexts()).not.toContain(STORED_VALUE)
  release()
  await viewer.label('Dairy 1').getByText('3.1 °C').waitFor()
  expect(await viewer.label('Stockroom temp').innerText()).toBe('Stockroom temp\n17.2 °C')
  expect((await viewer.label('Deli counter').innerText()).trim()).toBe(en.t128)

  main.raiseAlarm({ name: 'High temperature', device: 'Dairy 1' })
  // Another device than the one in alarm, so that each icon is proved on a label of its own.
  main.device('Dairy 2').defrosting = true
  await passTimeUntil(app, viewer.label('Dairy 1').getByAltText('Alarm'))
  await passTimeUntil(app, viewer.label('Dairy 2').getByAltText('Defrost'))

  main.device('Dairy 1').offline = true
  await passTimeUntil(app, viewer.label('Dairy 1').getByText(en.t128))
  // A device that goes offline loses its value but keeps the sign of its alarm.
  await viewer.label('Dairy 1').getByAltText('Alarm').waitFor()
  await viewer.label('Dairy 1').click()
  await viewer.details.getByText(en.t3026).waitFor()

  // The landing screen has left no entry that would send the user forward again.
  await page.goBack()
  await expect.poll(() => new URL(page.url()).hash).toBe('#/')
})

test.for([
  { canvas: 'node graph', isNodeGraph: true, left: 10, down: 20 },
  { canvas: 'diagram', isNodeGraph: false, left: 20, down: 4 },
])(
  'on the $canvas, the alarm of a case that is offline lies under no other label',
  async ({ isNodeGraph, left, down }, { enterApp }) => {
    const site = stillSupermarket()
    // Lays Cheese partly over Deli counter: the first label is at 400, 200 and the second at 390,
    // 220 on the node graph, or at 380, 204 on the diagram. Being drawn later, Cheese would cover
    // the alarm if nothing raised it.
    const labels = labelMaker(site.units)(SALES_FLOOR, ['Deli counter', 'Cheese']).map(
      (label, place) => ({ ...label, x: 400 - left * place, y: 200 + down * place }),
    )
    const form = isNodeGraph ? 'node list' : 'graph model'
    const views = storageFile([{ name: 'Crowded', plan: SALES_FLOOR, form, labels }])
    const { page } = await enterApp(viewRoute('Crowded'), {
      ...{ site, settings, flags: { NewGraphicEditor: isNodeGraph } },
      prepare: ({ site }) => site.units[0].files.set(`user/${STORAGE_NAME}`, views),
    })
    const { label } = graphicViewer(page)
    const { alarmIcons, temperatures } = diagramScreen(page)
    const bell = isNodeGraph ? label('Deli counter').getByAltText('Alarm') : alarmIcons
    const cheese = isNodeGraph ? label('Cheese') : temperatures
    // Asks the browser which element is hit at the middle of the icon. The alarm is on top if that
    // element lies within the icon's own parent, and covered if it belongs to another label.
    const isOnTop = () =>
      bell.evaluate((icon) => {
        const { x, y, width, height } = icon.getBoundingClientRect()
        return icon.parentElement?.contains(
          document.elementFromPoint(x + width / 2, y + height / 2),
        )
      })
    await bell.waitFor()
    await expect.poll(isOnTop).toBe(true)

    const { x = 0, y = 0, height = 0 } = (await cheese.boundingBox()) ?? {}
    // Cheese reaches further left than Deli counter, so a point 3 pixels inside its left edge hits
    // Cheese itself. The click brings it to the front, and only then may it cover the alarm.
    await page.mouse.click(x + 3, y + height / 2)
    await expect.poll(isOnTop).toBe(false)
  },
)

test('a unit goes away and returns', { timeout: 120_000 }, async ({ enterApp }) => {
  const app = await enterApp(VIEWER, { ...store(), prepare: installClock })
  const annex = app.site.units[1]
  const viewer = graphicViewer(app.page)
  const label = viewer.label('Stockroom temp')
  await label.getByText('°C').waitFor()
  const lastRead = await label.innerText()

  annex.trouble('closed-connection', { times: Infinity })
  // Changed while the unit cannot be reached. The label must keep the value last read, and 21.5
  // may appear only after the recovery.
  annex.device('Stockroom temp').value = 21.5
  await passTimeUntil(app, viewer.warning)
  expect(await label.innerText()).toBe(lastRead)
  await label.click()
  await viewer.details.getByText(en.t4914).waitFor()
  await viewer.showList()
  await viewer.row('Dairy 1').waitFor()
  // The warning concerns the unit and stays when the list replaces the drawing; the details belong
  // to the clicked label and close.
  expect([await viewer.warning.count(), await viewer.details.count()]).toEqual([1, 0])

  await viewer.showDrawing()
  annex.recover()
  await passTimeUntil(app, label.getByText('21.5 °C'))
  await viewer.warning.waitFor({ state: 'hidden' })
})

test('a hung unit is named, and freezes only its own labels', async ({ enterApp }) => {
  const app = await enterApp(VIEWER, { ...store(), prepare: installClock })
  const [main, annex] = app.site.units
  const viewer = graphicViewer(app.page)
  const fontOf = (element: Locator) => element.evaluate((it) => getComputedStyle(it).fontStyle)
  await viewer.label('Stockroom temp').getByText('°C').waitFor()

  // Unlike a closed connection, a held request gives no sign of failure, so only the passing of
  // time can show that this unit is away.
  const release = annex.hold({ times: Infinity })
  const reads = annex.commands('read_sensor').length
  await app.page.clock.fastForward(5000)
  // Makes sure that a read of the hung unit is under way before the other unit changes. The new
  // value and alarm then prove that the main unit does not wait for it.
  await expect.poll(() => annex.commands('read_sensor').length).toBeGreaterThan(reads)
  main.device('Dairy 1').value = 3.1
  main.raiseAlarm({ name: 'High temperature', device: 'Dairy 1' })
  await app.page.clock.fastForward(10_000)
  await viewer.label('Dairy 1').getByText('3.1 °C').waitFor()
  await viewer.label('Dairy 1').getByAltText('Alarm').waitFor()
  await passTimeUntil(app, viewer.warning.getByText(/Unit 1: \w+ could not be read/))
  // Italics mark a value that is no longer kept up to date. Labels of the unit that still answers
  // must stay upright.
  await expect.poll(() => fontOf(viewer.label('Stockroom temp'))).toBe('italic')
  await expect.poll(() => fontOf(viewer.label('Dairy 1'))).toBe('normal')
  await viewer.showList()
  expect(await fontOf(viewer.row('Dairy 1').getByText('°C'))).toBe('normal')
  await viewer.table.hover()
  // Scrolls the list down before the row of the second unit is looked at.
  await app.page.mouse.wheel(0, 5000)
  expect(await fontOf(viewer.row('Stockroom temp').getByText('°C'))).toBe('italic')

  release()
  await viewer.warning.waitFor({ state: 'hidden' })
})

test('the points of a unit that is away at login do not pass for offline', async ({ enterApp }) => {
  const app = await enterApp(VIEWER, {
    ...store(),
    async prepare(app) {
      // The clock comes first, so that the app's timers run on it from the start.
      await installClock(app)
      app.site.units[1].trouble('closed-connection', { times: Infinity })
    },
  })
  const viewer = graphicViewer(app.page)
  await viewer.label('Dairy 1').getByText('°C').waitFor()
  await viewer.warning.getByText(/Unit 1/).waitFor()

  app.site.units[1].recover()
  // The unit was missing when the app started, so its points have to be fetched after the
  // recovery, without a new login.
  await passTimeUntil(app, viewer.label('Stockroom temp').getByText('°C'))
  await viewer.warning.waitFor({ state: 'hidden' })
})

test.for(['at login', 'since'])(
  'a unit view opens without the points of a unit that is away %s, and gets them later',
  async (when, { enterApp }) => {
    const leave = ({ site }: App) => site.units[1].trouble('closed-connection', { times: Infinity })
    const app = await enterApp(VIEWER, {
      ...store(),
      async prepare(app) {
        await installClock(app)
        if (when === 'at login') leave(app)
      },
    })
    const { page, site } = app
    const viewer = graphicViewer(page)
    await viewer.tab('sitefp1.flp').waitFor()
    // For the case 'since' this is the moment the unit goes away: the tabs are there, but the unit
    // view has not been opened yet.
    leave(app)
    await viewer.tab('sitefp1.flp').click()
    await viewer.label('Plant room temp').getByText('°C').waitFor()
    const warning = page.getByRole('alert').filter({ hasText: /Unit 1: \w+ could not be read/ })
    await warning.getByRole('button', { name: en.t4811 }).waitFor()

    // A read that is again without that unit's points leaves the labels alive.
    const fileReads = site.units[0].commands('get_file').length
    await viewer.button(en.t4811).click()
    // Waits until the view's file is really asked for again. Without this, the new value below
    // could arrive on the labels of the first read and prove nothing about the second.
    await expect.poll(() => site.units[0].commands('get_file').length).toBeGreaterThan(fileReads)
    site.units[0].device('Plant room temp').value = 31.5
    await passTimeUntil(app, viewer.label('Plant room temp').getByText('31.5 °C'))

    site.units[1].recover()
    await passTimeUntil(app, viewer.label('Stockroom temp').getByText('°C'))
    await warning.waitFor({ state: 'hidden' })
  },
)

test('a unit that hangs holds a unit view back for a moment only', async ({ enterApp }) => {
  const app = await enterApp(VIEWER, { ...store(), prepare: installClock })
  const { page, site } = app
  const [main, annex] = site.units
  const viewer = graphicViewer(page)
  await viewer.tab('sitefp1.flp').waitFor()
  annex.hold({ times: Infinity })
  // Counted before the click, so that the rise afterwards shows that opening the view has begun
  // its reads. Time may move only then, or it would pass before there is anything to wait for.
  const asked = main.commands('read_sensors').length
  await viewer.tab('sitefp1.flp').click()
  await expect.poll(() => main.commands('read_sensors').length).toBeGreaterThan(asked)

  // Less than the time limit of its reads.
  await page.clock.fastForward(12_000)
  // The main unit's points are shown although the other unit has neither answered nor failed, and
  // the button to read again is offered for the rest.
  await viewer.label('Plant room temp').getByText('°C').waitFor()
  await viewer.button(en.t4811).waitFor()
  // Ends the hold as well, since the function that `hold` returned was not kept.
  annex.recover()
  await passTimeUntil(app, viewer.label('Stockroom temp').getByText('°C'))
})

test('details, zoom, text size, and the list from view to view', async ({ enterApp }) => {
  const { page } = await enterApp(VIEWER, store())
  const viewer = graphicViewer(page)
  const label = viewer.label('Frozen food 3')
  const widthOf = async () => (await viewer.picture.boundingBox())?.width ?? 0
  await label.getByAltText('Alarm').waitFor()
  await viewer.button(en.t4911).click()
  expect(await label.evaluate(({ style }) => style.fontSize)).toBe('16px')

  // Measured before the zoom, as the measure for both the enlarged picture and the return to the
  // fitted one.
  const fitted = await widthOf()
  // One double click does two things: it zooms in on the label and opens its details.
  await label.dblclick()
  await expect.poll(widthOf).toBeGreaterThan(fitted * 2)
  await viewer.details.getByText('-22.0 °C').waitFor()
  await viewer.details.getByTestId('history-chart').waitFor()
  expect(await viewer.details.getByRole('link').getAttribute('href')).toMatch(/refrig_.*status/)
  await viewer.button('Close').click()
  await viewer.button(en.t4752).click()
  // Zero digits allow a difference of less than half a pixel, which leaves room for rounding in
  // the layout.
  await expect.poll(widthOf).toBeCloseTo(fitted, 0)

  await viewer.showList()
  await viewer.row('Deli counter').getByText(en.t128).waitFor()
  await viewer.tab('Plant room').click()
  await viewer
    .row('Plant room fan')
    .getByText(/\d-\d\.\d/)
    .waitFor()
  // The list stays open when the view changes, because the address carries it along.
  expect(page.url()).toContain(`${viewRoute('Plant room')}?listview=true`)
  // Roof is nested in Plant room, and sub-views get no tab of their own.
  expect(await viewer.tab('Roof').count()).toBe(0)
})

test('a unit view that comes late is kept, and one that failed is read again', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp(VIEWER, store())
  const [main] = site.units
  const viewer = graphicViewer(page)
  const countReads = () =>
    main.commands('get_file').filter(({ attributes }) => attributes.filename === 'sitefp1.flp')
      .length

  // Fails one read only. Opening the tab a second time must ask the unit again and not repeat the
  // remembered failure.
  main.trouble('http-500', UNIT_FILE)
  await viewer.tab('sitefp1.flp').click()
  await page.getByRole('main').getByText(en.t3818).waitFor()
  await viewer.tab('Sales floor').click()
  await viewer.label('Dairy 2').waitFor()

  const release = main.hold(UNIT_FILE)
  await viewer.tab('sitefp1.flp').click()
  await expect.poll(countReads).toBe(2)
  // Leaves the unit view while its file is still held. When the file arrives, it must not take the
  // screen from Plant room.
  await viewer.tab('Plant room').click()
  release()
  await expect.poll(() => main.commands('read_device_params').length).toBeGreaterThan(0)
  await viewer.label('Main incomer').getByText(/\d/).waitFor()
  expect(await viewer.tab('Plant room').getAttribute('aria-current')).toBe('true')

  const reads = countReads()
  await page.goBack()
  await viewer.label('Rail heat').getByText('On').waitFor()
  expect(await viewer.labels.getByText('N/A').count()).toBe(1)
  // Going back shows the unit view from the file that came late, so it was kept although nobody
  // was looking at it.
  expect(countReads()).toBe(reads)
})

test('a failed read never passes for a site without views', async ({ enterApp }) => {
  const { page, site } = await enterApp(VIEWER, {
    ...store(),
    prepare({ site }) {
      site.units[0].trouble('http-500', STORAGE)
      // The listing fails until `recover`, whereas the storage fails once. Both failures must be
      // told, as an empty viewer would look like a site that has no views.
      site.units[0].trouble('http-500', { ...LISTING, times: Infinity })
    },
  })
  await page.getByText(en.t3818).waitFor()
  await page.getByRole('main').getByText(en.t959).waitFor()
  site.units[0].recover()
  await page.getByTestId('contentError-retry-button').click()
  await graphicViewer(page).liveLabels.first().waitFor()
})

test('on a phone, arrows step through the views, also from an unknown one', async ({
  enterApp,
}) => {
  const context = { viewport: { width: 390, height: 700 } }
  // The name is a UTF-8 sequence that breaks off, which decodeURIComponent rejects with an error.
  // The viewer must treat it as an unknown view and still let the arrows lead to a real one.
  const { page } = await enterApp(`${VIEWER}/%E0%A4`, { ...store(), context })
  const viewer = graphicViewer(page)
  await page.getByText(en.t4915).waitFor()
  await page.getByTestId('next-arrow').click()
  await viewer.label('Dairy 1').getByText('°C').waitFor()

  await viewer.showList()
  const value = await viewer.row('Dairy 1').getByText('°C').boundingBox()
  // The right edge of the value, its x plus its width, must lie within the 390 pixels of the
  // screen.
  expect(Number(value?.x) + Number(value?.width)).toBeLessThanOrEqual(390)
  await page.getByTestId('prev-arrow').click()
  await viewer.row('Rail heat').waitFor()
})

test("the embedded build shows the unit's views, and offers no import", async ({ enterApp }) => {
  const { page } = await enterApp(VIEWER, { site: stillSupermarket(), embedded: true })
  await graphicViewer(page).liveLabels.first().waitFor()
  expect(await graphicViewer(page).selector.getByRole('button').allInnerTexts()).toEqual([
    'plant_flp.flp',
    'sitefp1.flp',
  ])

  // Enters once more without the supermarket, to meet a unit that has no views to show.
  const empty = await enterApp(VIEWER, { embedded: true })
  await empty.page.getByText(en.t3088).waitFor()
  expect(await empty.page.getByRole('button', { name: en.t3027 }).isDisabled()).toBe(true)
})

// The version that tells of such files is kept from this user.
test('a store manager sees the views that the unit stores, or that there are none', async ({
  enterApp,
}) => {
  const options = { site: stillSupermarket(), embedded: true, user: USERS.manager }
  const { page } = await enterApp(VIEWER, options)
  await graphicViewer(page).liveLabels.first().waitFor()

  const refused = await enterApp(VIEWER, {
    ...options,
    prepare({ site }) {
      // For this user a refused listing reads as a unit without views, not as a failed read.
      site.units[0].trouble({ error: XmlErrorCode.READ_FILE }, { ...LISTING, times: Infinity })
    },
  })
  await refused.page.getByText(en.t3088).waitFor()
})

test('a list of unit views that never comes is told like any other read, and asked for again', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp(VIEWER, {
    site: stillSupermarket(),
    embedded: true,
    user: USERS.manager,
    async prepare({ page, site }) {
      site.units[0].trouble('no-answer', LISTING)
      await page.clock.install()
    },
  })
  // The read must have reached the unit before the clock jumps, since its time limit runs only
  // from when it is sent. The fault covers one request, so the repeated one is answered.
  await expect.poll(() => site.units[0].commands('get_file')).toHaveLength(1)
  await page.clock.fastForward(READ_TIME_LIMIT_MS)
  await graphicViewer(page).button(en.t4811).click()
  await graphicViewer(page).liveLabels.first().waitFor()
})
