/*
 * Drives the dashboard in a browser against a simulated site and checks what its tiles show while
 * reads succeed, fail and recover. A test prepares the app, enters it through one of the helpers
 * at the end, and then changes the simulated units directly or gives them trouble. The page's
 * clock is installed before the app is entered, so that polls are brought on by skipping time. A
 * change in a unit reaches a tile only with a later read, which is why the checks poll or follow a
 * wait.
 */
import type { Locator, Page } from 'playwright'
import { describe, expect } from 'vitest'
import { oneUnitSite, twoUnitSite } from '../simulator/sites/smallSites'
import { dashboardOf } from './pages/dashboard'
import { enter } from './support/enter'
import { type App, type AppOptions, test } from './support/fixtures'

/**
 * The order counts, as the titles are compared with this list as a whole.
 */
const ALL_TILES = ['Alarms', 'Refrigeration', 'HVAC', 'Lighting', 'Energy', 'Miscellaneous']

describe('the fixed dashboard', () => {
  test('shows both units, and each row leads to its own device', async ({ prepareApp }) => {
    // Two of a name at the same address, one on each unit.
    const sensors = [{ name: 'Plant room temp' }]
    // Both units get this same record, so only the unit number tells the two sensors apart. The
    // empty lists keep other points out of the misc tile, whose rows are counted below.
    const twins = { sensors, relays: [], inputs: [], variableOutputs: [] }
    const { page, dashboard } = await openDashboard(prepareApp, { site: twoUnitSite(twins, twins) })
    const [alarms, refrig] = [dashboard.tile('alarms'), dashboard.tile('refrig')]

    expect(await dashboard.titles.allTextContents()).toEqual(ALL_TILES)
    // textContent joins the cells of a row without a blank, hence 'Dairy 1Unit: 0'. The order is
    // checked too: the alarm of 14:07 stands above that of 13:41, although they come from
    // different units.
    await expect
      .poll(() => alarms.rows.allTextContents())
      .toEqual([
        expect.stringMatching(/^Dairy 1Unit: 0 - Address: .*High temperature.* 14:07/),
        expect.stringMatching(/^Ice creamUnit: 1 - Address: .*High temperature.* 13:41/),
      ])
    await refrig.row('Dairy 1').getByRole('img', { name: 'Alarm' }).waitFor()
    await refrig.row('Dairy 2').getByRole('img', { name: 'Defrost' }).waitFor()
    expect(await refrig.row('Ice cream').textContent()).toMatch(/-15\.2 °C.*-24\.0 °C/)

    await expect.poll(() => dashboard.tile('misc').rows.count()).toBe(2)
    // The names are equal, so the row is picked by its unit, and the address must then carry
    // misc_1.
    await dashboard.tile('misc').row('Unit: 1').click()
    await page.waitForURL(/#\/equipment\/misc_1-[\d-]+\/status$/)
    await page.goBack()
    await alarms.row('Ice cream').click()
    await page.waitForURL(/#\/alarms\/active$/)
  })

  test('polls in the background, and refreshes in the foreground', async ({ prepareApp }) => {
    const { site, dashboard } = await openDashboard(prepareApp)
    const [main] = site.units
    const [alarms, refrig, hvac] = [
      dashboard.tile('alarms'),
      dashboard.tile('refrig'),
      dashboard.tile('hvac'),
    ]
    // Gives the session_update of each such command sent to the first unit, with undefined where
    // the attribute is absent. A background poll is expected to send 'no', a refresh by button to
    // leave it out.
    const marksOf = (action: string) =>
      main.commands(action).map(({ attributes }) => attributes.session_update)
    const readTimes = () => Promise.all([refrig.updated.textContent(), hvac.updated.textContent()])
    // Without this wait the times noted next could still be those of a tile that has read nothing.
    await hvac.updated.filter({ hasText: /\d\d:\d\d:\d\d/ }).waitFor()
    const [refrigTime, hvacTime] = await readTimes()

    // Emptied in place, so that the commands of the first load do not count as polls.
    main.log.length = 0
    main.device('Dairy 1').value = 3.4
    await dashboard.skipToNextPoll()
    await refrig.row('3.4 °C').waitFor()
    // All four reads must have been seen before the log is checked for other marks, as an empty
    // log would pass that check too.
    for (const action of ['read_units', 'read_devices', 'read_hvac', 'alarm_summary']) {
      await expect.poll(() => marksOf(action)).toContain('no')
    }
    // The header's one look for newer software may still be under way.
    const polls = main.log.filter(({ action }) => !/get_file|export_software/.test(`${action}`))
    expect(polls.filter(({ attributes }) => attributes.session_update !== 'no')).toEqual([])
    // Only refrigeration data was changed, so its time has to move on, while the HVAC time stays
    // as it was although read_hvac was polled as well.
    await expect.poll(readTimes).toEqual([expect.not.stringContaining(`${refrigTime}`), hvacTime])

    main.device('Dairy 1').value = 2.2
    main.raiseAlarm({ name: 'Door open', device: 'Dairy 2' })
    await refrig.refreshButton.click()
    await refrig.row('2.2 °C').waitFor()
    await alarms.refreshButton.click()
    await alarms.row('Door open').waitFor()
    // The log still holds the polls with 'no', so this looks for at least one command without the
    // mark.
    for (const action of ['read_devices', 'alarm_summary']) {
      await expect.poll(() => marksOf(action)).toContain(undefined)
    }
  })

  test("a controller's own words for off line and defrost are understood", async ({
    prepareApp,
  }) => {
    const { site, dashboard } = await openDashboard(prepareApp)
    const hvac = dashboard.tile('hvac')
    // The defrost attribute is 0, yet the row has to bear the Defrost image. The value OffLn must
    // come out as '-', while s14 is shown as it stands.
    const device = '<device host="0" name="Roof" value="OffLn" status="s14" defrost="0"/>'
    site.units[0].trouble(
      { reply: `<resp error="0">${device}</resp>` },
      { action: 'read_hvac', times: Infinity },
    )

    await hvac.refreshButton.click()
    await hvac.row('Roof').getByRole('img', { name: 'Defrost' }).waitFor()
    expect(await hvac.row('Roof').getByRole('link').allTextContents()).toEqual([
      'RoofUnit: 0',
      '-',
      's14',
    ])
  })

  test('a maximised tile fills the page, however far that is scrolled', async ({ prepareApp }) => {
    const { page, url, dashboard } = await openDashboard(prepareApp, {
      context: { viewport: { width: 400, height: 800 } },
    })
    const misc = dashboard.tile('misc')
    // Starts with a parameter of its own to show both steps: maximising appends to the query, and
    // restoring ends at the bare '#/'.
    await page.goto(`${url}#/?from=mail`)

    await misc.maximizeButton.click()
    await page.waitForURL(`${url}#/?from=mail&maximized=misc`)
    await expect.poll(async () => (await boxOf(misc.box)).width).toBe(400)
    const { y, height } = await boxOf(misc.box)
    // A bounding box is measured from the viewport, so a tile that had moved with the scrolled
    // page would miss these bounds. Its lower edge must meet the window's at 800, with less than
    // 150 left above it for the rest of the page.
    expect([y > 0 && y < 150, y + height]).toEqual([true, 800])

    await misc.restoreButton.click()
    await page.waitForURL(`${url}#/`)
    await expect.poll(async () => (await boxOf(misc.box)).height).toBe(350)
  })
})

describe('when a unit fails', () => {
  test('no tile says that there is nothing before it knows', async ({ prepareApp }) => {
    const app = await prepareApp({ site: oneUnitSite({ alarms: [] }) })
    const [main] = app.site.units
    // An unanswered read differs from a failed one: the HVAC tile is still undecided when the two
    // tiles with a 500 have already given up.
    main.trouble('no-answer', { action: 'read_hvac' })
    main.trouble('http-500', { action: 'read_misc', times: Infinity })
    main.trouble('http-500', { action: 'alarm_summary', times: Infinity })
    const dashboard = await enterDashboard(app)
    const hvac = dashboard.tile('hvac')

    await dashboard.tile('refrig').row('Dairy 1').waitFor()
    for (const name of ['alarms', 'misc'] as const) {
      expect(await dashboard.tile(name).placeholder.textContent()).toBe('Loading failed')
    }
    // Neither failure nor emptiness may be claimed yet. Only after skipped time does the missing
    // answer count as a failure.
    expect(await hvac.placeholder.count()).toBe(0)
    await pollUntil(app.page, hvac.placeholder.getByText('Loading failed'))

    main.recover()
    await pollUntil(app.page, hvac.row('Sales floor RTU'))
    await pollUntil(app.page, dashboard.tile('misc').row('Cold room door'))
    // The site has no alarms from the start, but the tile may say so only once a read has
    // succeeded.
    await pollUntil(app.page, dashboard.tile('alarms').placeholder.getByText('No alarms'))
  })

  test.for([
    { away: 0, label: 'Unit 0: Main' },
    { away: 1, label: 'Unit 1: Annex' },
  ] as const)('$label goes away and comes back', async ({ away, label }, { prepareApp }) => {
    // Only the annex has a meter.
    const record = twoUnitSite({ meters: [] }, { meters: [{ name: 'Annex meter' }] })
    const { page, site, dashboard } = await openDashboard(prepareApp, { site: record })
    const [alarms, refrig] = [dashboard.tile('alarms'), dashboard.tile('refrig')]
    const warnings = [dashboard.unreadUnits, refrig.staleWarning, alarms.staleWarning]
    const [main] = site.units

    // No action is named, so the trouble is not confined to one kind of read.
    site.units[away].trouble('closed-connection', { times: Infinity })
    for (const warning of warnings) await pollUntil(page, warning)
    expect(await dashboard.unreadUnits.textContent()).toMatch(`${label} could not be read`)
    expect(await dashboard.titles.allTextContents()).toEqual(ALL_TILES)
    // The rows read before the failure stay under the warnings, whichever unit is away.
    expect([await alarms.rows.count(), await refrig.row('Dairy 1').count()]).toEqual([2, 1])

    site.units[away].recover()
    main.device('Dairy 1').value = 3.4
    // Takes the alarm rows from two to one, which shows that the kept rows gave way to a new read.
    main.clearAlarm(1043)
    for (const warning of warnings) await pollUntil(page, warning, 'detached')
    await refrig.row('3.4 °C').waitFor()
    await expect.poll(() => alarms.rows.count()).toBe(1)
  })

  test('rows kept from an earlier visit are not passed off as new', async ({ prepareApp }) => {
    const { page, site, dashboard } = await openDashboard(prepareApp)
    const [main] = site.units
    const [refrig, hvac] = [dashboard.tile('refrig'), dashboard.tile('hvac')]
    await refrig.row('Dairy 1').click()
    await refrig.box.waitFor({ state: 'detached' })

    main.device('Dairy 1').value = 3.4
    // Set before the return, so that the refrigeration tile is read anew while the HVAC tile has
    // only its kept rows, and therefore a warning and no time.
    main.trouble('http-500', { action: 'read_hvac', times: Infinity })
    await page.goBack()
    await refrig.row('3.4 °C').waitFor()
    await hvac.staleWarning.waitFor()
    expect(await hvac.updated.textContent()).toBe('Updated: -')
  })
})

test('the flexible layout is kept, also after a narrow window', async ({ prepareApp }) => {
  const app = await prepareApp({ flags: { FlexibleDashboard: true } })
  const { page } = app
  // A null, an entry with an empty layout and a complete one: the dashboard has to open on this
  // mixture with no tile missing.
  const entries = [null, { id: '2', layout: {} }, { id: 13, layout: { x: 8, y: 0, w: 4, h: 1 } }]
  // The script runs at each load, so ??= is needed: a plain assignment would overwrite the
  // arranged layout at the reload below.
  await page.addInitScript(`localStorage.homeDashboardLayout ??= '${JSON.stringify(entries)}'`)
  const stored = () => page.evaluate(() => localStorage.homeDashboardLayout)
  const dashboard = await enterDashboard(app)
  await dashboard.waitUntilFilled()
  const [alarms, meter] = [dashboard.tile('alarms'), dashboard.tile('meter')]
  expect(await dashboard.titles.count()).toBe(ALL_TILES.length)
  expect((await boxOf(meter.box)).height).toBe(150)

  const [start, before] = [await boxOf(alarms.box), await stored()]
  await alarms.title.hover()
  await page.mouse.down()
  // Several small moves give the drag a path of mouse events. It ends 80 pixels beyond the tile's
  // old right edge, which has to bring the tile to x 4.
  await page.mouse.move(start.x + start.width + 80, start.y + 15, { steps: 8 })
  await page.mouse.up()
  // Waits until the move is stored, so that the resize starts from a settled layout.
  await expect.poll(stored).not.toBe(before)
  await alarms.resizeHandle.hover()
  const corner = await boxOf(alarms.resizeHandle)
  await page.mouse.down()
  await page.mouse.move(corner.x + 10, corner.y - 150, { steps: 4 })
  await page.mouse.up()
  await expect.poll(stored).toContain('"h":2')
  const arranged = await stored()
  expect(JSON.parse(arranged)).toContainEqual({
    id: 'alarms',
    layout: { x: 4, y: expect.any(Number), w: 4, h: 2, isResizable: true },
  })

  await page.setViewportSize({ width: 400, height: 800 })
  await expect.poll(async () => (await boxOf(alarms.box)).x).toBeLessThan(20)
  await alarms.maximizeButton.click()
  await expect.poll(() => dashboard.titles.allTextContents()).toEqual(['Alarms'])
  await alarms.restoreButton.click()
  await meter.box.waitFor()
  // Neither the single column of the narrow window nor maximising may be written over the user's
  // arrangement.
  expect(await stored()).toBe(arranged)

  await page.setViewportSize({ width: 1280, height: 800 })
  await page.reload()
  await expect.poll(async () => (await boxOf(alarms.box)).x).toBeGreaterThan(start.width)
})

/**
 * For tests that start from a full dashboard. Where reads fail from the beginning, enterDashboard
 * is used instead, as it does not wait for filled tiles.
 */
async function openDashboard(
  prepare: (options?: AppOptions) => Promise<App>,
  options?: AppOptions,
) {
  const app = await prepare(options)
  const dashboard = await enterDashboard(app)
  await dashboard.waitUntilFilled()
  return { ...app, dashboard }
}

async function enterDashboard(app: App) {
  await app.page.clock.install()
  await enter(app)
  return dashboardOf(app.page)
}

/** Skips from poll to poll, and leaves the units the time to answer each. */
async function pollUntil(page: Page, element: Locator, state: 'visible' | 'detached' = 'visible') {
  // Turns a timeout into false, so that the loop can go on to the next poll.
  const isReached = (timeout: number) =>
    element.waitFor({ state, timeout }).then(
      () => true,
      () => false,
    )
  // Looks for 300 ms first, then for 2 seconds after each skip, with four skips at most.
  for (let turn = 0; turn < 4 && !(await isReached(turn ? 2000 : 300)); turn++) {
    await dashboardOf(page).skipToNextPoll()
  }
  // Gives the answer to the last skip its time, and throws if the state was never reached.
  await element.waitFor({ state })
}

async function boxOf(element: Locator) {
  const box = await element.boundingBox()
  if (!box) throw new Error('The element is not shown')
  return box
}
