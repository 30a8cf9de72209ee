import type { Route } from 'playwright'
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { SessionKey } from '@/unit/wire/sessionEntries'
import { siteForTest } from '../simulator/siteForTest'
import { HACCP_SOFTWARE } from '../simulator/sites/shorthand'
import { oneUnitSite, twoUnitSite } from '../simulator/sites/smallSites'
import { stillSupermarket } from '../simulator/sites/supermarket'
import type { Bend } from '../simulator/wire/bend'
import { recentSites } from './pages/addressBook'
import { dashboardOf } from './pages/dashboard'
import { historySection, openDevice } from './pages/equipment'
import { logIn, loginPage, submitLogin } from './pages/loginPage'
import { alarmPreferences, mainLayout } from './pages/mainLayout'
import { haccpPage } from './pages/reports'
import { type App, test } from './support/fixtures'

const SESSION_LOST = { error: XmlErrorCode.INVALID_USER_REQUEST }

test('a lost session takes its dialog along, and the next site shows nothing of it', async ({
  prepareApp,
}) => {
  const app = await prepareApp()
  const { page } = app
  const layout = mainLayout(page)
  const other = await siteForTest({ ...oneUnitSite({ alarms: [] }), storeName: 'Harbour' })
  await page.clock.install()
  await page.goto(app.url)
  await logIn(app)
  await layout.muteButton.waitFor()
  await alarmPreferences(page).open()
  await page.getByRole('dialog').waitFor()

  app.site.units[0].trouble(SESSION_LOST, { times: Infinity })
  await expect
    .poll(() => page.clock.fastForward(6_000).then(() => loginPage(page).form.count()))
    .toBe(1)
  expect(await loginPage(page).error.count()).toBe(0)
  await page.getByRole('dialog').waitFor({ state: 'detached' })

  await logIn({ ...app, site: other })
  await dashboardOf(page).tile('alarms').placeholder.getByText(en.t33).waitFor()
  expect(await layout.siteName.innerText()).toBe('Harbour')
  expect([await layout.alarmBadge.count(), await layout.muteButton.isVisible()]).toEqual([0, false])
})

test('a session that is lost while the site loads frees the form', async ({ openApp }) => {
  const app = await openApp()
  const [main] = app.site.units
  main.trouble('no-answer', { action: 'read_units' })
  main.trouble(SESSION_LOST, { action: 'read_list' })

  await submitLogin(app)
  await loginPage(app.page).error.getByText(en.t2100).waitFor()
  await logIn(app)
})

test('a late refusal of the former login does not end the next one', async ({ openApp }) => {
  const app = await openApp()
  const { page } = app
  const [main] = app.site.units
  const layout = mainLayout(page)
  const held: Route[] = []
  await page.route(main.url, (route) =>
    route.request().postData()?.includes('read_hvac') && held.length === 0
      ? held.push(route)
      : route.fallback(),
  )
  await logIn(app)
  await expect.poll(() => held.length).toBe(1)
  await layout.logOut()
  await logIn(app)

  // Its token has been cleared by now.
  await held[0]?.fallback()
  await expect.poll(() => main.commands('read_hvac').map(({ error }) => error)).toContain('100')
  await layout.goTo('History')
  expect([layout.route(), await page.getByText(en.t2100).count()]).toEqual(['/history', 0])
})

test('a unit that hung through many changes of screen is reached again without a reload', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp('/', {
    site: oneUnitSite(),
    prepare: (app) => app.page.clock.install(),
  })
  const [main] = site.units
  const dashboard = dashboardOf(page)
  await dashboard.waitUntilFilled()

  main.trouble('no-answer', { times: Infinity })
  main.log.length = 0
  // Each change of screen reads the home-screen setting, and so takes one of six connections.
  const changeScreen = () => page.evaluate(() => location.assign(`#/?visit=${Math.random()}`))
  await expect.poll(() => changeScreen().then(() => main.log.length)).toBe(6)

  main.recover()
  main.device('Dairy 1').value = 3.4
  const newValue = dashboard.tile('refrig').row('3.4 °C')
  await expect.poll(() => dashboard.skipToNextPoll().then(() => newValue.count())).toBe(1)
})

test.for([
  ['/diagnostics', en.t900],
  ['/software-rollback', en.t900],
  ['/cleared-alarms', en.t900],
  ['/haccp', en.t66],
] as const)(
  '%s, whose file a unit may write for minutes, tells of a hung one as soon as any other page',
  async ([route, failure], { enterApp }) => {
    const { page, site, url } = await enterApp('/', {
      site: oneUnitSite({ software: HACCP_SOFTWARE }),
      prepare: ({ page }) => page.clock.install(),
    })
    await dashboardOf(page).waitUntilFilled()
    site.units[0].trouble('no-answer', { times: Infinity })
    await page.goto(`${url}#${route}`)
    await dashboardOf(page).tile('alarms').title.waitFor({ state: 'detached' })
    const refreshButton = page.getByRole('button', { name: en.t60 })
    await refreshButton.or(haccpPage(page).dayField).first().waitFor()
    await page.clock.fastForward(30_000)
    await page.getByRole('main').getByText(failure).first().waitFor()
  },
)

test('a dialog whose code does not arrive leaves the page and its alarms alone', async ({
  openApp,
  allowErrors,
}) => {
  const app = await openApp()
  const { page } = app
  allowErrors(/AlarmPreferencesModal/)
  await page.route(/AlarmPreferencesModal/, (route) => route.abort())
  await logIn(app)

  await alarmPreferences(page).open()
  await page.getByText(en.t4017).waitFor()
  await mainLayout(page).muteButton.click()
})

test('icons whose artwork did not arrive get it with the next icon', async ({
  enterApp,
  allowErrors,
}) => {
  allowErrors(/Failed to load resource|ERR_FAILED/)
  const { page } = await enterApp('/', {
    prepare: ({ page }) => page.route('**/packageGlyphs-*', (route) => route.abort()),
  })
  const blankIcons = page.getByTestId('icon').locator('svg:empty')
  await dashboardOf(page).waitUntilFilled()
  expect(await blankIcons.count()).toBeGreaterThan(0)

  await page.unrouteAll()
  await dashboardOf(page).tile('refrig').maximizeButton.click()
  await expect.poll(() => blankIcons.count()).toBe(0)
})

test('a missing script is not blamed on the unit alone', async ({ openApp, allowErrors }) => {
  const app = await openApp()
  allowErrors(/parseXml/)
  await app.page.route(/parseXml/, (route) => route.abort())

  await submitLogin(app)
  await app.page.getByText(en.t4017).waitFor()
})

test.for(['LoginPage', 'PrivateScreens', 'HomePage'])(
  'when the code of %s does not arrive, the first Retry asks for it, and the second reloads',
  async (chunk, { prepareApp, allowErrors }) => {
    const app = await prepareApp()
    const { page } = app
    const file = new RegExp(`assets/${chunk}-`)
    allowErrors(file)
    await page.route(file, (route) => route.abort())
    await page.goto(app.url)
    if (chunk !== 'LoginPage') await logIn(app)

    const retry = page.getByRole('button', { name: 'Retry' })
    await retry.click()
    await retry.waitFor()
    await page.unroute(file)
    await Promise.all([page.waitForEvent('load'), retry.click()])
    await logIn(app)
    await dashboardOf(page).waitUntilFilled()
  },
)

test("Retry fetches the code of a device's chart without a new login", async ({
  openApp,
  allowErrors,
}) => {
  const app = await openApp({ site: stillSupermarket() })
  const { page } = app
  const file = /assets\/ChartCanvas-/
  allowErrors(file)
  await page.route(file, (route) => route.abort())
  await logIn(app)
  await page.goto(`${app.url}#/equipment`)
  await openDevice(page, 'Dairy 1')

  const retry = page.getByRole('button', { name: 'Retry' })
  await retry.waitFor()
  await page.unroute(file)
  await retry.click()
  await historySection(page).chart.waitFor()
})

test.for([
  { bend: 'attributes' },
  { bend: 'twice' },
  { bend: 'missing', fields: ['name', 'store_name', 'unitNumber', 'status', 'value', 'occurDate'] },
] satisfies Bend[])(
  'replies with bent text fields are shown: $bend',
  async (bend, { enterApp }) => {
    const { page } = await enterApp('/', {
      prepare({ site }) {
        for (const unit of site.units) unit.trouble(bend, { times: Infinity })
      },
    })
    const [dashboard, layout] = [dashboardOf(page), mainLayout(page)]

    await dashboard.tile('alarms').row('Ice cream').waitFor()
    await dashboard.tile('refrig').row('-24.0 °C').waitFor()
    await layout.muteButton.waitFor()
    await layout.alarmBadge.getByText('2', { exact: true }).waitFor()
  },
)

/** Until the dashboard has read the units twice, and so has drawn the first answer. */
async function pollUnits({ page, site }: App) {
  const reads = () => site.units[0].commands('read_units').length
  const before = reads()
  await expect
    .poll(() => dashboardOf(page).skipToNextPoll().then(reads), { interval: 500 })
    .toBeGreaterThan(before + 1)
}

test('a sub-unit that the poll does not ask is not said to have failed', async ({ enterApp }) => {
  const app = await enterApp('/', {
    site: twoUnitSite({ fields: { total: '1' } }),
    prepare: ({ page }) => page.clock.install(),
  })
  const dashboard = dashboardOf(app.page)
  await dashboard.waitUntilFilled()

  await pollUnits(app)
  expect(await dashboard.unreadUnits.count()).toBe(0)
})

test('a tile only appears for devices that it will ask for', async ({ enterApp }) => {
  const meters = [{ name: 'Annex meter' }]
  const app = await enterApp('/', {
    site: twoUnitSite({ meters: [], fields: { hvac: '0' } }, { meters }),
    async prepare({ page, site }) {
      site.units[1].restart(Infinity)
      await page.clock.install()
    },
  })
  const [main, annex] = app.site.units
  const dashboard = dashboardOf(app.page)
  await dashboard.waitUntilFilled()

  // One unit gains a kind after the login; the other is away since the login.
  main.record.fields = {}
  await pollUnits(app)
  await dashboard.tile('hvac').row('Sales floor RTU').waitFor()
  expect(await dashboard.titles.allTextContents()).not.toContain('Energy')
  expect(await dashboard.unreadUnits.textContent()).toMatch('Unit 1: Annex')

  annex.recover()
  await expect.poll(() => pollUnits(app).then(() => dashboard.unreadUnits.count())).toBe(0)
  await dashboard.tile('meter').row('Annex meter').waitFor()
})

const PERSISTENT_KEYS = [
  'xmlBackendIps',
  'addressbook',
  'alarmPref',
  'homeDashboardLayout',
  'splashScreen',
  'featureFlagOverrides',
  'interfaceLanguage',
  'smProxy',
]

test.for(['{"a', 'null', '5', '{}', '[null,5,{},[]]'])(
  'stores that hold %s in every entry keep nobody out',
  async (text, { prepareApp, allowErrors }) => {
    allowErrors(/Failed to parse/)
    const app = await prepareApp({
      settings: { EXPERIMENTAL: 'true' },
      flags: { FlexibleDashboard: true },
    })
    const { page } = app
    // With a password in the store, the page would take the entries for a login.
    const sessionKeys = Object.values(SessionKey).filter((key) => key !== SessionKey.PASSWORD)
    await page.addInitScript(
      ({ text, persistentKeys, sessionKeys }) => {
        for (const key of persistentKeys) localStorage[key] = text
        for (const key of sessionKeys) sessionStorage[key] = text
      },
      { text, persistentKeys: PERSISTENT_KEYS, sessionKeys },
    )
    await page.goto(app.url)

    await recentSites(page).open()
    await recentSites(page).search.waitFor()
    await loginPage(page).tab(en.t924).click()
    await loginPage(page).address.click()
    await logIn(app)
    await dashboardOf(page).tile('refrig').row('Dairy 1').waitFor()
    await mainLayout(page).muteButton.click()
  },
)
