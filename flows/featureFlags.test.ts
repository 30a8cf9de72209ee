/*
 * Checks which source decides a feature flag when the built-in copy, the flags file, a flag
 * service and a local override disagree. `prepareApp` sets an app up without entering it, so a
 * test can first install a clock, intercept requests or add a script, and only then call `enter`.
 * That order matters, because the flags are read as the page loads. The outcome is read from one
 * place: the schedules tab is there, or the fallback is.
 */
import type { Page } from 'playwright'
import { expect, onTestFinished } from 'vitest'
import builtInFlags from '@/runtime/flags/feature-flags.json'
import { listen } from '../simulator/http/listen'
import { olderSite } from '../simulator/sites/smallSites'
import { mainLayout } from './pages/mainLayout'
import { enter } from './support/enter'
import { test } from './support/fixtures'

// The schedules route stands for every flag: it has its tab while `ScheduleView` is on.
const ROUTE = '/schedules'
const whenOn = (page: Page) => page.locator('#schedulesNav')
const whenOff = (page: Page) => page.locator('#feature-fallback')

const site = olderSite()

test('the flags file decides where there is no service', async ({ prepareApp }) => {
  const app = await prepareApp({ site, flags: { ScheduleView: false } })
  await enter(app, ROUTE)
  await whenOff(app.page).waitFor()
})

test('an unreadable flags file gives way to the built-in copy', async ({ prepareApp }) => {
  const app = await prepareApp({ site })
  // The answer arrives without an error status but is not JSON, so the page has to cope with a
  // body it cannot parse.
  await app.page.route('**/feature-flags.json', (route) => route.fulfill({ body: '<html>' }))
  await enter(app, ROUTE)
  await whenOn(app.page).waitFor()
})

test('the service outranks the file, and an open page follows it', async ({ prepareApp }) => {
  // The file says off and the service says on, so the tab can only be the work of the service.
  const app = await prepareApp({ site, flags: { ScheduleView: false }, serviceFlags: builtInFlags })
  const { page } = app
  // `flags` is what the service hands out, so changing it below changes its answers. `contexts`
  // collects the attributes the page sends, with the latest at the end.
  const { flags, contexts } = app.site.flagService
  await page.clock.install()
  await enter(app, ROUTE)
  await expect
    .poll(() => contexts.at(-1))
    .toMatchObject({
      userName: 'Supervisor',
      firmwareType: /^G08/,
      width: '1280',
      device: 'desktop',
    })
  expect(contexts.at(-1)).not.toHaveProperty('isMobile')
  // A handle stays tied to this one element, unlike a locator. If the page were built anew, the
  // element would no longer be connected, even with an identical tab in its place.
  const tab = await whenOn(page).elementHandle()

  // New attributes need a new connection, which must not cost the page its state.
  await page.setViewportSize({ width: 1100, height: 800 })
  await expect.poll(() => contexts.at(-1)?.width).toBe('1100')
  expect(await tab?.evaluate((element) => element.isConnected)).toBe(true)

  flags.ScheduleView = false
  // Each try moves the page's clock on by ten seconds, so its timers run without a real wait.
  await expect.poll(() => page.clock.runFor(10_000).then(() => whenOff(page).count())).toBe(1)
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain('apiKey')
})

test.for([
  { service: 'never answers', status: undefined },
  { service: 'refuses the key', status: 404 },
])(
  'the file stays in charge when the service $service',
  async ({ status }, { prepareApp, allowErrors }) => {
    allowErrors(/API Key provided does not exist/)
    const widths = new Set<string | undefined>()
    const service = await listen((request, response) => {
      const allowAll = { 'access-control-allow-origin': '*', 'access-control-allow-headers': '*' }
      // The page calls another origin, so the browser asks for permission first. Without this
      // answer the real request, and its width, would not arrive.
      if (request.method === 'OPTIONS') return response.writeHead(204, allowAll).end()
      widths.add(String(request.headers['x-featurehub']).match(/width=(\d+)/)?.[1])
      // Without a status the response is left open, which plays the service that does not answer.
      if (status) response.writeHead(status, allowAll).end()
    })
    onTestFinished(service.stop)
    const settings = {
      FEATURE_HUB_URL: `http://127.0.0.1:${service.port}`,
      FEATURE_HUB_API_KEY: 'a/b',
    }
    const app = await prepareApp({ site, settings })

    await enter(app, ROUTE)
    const tab = await whenOn(app.page).elementHandle()
    // The new width makes the page connect again. That attempt fares no better, and it must not
    // replace the tab.
    await app.page.setViewportSize({ width: 1100, height: 800 })
    await expect.poll(() => widths).toContain('1100')
    expect(await tab?.evaluate((element) => element.isConnected)).toBe(true)
  },
)

test('a service that comes late takes over, and its values outlast it', async ({ prepareApp }) => {
  const app = await prepareApp({ site, flags: { ScheduleView: false }, serviceFlags: builtInFlags })
  const { page } = app
  // Moves the page's clock on by ten seconds before each look, so waits between retries pass
  // quickly.
  const inTime = (read: () => unknown) =>
    expect.poll(() => page.clock.fastForward(10_000).then(read), { interval: 200 })
  let isAway = true
  let refusals = 0
  // The handler looks at `isAway` on each request, so the test can switch the service on and off
  // while the page stays open.
  await page.route(/apiKey=/, (route) => {
    if (!isAway) return route.fallback()
    refusals += 1
    return route.abort()
  })
  await page.clock.install()
  await enter(app, ROUTE)
  await whenOff(page).waitFor()

  isAway = false
  await inTime(() => whenOn(page).count()).toBe(1)
  const tab = await whenOn(page).elementHandle()

  isAway = true
  // Counts anew, so that the four or more refusals awaited below belong to the connection that the
  // resize asks for.
  refusals = 0
  await page.setViewportSize({ width: 1100, height: 800 })
  await inTime(() => refusals).toBeGreaterThan(3)
  // The file still says off, so the tab stays only if the values from the service are kept.
  expect(await tab?.evaluate((element) => element.isConnected)).toBe(true)
})

test('an override reaches the screens of an experimental build, but no guard', async ({
  prepareApp,
}) => {
  const app = await prepareApp({ site, settings: { EXPERIMENTAL: 'true' } })
  // Runs before the page's own scripts, so the override is there at the first load. It brings up
  // the menu entry, but the route behind it still shows the fallback.
  await app.page.addInitScript(`localStorage.featureFlagOverrides = '{"DeviceIntegration":true}'`)
  await enter(app, ROUTE)
  await mainLayout(app.page).goTo('Device integration')
  await whenOff(app.page).waitFor()
})

test('pages that a unit serves never ask the service', async ({ prepareApp }) => {
  // A service is configured here, so only `embedded` can keep the page from asking it.
  const settings = { FEATURE_HUB_URL: 'https://flags.test', FEATURE_HUB_API_KEY: 'a/b' }
  const app = await prepareApp({ site, embedded: true, settings })
  await enter(app, ROUTE)
  // The harness fails the test on a request to that host.
  await whenOn(app.page).waitFor()
})
