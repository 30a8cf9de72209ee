/*
 * Checks that a user who does something every few minutes keeps the session, and that a page left
 * alone loses it although it goes on polling. `workOn` carries the tests: it logs in, lets the
 * test's `Work` prepare a screen, then alternates between advancing the units' clock, one action
 * and the page's polls. It returns the layout once the outcome shows, and the test reads the route
 * from it. Two clocks are involved, that of the simulated units and that of the page, and they are
 * moved separately.
 */
import type { Page } from 'playwright'
import { expect } from 'vitest'
import { pause } from '@/lib/pause'
import { twoUnitSite } from '../simulator/sites/smallSites'
import { openDevice } from './pages/equipment'
import { mainLayout } from './pages/mainLayout'
import { schedulesPage } from './pages/schedules'
import { enter } from './support/enter'
import { type App, test } from './support/fixtures'

/** Prepares a screen, and gives what the user then does there every five minutes. */
type Work = (app: App) => Promise<(turn: number) => Promise<unknown>>

/** Lets 25 minutes pass on the units, and the page's polls come round. */
async function workOn(route: string, begin: Work, app: App) {
  const { page, site } = app
  const layout = mainLayout(page)
  // Only successful answers count; a summary refused with an error is no sign of a living session.
  const answers = () => site.units[0].commands('alarm_summary').filter(({ error }) => error === '0')
  // Installed before the app loads, so that the timers it sets are already on the controlled
  // clock.
  await page.clock.install()
  await enter(app, route)
  await layout.siteName.waitFor()
  // The last of the reads behind a login, which count as activity too.
  const files = () => JSON.stringify(site.units[0].commands('get_file'))
  await expect.poll(files).toContain('backup_versions')
  const act = await begin(app)
  // Five turns of five minutes make 25 minutes on the units, while the page is moved forward by
  // only 20 seconds a turn, enough for its polls. The time passes before the action, so each
  // action ends an idle stretch.
  for (let turn = 0; turn < 5; turn++) {
    site.advanceClock(5 * 60_000)
    await act(turn)
    await page.clock.fastForward(20_000)
    // The units are to hear of each turn in its own time.
    await pause(300)
  }
  // The login unit's polls rest while a dialog is open.
  await page.keyboard.press('Escape')
  const before = answers().length
  // Decided means either back at the login, or at least two more good answers: with 6 before, 8
  // are needed. One alone could belong to a poll that was already under way.
  const isDecided = () => answers().length > before + 1 || layout.route() === '/login'
  await expect
    .poll(() => page.clock.fastForward(20_000).then(isDecided), { interval: 200 })
    .toBe(true)
  return layout
}

/**
 * Needs no preparation, so it gives the action straight away.
 */
const turnWheel: Work =
  async ({ page }) =>
  () =>
    page.mouse.wheel(0, 100)

test.for<[place: string, route: string, begin: Work]>([
  [
    'the devices of another unit',
    '/equipment',
    async ({ page }) => {
      const device = await openDevice(page, 'Ice cream')
      // Turns 0 to 4 open Alarms, Graph, Status, Alarms and Graph, so no turn asks for the tab
      // that is already open.
      return (turn) =>
        device.openTab((['Alarms', 'Graph', 'Status'] as const)[turn % 3] ?? 'Status')
    },
  ],
  ['the dashboard, with the wheel', '/', turnWheel],
  [
    'the schedules of another unit',
    '/schedules',
    async ({ page }) => {
      const screen = schedulesPage(page)
      await screen.chooseUnit('Annex')
      return () => screen.caption.click()
    },
  ],
  [
    'a dialog of another unit, with the alarm sound muted',
    '/schedules',
    async ({ page }) => {
      const screen = schedulesPage(page)
      await mainLayout(page).muteButton.click()
      await screen.chooseUnit('Annex')
      await screen.exportButton.click()
      // A mere key press inside the dialog is the activity here. The sound is muted beforehand,
      // while the layout's button can still be reached.
      return () => page.keyboard.press('Tab')
    },
  ],
])('who works on %s stays logged in', async ([, route, begin], { prepareApp }) => {
  const layout = await workOn(route, begin, await prepareApp())
  expect(layout.route()).not.toBe('/login')
})

test('who works stays logged in also where the login got no metadata', async ({ prepareApp }) => {
  const app = await prepareApp()
  // Set before `workOn` logs in, so that the very first request for the metadata fails.
  app.site.units[0].trouble('closed-connection', { action: 'metadata.json' })
  expect((await workOn('/', turnWheel, app)).route()).not.toBe('/login')
})

// The counterpart of the tests above: `open` prepares the screen, and the action of each turn does
// nothing. What remains is the polling, which must not prolong the session.
test.for<[place: string, route: string, open: (page: Page) => Promise<unknown>]>([
  ['the dashboard', '/', async () => {}],
  ['a device', '/equipment', (page) => openDevice(page, 'Dairy 1')],
  ['a rack', '/equipment', (page) => openDevice(page, 'Rack A')],
  ['a meter', '/equipment?device_type=meter', (page) => openDevice(page, 'Main incomer')],
  [
    'the schedules of a unit without sessions',
    '/schedules',
    (page) => schedulesPage(page).chooseUnit('Annex'),
  ],
])('%s, which nobody touches, ends its session', async ([, route, open], { prepareApp }) => {
  const meters = [{ name: 'Main incomer' }]
  // The meter is there for the row that opens "Main incomer".
  const site = twoUnitSite({ meters }, { security: 'compatible' })
  const layout = await workOn(
    route,
    async ({ page }) => {
      await open(page)
      return async () => {}
    },
    await prepareApp({ site }),
  )
  // Polled, because `workOn` may also return on two more answers, before the page has gone to the
  // login.
  await expect.poll(layout.route).toBe('/login')
})
