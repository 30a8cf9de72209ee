/*
 * Checks when a login opens the graphics storage, where it reads it from, and what a failure there
 * does to the rest of the page. The evidence is the list of commands that the simulated unit has
 * received, or the requests to the blob store when the settings point to one. Troubles and
 * listeners are set in `prepare`, because the storage is read as part of the login.
 */
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { STORAGE_NAME } from '../../simulator/graphics/siteGraphics'
import { storageNameOf } from '../../simulator/graphics/storedViews'
import { siteForTest } from '../../simulator/siteForTest'
import { oneUnitSite } from '../../simulator/sites/smallSites'
import { stillSupermarket } from '../../simulator/sites/supermarket'
import type { RunningUnit } from '../../simulator/startSite'
import { dashboardOf } from '../pages/dashboard'
import { logIn, loginPage } from '../pages/loginPage'
import { mainLayout } from '../pages/mainLayout'
import { test } from '../support/fixtures'

const STORAGE_READ = { action: 'get_file', attributes: { filename: STORAGE_NAME } }

/** The names of the storages whose read has begun. */
function storagesAskedOf(unit: RunningUnit) {
  // One read can take several `get_file` commands with rising offsets, so only the one at offset 0
  // is counted.
  return unit
    .commands('get_file')
    .filter(
      ({ attributes }) => attributes.directory === '/veltrona/user/' && attributes.offset === '0',
    )
    .map(({ attributes }) => attributes.filename)
}

test("every login reads its own site's storage from the unit, once", async ({ openApp }) => {
  const app = await openApp({ site: stillSupermarket() })
  const macAddr = '00:00:5E:00:53:AA'
  // A site with another MAC address has a storage of another name, which shows whose storage each
  // login asks for.
  const [other] = (await siteForTest(oneUnitSite({ fields: { macAddr } }))).units
  const [main, annex] = app.site.units

  // Unit 0 names the storage also for a login to another unit.
  for (const unit of [main, other, annex]) {
    await logIn(app, { address: unit.host })
    await dashboardOf(app.page).waitUntilFilled()
    // The read may begin later than the dashboard is filled, so logging out without this wait
    // could come before it.
    await expect.poll(() => storagesAskedOf(unit)).not.toEqual([])
    await mainLayout(app.page).logOut()
  }

  // Compared after all three logins, so a second read from a unit would show as a second entry.
  // The annex is asked for the same name as the main unit, but receives the request itself.
  expect([main, other, annex].map(storagesAskedOf)).toEqual([
    [STORAGE_NAME],
    [storageNameOf(macAddr)],
    [STORAGE_NAME],
  ])
})

test('the cloud storage is opened with the token on every request', async ({ enterApp }) => {
  const { blobStore } = await siteForTest(oneUnitSite())
  const { site } = await enterApp('/', { settings: blobStore.settings })

  // The whole list is compared, so the order counts as well, and a request without a token would
  // fail it.
  await expect
    .poll(() => blobStore.requests)
    .toEqual([
      { action: 'check', name: '', hasToken: true },
      { action: 'create', name: '', hasToken: true },
      { action: 'get', name: STORAGE_NAME, hasToken: true },
    ])
  expect(storagesAskedOf(site.units[0])).toEqual([])
})

test('the pages that a unit serves open no storage', async ({ openApp }) => {
  const app = await openApp({ embedded: true })
  await logIn(app)
  await dashboardOf(app.page).waitUntilFilled()

  // The dashboard is awaited first, since an empty list would prove nothing before the login is
  // through.
  expect(storagesAskedOf(app.site.units[0])).toEqual([])
})

test('a storage that cannot be read disturbs neither dashboard nor file', async ({ enterApp }) => {
  const logged: string[] = []
  const { page, site } = await enterApp('/', {
    site: stillSupermarket(),
    prepare({ page, site }) {
      // The listener has to be there before the login, or the line could be logged unheard.
      page.on('console', (line) => logged.push(line.text()))
      site.units[0].trouble('http-500', STORAGE_READ)
    },
  })
  // Once the failure is in the log, the absence of its text on the page means something.
  await expect.poll(() => logged).toContain('XML connector FETCH error: Internal Server Error')
  await dashboardOf(page).tile('refrig').rows.first().waitFor()

  expect(await page.getByText(/Internal Server Error|storage/).count()).toBe(0)
  // A storage that was not read must not be written either, or its unread views would be lost.
  expect(site.units[0].commands('load_file')).toEqual([])
})

test('a session that is lost while the storage opens ends the login', async ({ enterApp }) => {
  const { page } = await enterApp('/', {
    // The session is refused at the storage read itself, so the login has already got as far as
    // that.
    prepare: ({ site }) =>
      site.units[0].trouble({ error: XmlErrorCode.INVALID_USER_REQUEST }, STORAGE_READ),
  })

  await page.getByText(en.t2100).first().waitFor()
  await loginPage(page).form.waitFor()
})
