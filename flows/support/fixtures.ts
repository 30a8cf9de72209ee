import { basename } from 'node:path'
import { type Browser, type BrowserContextOptions, chromium, type Page } from 'playwright'
import { test as base, expect, inject } from 'vitest'
import { findChromium, TEST_CHROMIUM_ARGUMENTS } from '../../scripts/programs.mjs'
import { type Pages, startPageServer } from '../../simulator/http/pages'
import type { SiteRecord } from '../../simulator/records'
import { twoUnitSite } from '../../simulator/sites/smallSites'
import { type RunningSite, startSite } from '../../simulator/startSite'
import { type Credentials, enter } from './enter'
import { saveEvidence } from './evidence'
import { LOOPBACK_ONLY_ARGUMENTS, watchForProblems } from './problems'

export interface AppOptions extends Partial<Pages> {
  /** Default: the two-unit site. The pages are served under its scheme. */
  site?: SiteRecord
  /** The login unit serves the pages itself. */
  embedded?: boolean
  /** The pages ask the simulated flag service, which starts with these values. */
  serviceFlags?: Record<string, boolean>
  /** Laid over the browser's defaults: `{ viewport }`, `{ serviceWorkers: 'allow' }`. */
  context?: BrowserContextOptions
}

export interface EnterOptions extends AppOptions {
  /** Default: the supervisor. */
  user?: Credentials
  /** Runs before the login, to plan trouble or install the page's clock. */
  prepare?(app: App): unknown
}

export interface App {
  page: Page
  site: RunningSite
  /** Of the pages, ending in "/". */
  url: string
}

interface Fixtures {
  browser: Browser
  /** Lets errors through that match: the test provokes them on purpose. */
  allowErrors(...patterns: RegExp[]): void
  /** A fresh site and an empty page, for a test that has something to prepare before the first load. */
  prepareApp(options?: AppOptions): Promise<App>
  /** A fresh site and a page that has loaded the application. */
  openApp(options?: AppOptions): Promise<App>
  /** A fresh site and a page that shows a route to a user who is logged in already. */
  enterApp(route?: string, options?: EnterOptions): Promise<App>
  problems: { seen: string[]; allowed: RegExp[] }
}

/** A test that fails on any page error, console error or request that would leave this machine. */
export const test = base.extend<Fixtures>({
  browser: [
    // biome-ignore lint/correctness/noEmptyPattern: Vitest reads a fixture's needs from this pattern
    async ({}, use) => {
      const browser = await chromium.launch({
        executablePath: findChromium(),
        args: [...TEST_CHROMIUM_ARGUMENTS, ...LOOPBACK_ONLY_ARGUMENTS],
      })
      await use(browser)
      await browser.close()
    },
    { scope: 'worker' },
  ],

  async problems({ task }, use) {
    const problems: Fixtures['problems'] = { seen: [], allowed: [] }
    await use(problems)
    expect(findUnexpected(problems), `problems in the page during "${task.name}"`).toEqual([])
  },

  allowErrors: ({ problems }, use) => use((...patterns) => problems.allowed.push(...patterns)),

  async prepareApp({ browser, problems, task }, use) {
    const apps: App[] = []
    const cleanUps: (() => Promise<void>)[] = []
    await use(async (options = {}) => {
      const { site, url, stop } = await startServers(options)
      cleanUps.push(stop)
      const context = await browser.newContext({
        baseURL: url,
        viewport: { width: 1280, height: 800 },
        locale: 'en-GB',
        ignoreHTTPSErrors: true,
        serviceWorkers: 'block',
        ...options.context,
      })
      cleanUps.push(() => context.close())
      // Well inside the test's own limit, so that a failure names the step that hung.
      context.setDefaultTimeout(20_000)
      watchForProblems(context, url, (text) => problems.seen.push(text))
      const app = { page: await context.newPage(), site, url }
      apps.push(app)
      return app
    })
    const lastApp = apps.at(-1)
    const hasFailed = task.result?.state === 'fail' || findUnexpected(problems).length > 0
    if (lastApp && hasFailed)
      await saveEvidence(lastApp, `${basename(task.file.name)} ${task.name}`)
    // Pages before servers, or their last polls would fail.
    for (const cleanUp of cleanUps.reverse()) await cleanUp()
  },

  openApp: ({ prepareApp }, use) =>
    use(async (options) => {
      const app = await prepareApp(options)
      await app.page.goto(app.url)
      return app
    }),

  enterApp: ({ prepareApp }, use) =>
    use(async (route, options = {}) => {
      const app = await prepareApp(options)
      await options.prepare?.(app)
      await enter(app, route, options.user)
      return app
    }),
})

function findUnexpected({ seen, allowed }: Fixtures['problems']) {
  return seen.filter((text) => !allowed.some((pattern) => pattern.test(text)))
}

async function startServers(options: AppOptions) {
  const { site: record = twoUnitSite(), flags, serviceFlags, embedded } = options
  const folder = options.folder ?? inject('pagesFolder')

  const site = await startSite(record, { pages: { folder, flags, settings: options.settings } })
  if (embedded) return { site, url: `${site.units[0].baseUrl}/`, stop: site.stop }

  Object.assign(site.flagService.flags, serviceFlags)
  const flagSettings = serviceFlags && site.flagService.settings
  const settings = { ...site.settings, ...flagSettings, ...options.settings }
  const pages = await startPageServer({ folder, flags, settings })
  return {
    site,
    url: pages.url(record.protocol ?? 'https:'),
    async stop() {
      await Promise.all([pages.stop(), site.stop()])
    },
  }
}
