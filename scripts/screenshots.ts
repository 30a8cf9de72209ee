// Takes the README's pictures from the built pages and the simulated supermarket.
import { chromium, type Page } from 'playwright'
import { dashboardOf } from '../flows/pages/dashboard'
import { logIn } from '../flows/pages/loginPage'
import { statusRoute } from '../flows/pages/statusView'
import { startPageServer } from '../simulator/http/pages'
import { supermarket } from '../simulator/sites/supermarket'
import { startSite } from '../simulator/startSite'
import { findChromium, TEST_CHROMIUM_ARGUMENTS } from './programs.mjs'

/** Long enough for a view's first values, and for what slides into place. */
const SETTLING_MS = 4000

const record = supermarket()
const ROUTES = {
  dashboard: undefined,
  status: statusRoute(record, 'Frozen food 3'),
  'floor-plan': '/graphic-viewer',
}

const site = await startSite(record)
const folder = process.env.PAGES_DIR ?? 'dist'
const pages = await startPageServer({ folder, settings: site.settings })
const browser = await chromium.launch({
  executablePath: findChromium(),
  args: TEST_CHROMIUM_ARGUMENTS,
})
try {
  const url = pages.url('https:')
  const page = await browser.newPage({
    viewport: { width: 1280, height: 800 },
    ignoreHTTPSErrors: true,
    serviceWorkers: 'block',
  })
  await page.goto(url)
  await logIn({ page, site, url })
  await dashboardOf(page).waitUntilFilled()
  for (const [name, route] of Object.entries(ROUTES)) {
    if (route) await page.goto(`${url}#${route}`)
    await takePicture(page, `docs/${name}.png`)
  }
} finally {
  await Promise.all([browser.close(), pages.stop(), site.stop()])
}

async function takePicture(page: Page, path: string) {
  await page.mouse.move(0, 0)
  await page.waitForTimeout(SETTLING_MS)
  const { length } = await page.screenshot({ path })
  console.log(`${path}: ${Math.round(length / 1024)} KB`)
}
