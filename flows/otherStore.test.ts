import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import type { SiteRecord } from '../simulator/records'
import { siteForTest } from '../simulator/siteForTest'
import { oneUnitSite } from '../simulator/sites/smallSites'
import { takePlace } from '../testing/takePlace'
import { configurationRows } from './pages/configurationRows'
import { dashboardOf } from './pages/dashboard'
import { logIn, loginPage, readTraces } from './pages/loginPage'
import { mainLayout } from './pages/mainLayout'
import { test } from './support/fixtures'

/** Of a chain whose stores all have the same addresses. */
function storeOf(storeName: string, lastByte: string): SiteRecord {
  const fields = { macAddr: `00:00:5E:00:53:${lastByte}` }
  const hvac = [{ name: `${storeName} RTU` }]
  return { ...oneUnitSite({ security: 'compatible', fields, hvac }), storeName }
}

test('after a change of the VPN nothing goes along from one store to the next', async ({
  openApp,
  allowErrors,
}) => {
  allowErrors(/net::ERR/)
  const app = await openApp({ site: storeOf('Harbour', '0A') })
  const other = await siteForTest(storeOf('Hilltop', '0B'))
  const { page, url } = app
  const { siteName, muteButton } = mainLayout(page)
  const { tile } = dashboardOf(page)
  await logIn(app)
  await tile('hvac').row('Harbour RTU').waitFor()
  await muteButton.click()
  await page.goto(`${url}#/configuration/20091-5/20083-1/20059-0`)
  const { row } = configurationRows(page)
  await row('Setpoint').fill('1.5')

  await takePlace(other, app.site)
  await page.keyboard.press('Enter')
  await loginPage(page).form.waitFor()
  await page.getByText(en.t2100).waitFor()
  expect(other.units[0].commands('write_list')).toEqual([])

  other.units[0].hold({ action: 'read_hvac', times: Infinity })
  await logIn({ ...app, site: other })
  await muteButton.waitFor()
  expect(await siteName.innerText()).toBe('Hilltop')
  await tile('hvac').title.waitFor()
  expect(await tile('hvac').rows.count()).toBe(0)
})

test("the portal's next link opens its store in the same window, after the former one has its setpoint", async ({
  prepareApp,
}) => {
  const { page, site, url } = await prepareApp({ site: storeOf('Harbour', '0A') })
  const other = await siteForTest(storeOf('Hilltop', '0B'))
  const [main] = site.units
  await page.goto(`${url}#/${site.proxyQuery}`)
  await mainLayout(page).siteName.getByText('Harbour').waitFor()
  await page.evaluate(() => location.assign('#/configuration/20091-5/20083-1/20059-0'))
  await configurationRows(page).row('Setpoint').fill('1.5')
  main.trouble({ delay: 1500 }, { action: 'read_units', times: Infinity })
  await page.keyboard.press('Enter')

  await page.goto(`${url}#/${other.proxyQuery}`)
  await mainLayout(page).siteName.getByText('Hilltop').waitFor()
  expect(main.commands('write_list')).toHaveLength(1)
  expect(main.commands('log_out')).toHaveLength(1)
  expect(await readTraces(page)).not.toContain('proxy=')
})

test('a setpoint still goes out when its user logs out before the unit has told who it is', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp('/configuration/20091-5/20083-1/20059-0', {
    site: storeOf('Harbour', '0A'),
  })
  const [main] = site.units
  await configurationRows(page).row('Setpoint').fill('1.5')
  main.trouble({ delay: 1500 }, { action: 'read_units', times: Infinity })
  await page.keyboard.press('Enter')
  await mainLayout(page).logOut()
  await loginPage(page).form.waitFor()
  expect(main.commands('write_list')).toHaveLength(1)
})

test('a page that only watches ends its login when another store answers', async ({
  enterApp,
  allowErrors,
}) => {
  allowErrors(/net::ERR/)
  const { page, site } = await enterApp('/alarms/active', {
    site: storeOf('Harbour', '0A'),
    prepare: ({ page }) => page.clock.install(),
  })
  const other = await siteForTest(storeOf('Hilltop', '0B'))
  const [main] = site.units
  const { port } = main
  const inTime = (read: () => Promise<number>) =>
    expect.poll(() => page.clock.fastForward(6000).then(read), { interval: 200, timeout: 20_000 })

  await mainLayout(page).alarmBadge.waitFor()
  await main.move()
  await inTime(() => mainLayout(page).alarmWarning.count()).toBe(1)
  await other.units[0].move(port)
  await inTime(() => loginPage(page).form.count()).toBe(1)
})
