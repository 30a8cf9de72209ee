import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { olderSite, twoUnitSite } from '../simulator/sites/smallSites'
import { USERS } from '../simulator/sites/users'
import { dashboardOf } from './pages/dashboard'
import { equipmentList } from './pages/equipment'
import { logIn, loginPage, readTraces } from './pages/loginPage'
import { alarmPreferences, deviceSelector, mainLayout } from './pages/mainLayout'
import { test } from './support/fixtures'

test('every tile leads to its screen', async ({ enterApp }) => {
  const app = await enterApp('/', { settings: { SCADA_STORAGE: 'xml' } })
  const layout = mainLayout(app.page)
  expect(await layout.siteName.innerText()).toBe('Store 7')

  for (const [tile, route] of [
    ['Devices', '/equipment?device_type=refrig'],
    ['Schedules', '/schedules/store-hours/calendarview'],
    ['History', '/history'],
    ['Reports', '/reports'],
    ['Graphic editor', '/graphic-editor'],
    ['Configuration', '/configuration/20091-0'],
    ['System', '/system/software-management'],
    ['Dashboard', '/'],
  ] as const) {
    await layout.goTo(tile)
    await expectScreen(layout, route, tile)
  }
})

test('every menu entry and tab leads to its screen', async ({ enterApp }) => {
  const app = await enterApp('/', { settings: { SCADA_STORAGE: 'xml' } })
  const layout = mainLayout(app.page)
  await layout.tab('Graphic views').click()
  await expectScreen(layout, '/graphic-viewer', 'Graphic views')

  for (const [entry, route] of [
    ['Site information', '/info/site'],
    ['Unit information', '/info/unit/20105-0'],
    ['About', '/information/releaseNotes'],
  ] as const) {
    await layout.choose('Information', entry)
    await expectScreen(layout, route, entry)
  }

  await layout.alarmCount.click()
  await expectScreen(layout, '/alarms/active', en.t0)
  for (const [tab, route] of [
    [en.t191, '/alarms/acked'],
    [en.t1, '/alarms/cleared'],
    [en.t231, '/alarms/status/20027/20027-0'],
  ] as const) {
    await layout.tab(tab).click()
    await expectScreen(layout, route, tab)
  }

  await layout.homeButton.click()
  await expectScreen(layout, '/', 'Dashboard')
  const dialog = app.page.getByRole('dialog')
  await layout.choose('Settings', 'Browser certificate')
  await dialog.getByText('BEGIN CERTIFICATE').waitFor()
  await app.page.goBack()
  await dialog.waitFor({ state: 'detached' })
  await alarmPreferences(app.page).open()
  await dialog.waitFor()
  await app.page.goBack()
  await dialog.waitFor({ state: 'detached' })
})

test('Back takes away the menu that lies over the page, and leads one page back', async ({
  enterApp,
}) => {
  const { page } = await enterApp('/', { context: { viewport: { width: 390, height: 844 } } })
  const layout = mainLayout(page)
  const selector = deviceSelector(page)
  for (const tile of ['History', 'Reports', 'Devices']) await layout.goTo(tile)
  await equipmentList(page).open('Dairy 1')
  await selector.next.click()
  await selector.current.getByText('Dairy 2').waitFor()
  await selector.current.click()
  await selector.row('Fresh meat').waitFor()
  await page.goBack()
  await selector.row('Fresh meat').waitFor({ state: 'hidden' })
  await selector.current.getByText('Dairy 1').waitFor()

  await page.goBack()
  await layout.menuButton('User Info').click()
  await layout.menuEntries.first().waitFor()
  await page.goBack()
  await expect.poll(() => layout.menuEntries.count()).toBe(0)
  await expect.poll(layout.route).toBe('/reports')

  await layout.openSideMenu()
  await page.goBack()
  await layout.sideMenu.waitFor({ state: 'hidden' })
  await expect.poll(layout.route).toBe('/history')
  await page.goBack()
  await expect.poll(layout.route).toBe('/')
})

test('the menus offer what the flags and an older unit allow, also to the keyboard', async ({
  enterApp,
}) => {
  const flags = { AlarmManagement: false, UnitInfos: false, History: false }
  const app = await enterApp('/', { site: olderSite(), flags })
  const { keyboard } = app.page
  const layout = mainLayout(app.page)

  await layout.openSideMenu()
  const tiles = await layout.tiles.allTextContents()
  expect(tiles.join()).toBe(
    'Dashboard,Devices,Schedules,Reports,Configuration,System,Device integration',
  )
  expect(await layout.tile('Device integration').isDisabled()).toBe(true)
  expect(await layout.alarmCount.or(layout.menuButton('Information')).count()).toBe(0)
  await keyboard.press('Escape')

  await layout.menuButton('Settings').press('Enter')
  await expect.poll(() => layout.menuEntries.allInnerTexts()).toEqual(['Alarm sound settings'])
  await keyboard.press('Escape')
  await expect.poll(() => layout.menuEntries.count()).toBe(0)

  for (const key of ['Tab', 'Enter', 'End', 'Enter']) await keyboard.press(key)
  await loginPage(app.page).form.waitFor()
})

test('the header steps through the devices of a kind, and keeps the tab', async ({ enterApp }) => {
  const app = await enterApp()
  const layout = mainLayout(app.page)
  const selector = deviceSelector(app.page)
  const expectDevice = (name: string) =>
    expect.poll(() => selector.current.innerText()).toMatch(name)

  await dashboardOf(app.page).tile('refrig').row('Condenser A').click()
  await layout.tab('Settings').click()
  await layout.activeTab.getByText('Settings').waitFor()
  await selector.next.click()
  await expectDevice('Rack A / Suction MT')
  await selector.current.click()
  await selector.row('Dairy 2').click()
  await expectDevice('Rack A / Suction MT / Dairy 2')
  expect(layout.route()).toMatch(/^\/equipment\/refrig_.*\/settings$/)
  await app.page.goBack()
  await expect.poll(() => selector.current.innerText()).toBe('Rack A / Suction MT')

  // These are listed under headings, which have no page.
  await layout.homeButton.click()
  await dashboardOf(app.page).tile('misc').row('Door air curtain').click()
  await selector.next.click()
  await expectDevice('Sensors / Plant room temp')
  await selector.previous.click()
  await expectDevice('Door air curtain')

  const settings = layout.route().replace('status', 'settings')
  const reads = () => app.site.units[0].commands('read_misc').length
  const readsBefore = reads()
  await app.page.goto(`#${settings}?isbdPtSelected=true`)
  await expect.poll(layout.route).toBe(settings)
  await expect.poll(reads).toBeGreaterThan(readsBefore)

  await app.page.setViewportSize({ width: 320, height: 800 })
  await layout.siteName.waitFor({ state: 'detached' })
  await expectDevice('Door air curtain')
  const [arrow, bell] = await Promise.all(
    [selector.next, layout.alarmCount].map((part) => part.boundingBox()),
  )
  expect(bell?.x).toBeGreaterThanOrEqual(Number(arrow?.x) + Number(arrow?.width))
  expect(Number(bell?.x) + Number(bell?.width)).toBeLessThanOrEqual(320)
})

test('a banner names the oldest software of the site', async ({ enterApp }) => {
  const site = twoUnitSite({ software: 'G09.000.120' }, { software: 'G09.000.100' })
  const app = await enterApp('/', { site })
  expect(await mainLayout(app.page).softwareWarning.innerText()).toContain(
    'G09.000.100. Recommended version: G09.000.141.',
  )
})

test('software that is too old ends the session', async ({ openApp }) => {
  const app = await openApp({ site: olderSite({ software: 'G08.010' }) })
  const { page } = app
  await logIn(app)
  await page.getByText(en.t2202).waitFor()
  expect(await mainLayout(page).header.count()).toBe(0)
  await expect.poll(() => page.evaluate(() => sessionStorage.length)).toBe(0)

  await page.getByRole('button', { name: 'Retry' }).click()
  await loginPage(page).form.waitFor()
})

test('with one of two units dead, the other is watched and logged out', async ({ openApp }) => {
  const app = await openApp()
  const layout = mainLayout(app.page)
  app.site.units[1]?.restart(Infinity)
  await logIn(app)

  await expect.poll(() => layout.alarmBadge.innerText()).toBe('1')
  await layout.logOut()
  await loginPage(app.page).form.waitFor()
  await expect.poll(() => app.site.units[0].sessions.size).toBe(0)
})

test('a lost session is noticed on a page that reads nothing itself', async ({ prepareApp }) => {
  const app = await prepareApp()
  const { page, site } = app
  const layout = mainLayout(page)
  await page.clock.install()
  await page.goto(app.url)
  await logIn(app)
  await layout.alarmBadge.waitFor()
  await layout.goTo('History')

  site.units[0].trouble(
    { error: XmlErrorCode.INVALID_USER_REQUEST },
    { action: 'alarm_summary', times: Infinity },
  )
  await page.clock.fastForward(18_000)
  await page.getByText(en.t2100).waitFor()

  site.units[0].recover()
  site.units[0].raiseAlarm({ name: 'Power failure' })
  await logIn(app)
  await expect.poll(() => layout.alarmBadge.innerText()).toBe('3')
})

test('the logout reaches every unit once and leaves nothing of the login', async ({ openApp }) => {
  const app = await openApp()
  const { page, site } = app
  const layout = mainLayout(page)
  await logIn(app)
  await dashboardOf(page).waitUntilFilled()
  await layout.muteButton.click()
  const tokens = site.units.flatMap((unit) => [...unit.sessions.keys()])
  expect(tokens).toHaveLength(2)

  await layout.logOut()
  await loginPage(page).form.waitFor()
  expect(layout.route()).toBe('/login')
  await expect
    .poll(() =>
      page.evaluate(() =>
        Object.keys(sessionStorage)
          .filter((key) => sessionStorage[key])
          .sort(),
      ),
    )
    .toEqual(['FullLanguage', 'xmlBackendProtocol'])
  for (const unit of site.units) {
    expect(unit.log.filter(({ attributes }) => attributes.session_cmd === 'clear')).toHaveLength(1)
    expect(unit.sessions.size).toBe(0)
  }
  const traces = await readTraces(page)
  for (const secret of [...tokens, USERS.supervisor.password]) expect(traces).not.toContain(secret)

  // Neither the mute nor the cached alarms await the next user.
  site.units[0].clearAlarm(1043)
  await logIn(app)
  await layout.muteButton.waitFor()
  expect(await layout.alarmBadge.innerText()).toBe('1')
})

function expectScreen(layout: ReturnType<typeof mainLayout>, route: string, tab: string) {
  const shown = async () => [layout.route(), await layout.activeTab.innerText()]
  return expect.poll(shown).toEqual([route, tab])
}
