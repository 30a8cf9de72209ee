import type { Page } from 'playwright'
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { menuSite, olderSite, oneUnitSite, twoUnitSite } from '../simulator/sites/smallSites'
import { USERS } from '../simulator/sites/users'
import { recentSites } from './pages/addressBook'
import { alarmList } from './pages/alarms'
import { configurationRows } from './pages/configurationRows'
import { logIn, loginPage, passwordDialog, readTraces, submitLogin } from './pages/loginPage'
import { mainLayout } from './pages/mainLayout'
import { type App, test } from './support/fixtures'

test.for([
  { scheme: 'HTTP', site: olderSite() },
  { scheme: 'HTTPS', site: twoUnitSite({ security: 'enforcing' }) },
])('a login over $scheme leaves the site behind, and no password', async (given, { openApp }) => {
  const app = await openApp({ site: given.site })
  const { page } = app
  const [main] = app.site.units
  const login = loginPage(page)
  expect(await login.button.isDisabled()).toBe(true)

  await logIn(app)

  expect(main.commands('getauth')).toMatchObject([{ secure: given.scheme === 'HTTPS' }])
  await expect
    .poll(() => page.evaluate('JSON.parse(localStorage.addressbook).data'))
    .toMatchObject([{ ipAddress: main.host, user: 'Supervisor', name: given.site.storeName }])
  await expect.poll(() => page.evaluate('document.cookie')).toContain('Supervisor')
  expect(await readTraces(page)).not.toContain(USERS.supervisor.password)

  await page.reload()
  await login.address.getByText(main.host).waitFor()
  await login.user.fill(USERS.supervisor.user)
  await login.password.fill(USERS.supervisor.password)
  await login.password.press('Enter')
  await page.getByTestId('appLayout-header').waitFor()
})

test('a tab that was reopened or copied lets nobody in without the password', async ({
  openApp,
}) => {
  const app = await openApp({ site: oneUnitSite({ security: 'enforcing' }) })
  const { page } = app
  // Left by a user of the units' older interface.
  await page.evaluate("sessionStorage.unitXMLURL = 'https://10.0.0.5/xml.cgi'")
  await logIn(app)

  async function tryToGetIn(tab: Page) {
    await loginPage(tab).form.waitFor()
    // With this, the units' older interface hands its user over.
    await tab.evaluate("sessionStorage.Password = ''")
    await tab.reload()
    // It would be locked while the site loads.
    await loginPage(tab).user.fill(USERS.supervisor.user)
  }
  const copy = page.waitForEvent('popup')
  await page.evaluate('void window.open(location.href)')
  await tryToGetIn(await copy)

  // The first tab works on beside its copy.
  await mainLayout(page).alarmCount.click()
  await alarmList(page).row('Dairy 1').waitFor()
  await page.reload()
  await tryToGetIn(page)
})

test('every failure is named, and the next try can follow at once', async ({ openApp }) => {
  const app = await openApp({ settings: { TARGET_ACCESS_LEVEL: 'STOREMANAGER' } })
  const [main] = app.site.units
  const login = loginPage(app.page)
  const seeError = (text: string) => login.error.getByText(text).waitFor()

  await submitLogin(app, { user: { user: 'Manager', password: 'wrong' } })
  await seeError(en.t2258)
  await expect.poll(() => login.password.evaluate((field) => field.matches(':focus'))).toBe(true)

  await login.error.getByRole('button').click()
  await login.button.click()
  await seeError(en.t2258)

  await submitLogin(app)
  await seeError(en.t3117.replace('{{targetLevel}}', 'STOREMANAGER'))

  main.trouble({ error: XmlErrorCode.DATA_ACCESS, message: 'Busy: try later.' })
  await submitLogin(app, { user: USERS.manager })
  await seeError('Busy: try later.')
  expect(await login.warning.count()).toBe(0)

  main.trouble('closed-connection', { times: Infinity })
  await login.button.click()
  await seeError(en.t2259)
  expect(await login.warning.getByRole('link').getAttribute('href')).toBe(
    `https://${main.host}/?qywlogin=true`,
  )

  main.recover()
  await logIn(app, { user: USERS.manager })
})

test('a site that does not load frees the form, and its user goes to no other address', async ({
  openApp,
}) => {
  const app = await openApp()
  const [main, annex] = app.site.units
  const login = loginPage(app.page)
  const answer = holdBackLogin(main)
  main.trouble('http-500', { action: 'read_units' })

  await submitLogin(app)
  for (const control of [login.protocol, login.password, login.button]) {
    expect(await control.isDisabled()).toBe(true)
  }
  expect(await app.page.getByRole('tab', { disabled: true }).count()).toBe(3)
  answer()
  await login.error.getByText(en.t4014).waitFor()

  await logIn(app, { address: annex.host, user: USERS.manager })
  expect(annex.log[0]?.attributes).toMatchObject({ action: 'getauth', user: 'Manager' })
  expect(JSON.stringify(annex.log)).not.toContain(USERS.supervisor.password)
})

test("a refused site load is explained in our words, without the screens' code", async ({
  openApp,
  allowErrors,
}) => {
  const app = await openApp()
  allowErrors(/PrivateScreens/)
  await app.page.route(/PrivateScreens/, (route) => route.abort())
  app.site.units[0].trouble({ error: XmlErrorCode.SYSTEM_BUSY }, { action: 'read_units' })

  await submitLogin(app)
  await loginPage(app.page).error.getByText(en.t2078).waitFor()
})

test('the selector takes the address as it was typed, and lists it once', async ({ openApp }) => {
  const { page } = await openApp()
  await page.evaluate(`localStorage.xmlBackendIps = '["http://store.test:8080/"]'`)
  await page.reload()
  const login = loginPage(page)
  const field = login.address.getByRole('combobox')
  const chosen = () => page.evaluate('sessionStorage.xmlBackendIp')

  await login.chooseAddress('store.test:8080')
  await login.chooseAddress(' store.test:80 ')
  expect(await chosen()).toBe('store.test:80')

  await field.fill('other.test')
  await field.press('Tab')
  expect(await login.user.evaluate((input) => input.matches(':focus'))).toBe(true)
  expect(await chosen()).toBe('other.test')

  await login.chooseAddress('store.test:80')
  expect(await chosen()).toBe('store.test:80')

  for (const pasted of ['http://store.test:8080/', 'HTTPS://store.test:8080/index.html#/login']) {
    await login.chooseAddress('other.test')
    await login.chooseAddress(pasted)
    expect(await chosen()).toBe('store.test:8080')
  }

  await login.tab(en.t3219).click()
  await page.getByTestId('download-version-selectInput').waitFor()
  await login.tab(en.t924).click()
  expect(await login.button.isDisabled()).toBe(true)
  await field.press('ArrowDown')
  await expect
    .poll(() => page.getByRole('option').allTextContents())
    .toEqual(['store.test:8080', 'store.test:80', 'other.test'])
})

test('the toggle changes the scheme, and what a browser forbids is explained', async ({
  openApp,
}) => {
  const { page, url } = await openApp()
  const login = loginPage(page)

  await page.locator('#protocolToggler label').click()
  await page.waitForURL(`${url.replace('https:', 'http:')}#/login`)
  await login.chooseAddress('192.168.1.20:8080')
  await login.warning.getByText(en.t3140).waitFor()
  expect(await login.protocol.isChecked()).toBe(false)
  expect(await login.button.isDisabled()).toBe(true)

  await login.chooseAddress('store.test')
  await login.warning.waitFor({ state: 'detached' })
  expect(await login.button.isEnabled()).toBe(true)

  // As a browser does that insists on HTTPS. The toggle's own cookie may have expired by now.
  await page.evaluate("document.cookie = 'nextProtocol=http:; path=/'")
  await page.goto(url)
  await login.warning.getByText(en.t3681).waitFor()
  await expect.poll(() => page.evaluate('document.cookie')).not.toContain('nextProtocol')
})

test('the desktop window names the certificate as a cause, over HTTPS only', async ({
  openApp,
}) => {
  const app = await openApp({
    site: olderSite(),
    settings: { IS_DESKTOP_PACKAGE: 'true' },
    context: { ignoreHTTPSErrors: false },
  })
  const login = loginPage(app.page)
  app.site.units[0].trouble('http-500', { action: 'getauth', times: 1 })

  await submitLogin(app)
  await login.error.getByText(en.t2259).waitFor()
  expect(await login.warning.count()).toBe(0)

  await app.page.locator('#protocolToggler label').click()
  await login.button.click()
  await login.warning.getByText(en.t3474).waitFor()
  // It would lead the window away from the program.
  expect(await login.warning.getByRole('link').count()).toBe(0)
})

test.for([
  { scheme: 'HTTP', site: olderSite({ strongPasswords: true }) },
  { scheme: 'HTTPS', site: oneUnitSite({ strongPasswords: true, security: 'enforcing' }) },
])('an expired password is changed over $scheme', async ({ site }, { openApp }) => {
  const app = await openApp({ site })
  const login = loginPage(app.page)
  const change = passwordDialog(app.page)
  const newPassword = 'Fresh&<2024>'

  await submitLogin(app, { user: USERS.expired })
  await change.dialog.waitFor()
  await app.page.reload()
  await login.form.waitFor()
  expect(await readTraces(app.page)).not.toContain('sessionTokenChange')

  await submitLogin(app, { user: USERS.expired })
  await change.submit('weak')
  await change.dialog.getByText(en.t3175).waitFor()
  expect(await login.error.count()).toBe(0)

  await change.submit(newPassword)
  await login.success.getByText(en.t3178).waitFor()
  expect(await login.password.inputValue()).toBe('')
  expect(app.site.units[0].commands('change_password')).toHaveLength(1)

  await logIn(app, { user: { ...USERS.expired, password: newPassword } })
  expect(await readTraces(app.page)).not.toMatch(/Fresh|Demo-|sessionTokenChange/)
})

test('over HTTPS, a letter that no login could carry is named, and refused in a new password', async ({
  openApp,
}) => {
  const app = await openApp()
  const login = loginPage(app.page)
  const change = passwordDialog(app.page)

  await submitLogin(app, { user: { user: 'Łukasz', password: 'Demo-2468' } })
  await login.error.getByText(en.t5344).waitFor()
  expect(await login.warning.count()).toBe(0)

  await submitLogin(app, { user: USERS.expired })
  await change.submit('Żółw-2024')
  await change.dialog.getByText(en.t5345).waitFor()
  expect(app.site.units[0].commands('change_password')).toEqual([])
})

test('a password change that fails says so, and can be given up', async ({ openApp }) => {
  const app = await openApp()
  const [main] = app.site.units
  const change = passwordDialog(app.page)
  const once = { action: 'change_password', times: 1 }
  await submitLogin(app, { user: USERS.expired })

  main.trouble({ reply: '<resp error="0"><return_code>1</return_code></resp>' }, once)
  await change.submit('x')
  await change.dialog.getByText(en.t3179).waitFor()

  main.trouble('http-500', once)
  await change.submit('y')
  await change.dialog.getByText(en.t2259).waitFor()
  expect(await readTraces(app.page)).toContain('sessionTokenChange')

  await change.cancelButton.click()
  expect(await readTraces(app.page)).not.toContain('sessionTokenChange')
  expect(await loginPage(app.page).password.inputValue()).toBe(USERS.expired.password)
  await loginPage(app.page).button.click()
  await change.dialog.waitFor()
})

test('a link through the proxy logs in by itself, and its token is kept nowhere', async ({
  prepareApp,
}) => {
  const { page, site, url: secureUrl } = await prepareApp({ context: { serviceWorkers: 'allow' } })
  // A browser refuses a worker behind a self-signed certificate, but takes one from localhost.
  const url = secureUrl.replace('https:', 'http:')
  const [main] = site.units
  const answer = holdBackLogin(main)
  await page.goto(url)
  await page.waitForFunction(() => navigator.serviceWorker.controller, null, { timeout: 50_000 })
  await page.goto('about:blank')

  await page.goto(`${url}#/${site.proxyQuery}`)
  await page.getByText(en.t3127).waitFor()
  answer()
  await page.getByTestId('appLayout-header').waitFor()

  // A stray visit to the login path must not switch the proxy off.
  await page.evaluate(() => location.assign('#/login'))
  await page.waitForURL(`${url}#/`)
  const sent = main.log.length
  await page.evaluate(() => location.assign('#/history'))
  await expect.poll(() => main.log.length).toBeGreaterThan(sent)

  expect(main.commands('getauth')).toHaveLength(1)
  expect(main.log.filter(({ proxyUser }) => !proxyUser)).toEqual([])
  const traces = await readTraces(page)
  expect(traces).not.toContain(site.proxy.token)
  expect(traces).not.toContain('proxy=')
})

test('a proxy link that fails says so, and a damaged one leads to the form', async ({
  prepareApp,
}) => {
  const { page, site, url } = await prepareApp()

  for (const action of ['getauth', 'read_units']) {
    site.units[0].trouble('http-500', { action, times: 1 })
    await page.goto(`${url}#/${site.proxyQuery}`)
    await expect.poll(() => site.units[0].commands(action)).toHaveLength(1)
    await page.getByText(en.t3128).waitFor()
    expect(await readTraces(page)).not.toContain('proxy=')
  }

  await page.goto(`${url}#/?proxy=%25broken`)
  await logIn({ page, site, url })
  expect(site.units[0].commands('getauth').at(-1)?.proxyUser).toBeFalsy()
})

test('when the token of the link expires, the user hears that a new link is needed', async ({
  prepareApp,
}) => {
  const { page, site, url } = await prepareApp()
  await page.goto(`${url}#/${site.proxyQuery}`)
  await page.getByTestId('appLayout-header').waitFor()
  await page.evaluate(() => location.assign('#/alarms'))
  await expect.poll(() => site.units[0].commands('alarm_summary')).not.toEqual([])

  await page.clock.install()
  site.expireProxyToken()
  await loginPage(page).form.waitFor()
  await page.getByText(en.t4690).first().waitFor()
  expect(await page.getByText(en.t2259).count()).toBe(0)

  // Whoever has left the page comes back to it, and opens the new link in the same tab.
  await page.clock.fastForward(3600_000)
  await page.clock.runFor(1000)
  await page.getByText(en.t4690).waitFor()
  site.renewProxyToken()
  await page.goto(`${url}#/${site.proxyQuery}`)
  await page.getByTestId('appLayout-header').waitFor()
  await page.getByText(en.t4690).waitFor({ state: 'detached' })
})

test("a link opens the store though another machine answers at a sub-unit's address", async ({
  prepareApp,
}) => {
  const { page, site, url } = await prepareApp()
  site.units[1].trouble('foreign-401', { times: Infinity })
  await page.goto(`${url}#/${site.proxyQuery}`)
  await mainLayout(page).alarmWarning.waitFor()
})

const SESSION_LOST = { error: XmlErrorCode.INVALID_USER_REQUEST }

test.for([
  ['a lost session', ({ site }) => site.units[0].trouble(SESSION_LOST, { times: Infinity })],
  ['a logout', ({ page }) => mainLayout(page).logOut()],
  ['a reload', ({ page }) => page.reload()],
  [
    'a visit to another page and Back',
    async ({ page }) => {
      await page.goto('about:blank')
      await page.goBack()
    },
  ],
  [
    'a change that ends the session',
    async ({ page }) => {
      const rows = configurationRows(page)
      await rows.row('Session control').choose('Strict')
      await rows.row('Session control').saved.waitFor()
      await rows.row('Press to apply changes').button.click()
      await rows.question.ok.click()
    },
  ],
] satisfies [string, (app: App) => unknown][])(
  "after a login through the proxy, %s leaves the word of a new link, and no address of the store's own network",
  async ([, leave], { prepareApp }) => {
    const app = await prepareApp({ site: menuSite() })
    const { page, site, url } = app
    const login = loginPage(page)
    await page.goto(`${url}#/${site.proxyQuery}`)
    await page.getByTestId('appLayout-header').waitFor()
    await page.evaluate(() => location.assign('#/configuration/20091-4'))
    await configurationRows(page).row('Session control').line.waitFor()

    await leave(app)
    await login.form.waitFor()
    await page.getByText(en.t4690).first().waitFor()
    await login.user.fill(USERS.supervisor.user)
    await login.password.fill(USERS.supervisor.password)
    expect(await login.button.isDisabled()).toBe(true)
    await login.address.click()
    await page.getByText(en.t4013).waitFor()
    await recentSites(page).open()
    await recentSites(page).search.waitFor()
    expect(await page.getByText(site.units[0].host).count()).toBe(0)
  },
)

test('a unit greets with its splash until that is ticked away', async ({ openApp }) => {
  const app = await openApp({ embedded: true })
  const { page } = app
  const login = loginPage(page)

  await login.splashButton.click()
  await login.form.waitFor()
  expect(await login.address.or(login.protocol).count()).toBe(0)

  await page.reload()
  for (const name of ['QyB5 to QyW image', 'QyW launch icon']) {
    await page.getByAltText(name).evaluate((picture: HTMLImageElement) => picture.decode())
  }
  await page.getByText(en.t3873).click()
  await page.reload()
  await page.getByTestId('appVersion-embed').waitFor()

  await logIn(app)
  await page.getByTestId('appLayout-header').waitFor()
})

/** The unit answers the login only when the returned function is called. */
function holdBackLogin(unit: App['site']['units'][number]) {
  let answer = () => {}
  const until = new Promise<void>((resolve) => {
    answer = resolve
  })
  unit.trouble({ until }, { action: 'getauth' })
  return answer
}
