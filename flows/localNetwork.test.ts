import { chromium } from 'playwright'
import { expect, inject, onTestFinished, test } from 'vitest'
import en from '@/runtime/messages/en.json'
import { findChromium, TEST_CHROMIUM_ARGUMENTS } from '../scripts/programs.mjs'
import { startPageServer } from '../simulator/http/pages'
import { siteForTest } from '../simulator/siteForTest'
import { oneUnitSite } from '../simulator/sites/smallSites'
import { logIn, loginPage, submitLogin } from './pages/loginPage'
import { LOOPBACK_ONLY_ARGUMENTS } from './support/problems'

test('who has kept the page from the local network is told how to undo that', async () => {
  const site = await siteForTest(oneUnitSite())
  const [unit] = site.units
  const pages = await startPageServer({ folder: inject('pagesFolder') })
  onTestFinished(pages.stop)
  const url = pages.url('https:')
  // Only a page from the internet needs the permission.
  const addressSpaces = `127.0.0.1:${pages.port}=public,${unit.host}=local`
  const browser = await chromium.launch({
    executablePath: findChromium(),
    args: [
      ...TEST_CHROMIUM_ARGUMENTS,
      ...LOOPBACK_ONLY_ARGUMENTS,
      `--ip-address-space-overrides=${addressSpaces}`,
    ],
  })
  onTestFinished(() => browser.close())
  const context = await browser.newContext({ ignoreHTTPSErrors: true, serviceWorkers: 'block' })
  const page = await context.newPage()
  const login = loginPage(page)

  // Denies whatever it does not name.
  await context.grantPermissions([])
  await page.goto(url)
  await submitLogin({ page, site, url })
  await login.warning.getByText(en.t5342).waitFor()
  expect(await login.warning.getByText(en.t3474).count()).toBe(0)
  expect(unit.log).toEqual([])

  await context.grantPermissions(['local-network-access'])
  unit.trouble('closed-connection', { times: Infinity })
  await login.button.click()
  await login.warning.getByText(en.t3474).waitFor()
  expect(await login.warning.getByText(en.t5342).count()).toBe(0)

  unit.recover()
  await logIn({ page, site, url })
})
