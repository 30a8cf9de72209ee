import { expect } from 'vitest'
import type { SiteRecord } from '../simulator/records'
import { siteForTest } from '../simulator/siteForTest'
import { oneUnitSite } from '../simulator/sites/smallSites'
import { loginPage } from './pages/loginPage'
import { mainLayout } from './pages/mainLayout'
import { test } from './support/fixtures'

/** Of a chain whose stores all have the same addresses. */
function storeOf(storeName: string, lastByte: string): SiteRecord {
  const fields = { macAddr: `00:00:5E:00:53:${lastByte}` }
  const hvac = [{ name: `${storeName} RTU` }]
  return { ...oneUnitSite({ security: 'compatible', fields, hvac }), storeName }
}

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
