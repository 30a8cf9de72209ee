import { resolve } from 'node:path'
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { version } from '../package.json'
import { olderSite, twoUnitSite } from '../simulator/sites/smallSites'
import { logIn, loginPage } from './pages/loginPage'
import { test } from './support/fixtures'

test('a private address leads to the login page, in English, with the settings put away', async ({
  prepareApp,
}) => {
  const { page, url } = await prepareApp({
    settings: { WEBSITE_NAME: 'Corner Store' },
    context: { locale: 'de-DE' },
  })

  await page.goto(`${url}index.html#/alarms/active?x=1`)
  await page.getByTestId('login-form').waitFor()

  expect(page.url()).toBe(`${url}index.html#/login`)
  expect(await page.title()).toBe('Corner Store')
  expect(await page.evaluate(() => 'env' in window)).toBe(false)
  await expect.poll(() => page.evaluate('localStorage.interfaceLanguage')).toBe('en')
})

test('a browser without what its successors brought gets in', async ({ prepareApp }) => {
  const app = await prepareApp()
  await app.page.addInitScript(() => {
    Reflect.deleteProperty(URL, 'canParse')
    for (const name of ['toReversed', 'toSorted', 'toSpliced', 'with'])
      Reflect.deleteProperty(Array.prototype, name)
  })
  await app.page.goto(app.url)
  await logIn(app)
  await app.page.getByTestId('appLayout-header').waitFor()
  expect(await app.page.getByText('current browser').count()).toBe(0)
})

test('a browser that cannot run the program is told so', async ({ prepareApp }) => {
  const { page, url } = await prepareApp()
  await page.route('**/assets/*.js', (route) => route.fulfill({ contentType: 'text/javascript' }))
  await page.goto(url)
  await page.getByText('current browser').waitFor()
})

test('a browser that runs scripts, but is too old for the program, is told so', async ({
  prepareApp,
  allowErrors,
}) => {
  allowErrors(/too old/)
  const { page, url } = await prepareApp()
  await page.addInitScript(() => {
    CSS.supports = () => false
  })
  await page.goto(url)
  await page.getByText('current browser').waitFor()
  expect(await page.locator('body').innerText()).toMatch(/^Quillary Web is loading\..*browser\.$/)
})

test('the first screen after a login is not held back once its code is there', async ({
  prepareApp,
}) => {
  const app = await prepareApp()
  // React's own wait, of up to 300 ms, becomes one that cannot be missed.
  await app.page.addInitScript(() => {
    const start = window.setTimeout
    const slow = (work: TimerHandler, ms = 0, ...rest: unknown[]) =>
      start(work, ms > 10 && ms <= 300 ? 60_000 : ms, ...rest)
    Object.assign(window, { setTimeout: slow })
  })
  await app.page.goto(app.url)
  await logIn(app)
  await app.page.getByTestId('appLayout-header').waitFor()
})

test('a file dropped on the page does not open in its place, and a text goes into its field', async ({
  openApp,
}) => {
  const { page } = await openApp()
  const { user } = loginPage(page)
  const { x, y } = (await user.boundingBox()) as { x: number; y: number }
  const client = await page.context().newCDPSession(page)
  for (const dropped of [
    { items: [], files: [resolve('docs/floor-plan.png')] },
    { items: [{ mimeType: 'text/plain', data: 'Ada' }] },
  ])
    for (const type of ['dragEnter', 'dragOver', 'drop'] as const) {
      const data = { ...dropped, dragOperationsMask: 1 }
      await client.send('Input.dispatchDragEvent', { type, x: x + 20, y: y + 20, data })
    }

  await expect.poll(() => user.inputValue()).toBe('Ada')
  expect(page.context().pages()).toHaveLength(1)
})

test('the information texts lie beside the page', async ({ prepareApp }) => {
  const { page } = await prepareApp()
  for (const [file, text] of [
    ['version-updates.json', `# Version ${version}`],
    ['privacy.json', '# Disclaimer'],
    ['license.json', /\| react@[\d.]+ \| MIT \| https:/],
  ] as const) {
    const { content } = await (await page.request.get(file)).json()
    expect(content).toMatch(text)
  }
  expect(await (await page.request.get('licenses.md')).text()).toContain('## react@')
})

test('the page and the app that is installed from it have their icons', async ({ openApp }) => {
  const { page } = await openApp()
  const { icons } = await (await page.request.get('manifest.json')).json()
  const links = page.locator('link[rel$=icon]')
  const named: string[] = [
    ...(await links.evaluateAll((all) => all.map((link) => (link as HTMLLinkElement).href))),
    ...icons.map(({ src }: { src: string }) => src),
  ]
  expect(named).toHaveLength(6)
  for (const url of named) expect((await page.request.get(url)).status(), url).toBe(200)
})

test.for([
  { site: twoUnitSite({ homeScreen: 3 }), route: '/alarms/active' },
  { site: twoUnitSite({ homeScreen: 1 }), route: '/equipment?device_type=refrig' },
  { site: olderSite({ homeScreen: 3 }), route: '/' },
  { site: twoUnitSite({}, { asksForSecurityLevel: true }), route: '/security-compliance' },
])('the login ends on $route', async ({ site, route }, { openApp }) => {
  const app = await openApp({ site })
  // The setting counts only when it is known before the site has loaded.
  const settingRead = app.page
    .waitForResponse((response) => response.request().postData()?.includes('20085') ?? false)
    .then((response) => response.finished())
  app.site.units[0].trouble({ until: settingRead }, { action: 'read_units' })

  await logIn(app)
  await app.page.waitForURL((url) => url.hash === `#${route}`)
})

test('one layout serves all private routes, until the unit loses the session', async ({
  openApp,
}) => {
  const app = await openApp({ site: twoUnitSite({ pollingSuspended: true }) })
  const { page } = app
  const goTo = (route: string) => page.evaluate((route) => location.assign(`#${route}`), route)
  await logIn(app)
  await page.getByText(en.t3798).waitFor()
  const header = await page.getByTestId('appLayout-header').elementHandle()

  await goTo('/equipment/refrig_1/status?page=2')
  await page.getByTestId('back').click()
  await page.waitForURL(/#\/equipment\?page=2&device_type=refrig$/)
  await goTo('/nowhere')
  await page.locator('#feature-fallback').waitFor()
  await page.getByText(en.t3301).waitFor()
  expect(await page.getByText(en.t3798).count()).toBe(0)
  expect(await header?.evaluate((element) => element.isConnected)).toBe(true)

  app.site.units[0].trouble({ error: XmlErrorCode.INVALID_USER_REQUEST })
  await goTo('/history')
  await page.getByText(en.t2100).waitFor()
  await page.getByTestId('login-form').waitFor()
})

test('a unit that was opened only for its certificate counts down and leaves', async ({
  prepareApp,
}) => {
  const WEB_APP_URL = 'https://localhost/web-app/'
  const { page, url } = await prepareApp({ embedded: true, settings: { WEB_APP_URL } })
  await page.route(WEB_APP_URL, (route) => route.fulfill({ body: 'Arrived' }))
  await page.clock.install()

  await page.goto(`${url}?qywlogin=true`)
  await page.getByText(en.t3795).waitFor()
  await expect.poll(() => page.clock.runFor(1000).then(() => page.url())).toBe(WEB_APP_URL)
})
