import type { Locator } from 'playwright'
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import {
  mixedSite,
  olderSite,
  oneUnitSite,
  threeUnitSite,
  twoUnitSite,
} from '../../simulator/sites/smallSites'
import { USERS } from '../../simulator/sites/users'
import { buildPackage } from '../../simulator/updates/packages'
import { deferred } from '../../testing/deferred'
import { logIn, loginPage } from '../pages/loginPage'
import { mainLayout } from '../pages/mainLayout'
import { systemPage, updateWizard } from '../pages/system'
import { type App, test } from '../support/fixtures'
import { passTimeUntil } from '../support/passTime'

const SOFTWARE_TILES = [en.t2260, en.t3023, en.t3024, en.t3130, en.t3133]
const THREE_CHUNKS = buildPackage({ kind: 'spk', size: 4_000_000 })

const textOf = (part: Locator) =>
  expect.poll(async () => (await part.innerText()).replace(/\s+/g, ' '))

const enabledTiles = ({ page }: App) =>
  systemPage(page).tiles.and(page.locator(':enabled')).allInnerTexts()

async function openWizard({ page }: App, tile = en.t2260) {
  await systemPage(page).tile(tile).click()
  return updateWizard(page)
}

test('a dead unit is explained and cannot be chosen; the others show their versions', async ({
  enterApp,
}) => {
  const app = await enterApp('/system', {
    site: threeUnitSite({}, { installationVersion: '3.3.0' }),
    flags: { SystemOSUpdate: false },
    prepare: ({ site }) => site.units[2]?.trouble('closed-connection', { times: Infinity }),
  })
  const system = systemPage(app.page)
  await textOf(system.card('Main')).toBe(
    'Unit 0: Main Current unit version 4.1.2 Current Orbos version 5.3',
  )
  await textOf(system.card('Annex')).toContain('Current unit version (update available) 3.3.0')
  expect(await system.card('Bakery').getByRole('link').innerText()).toBe(
    `${app.site.units[2]?.baseUrl}/?qywlogin=true`,
  )
  expect(app.page.url()).toMatch(/#\/system\/software-management$/)
  expect(await enabledTiles(app)).toEqual(SOFTWARE_TILES.filter((tile) => tile !== en.t3023))

  const wizard = await openWizard(app)
  await wizard.dialog.getByRole('link', { name: en.t3680 }).waitFor()
  await textOf(wizard.row(1)).toContain('Current unit version 3.3.0 Latest unit version 4.1.2')
  await textOf(wizard.row(2)).toContain('Current unit version N/A Latest unit version N/A')
  for (const control of [wizard.unitBox(2), wizard.computerTile, wizard.internetTile]) {
    expect(await control.isDisabled()).toBe(true)
  }
})

test("pages that a unit serves open a dead unit's own page beside them", async ({ enterApp }) => {
  const { page } = await enterApp('/system', {
    site: twoUnitSite(),
    embedded: true,
    prepare: ({ site }) => site.units[1].trouble('closed-connection', { times: Infinity }),
  })
  const [opened] = await Promise.all([
    page.context().waitForEvent('page'),
    systemPage(page).card('Annex').getByRole('link').click(),
  ])
  await loginPage(opened).splashButton.waitFor()
})

test.for([
  ['a web host', {}, en.t3140],
  ['a unit', { embedded: true }, en.t2259],
  ['the desktop window', { settings: { IS_DESKTOP_PACKAGE: 'true' } }, en.t2259],
] as const)(
  'over HTTP, a dead unit at a private address is explained in pages of %s',
  async ([, pages, reason], { enterApp, allowErrors }) => {
    allowErrors(/Blocked request: http:\/\/192\.168\.1\.20/)
    const site = mixedSite({}, { network: { ip: '192.168.1.20' } })
    const { page } = await enterApp('/system', { site, ...pages })
    await systemPage(page).card('Annex').getByText(reason).waitFor()
  },
)

test("the tiles follow the selected unit's generation", async ({ enterApp }) => {
  const app = await enterApp('/system', { site: mixedSite({}, { software: 'G08.050.001' }) })
  const system = systemPage(app.page)
  const advice = app.page.getByText(en.t2267)
  await textOf(system.card('Annex')).toContain('(update available) G08.050.001')
  expect(await advice.count()).toBe(0)

  await system.selectUnit('Annex')
  await advice.waitFor()
  expect(await enabledTiles(app)).toEqual([en.t2260, en.t3024])

  const wizard = await openWizard(app, en.t3024)
  await textOf(wizard.row(1)).toBe('Unit 1: Annex Latest Edf version 20240603')
  await wizard.closeButton.click()
  await system.selectUnit('Main')
  await expect.poll(() => enabledTiles(app)).toEqual(SOFTWARE_TILES)
})

test('only units whose generation takes the files can be ticked, and the others say why', async ({
  enterApp,
}) => {
  const app = await enterApp('/system', { site: mixedSite() })
  const system = systemPage(app.page)
  const wizard = updateWizard(app.page)
  const unfit = wizard.dialog.getByText(en.t4350)
  const areEnabled = () => Promise.all([0, 1].map((unit) => wizard.unitBox(unit).isEnabled()))
  async function expectRows(tile: string, ...expected: boolean[]) {
    await system.tile(tile).click()
    expect(await areEnabled(), tile).toEqual(expected)
    expect(await unfit.count(), tile).toBe(expected.filter((isEnabled) => !isEnabled).length)
    await wizard.closeButton.click()
  }

  await expectRows(en.t2260, true, true)
  await expectRows(en.t3023, true, false)
  await expectRows(en.t3024, true, false)
  await system.selectUnit('Annex')
  await expectRows(en.t2260, true, true)
  await expectRows(en.t3024, false, true)

  const radios = wizard.dialog.getByRole('radiogroup').locator('input')
  for (const [unit, fits] of [
    ['Annex', [false, true]],
    ['Main', [true, false]],
  ] as const) {
    await system.selectUnit(unit)
    await system.openSection(en.t2266)
    await system.tile(en.t3037).click()
    for (const [address, fit] of fits.entries()) {
      expect(await radios.nth(address).isEnabled()).toBe(fit)
      expect(await radios.nth(address).isChecked()).toBe(fit)
    }
    await unfit.waitFor()
    await wizard.closeButton.click()
  }
})

test('a user without system access can only export, and is told so', async ({ enterApp }) => {
  const app = await enterApp('/system', { user: USERS.manager })
  const system = systemPage(app.page)
  await system.pointAtTile(en.t2260)
  await textOf(app.page.getByRole('tooltip')).toBe(en.t3213)
  expect([await system.tiles.count(), await enabledTiles(app)]).toEqual([5, []])
  await textOf(system.card('Main')).toContain('Current unit version N/A')
  expect(app.site.units[0].commands('export_software_versions')).toEqual([])

  await system.openSection(en.t2266)
  await expect.poll(() => enabledTiles(app)).toEqual([en.t2268])
})

test('a wrong ending is refused; going back keeps the choices, and closing forgets them', async ({
  enterApp,
}) => {
  const app = await enterApp('/system')
  const wizard = await openWizard(app)
  const choices = () => Promise.all([wizard.unitBox(1).isChecked(), wizard.backupBox.isChecked()])
  const upload = wizard.button(en.t3031)
  await wizard.tick(1)
  await wizard.backupBox.uncheck()
  await wizard.computerTile.click()
  expect(await upload.isDisabled()).toBe(true)

  await wizard.chooseFile(buildPackage({ kind: 'spk' }))
  await expect.poll(() => upload.isEnabled()).toBe(true)
  await wizard.chooseFile(buildPackage({ kind: 'lpk' }))
  await wizard.dialog.getByText('File is not valid').waitFor()
  expect(await upload.isDisabled()).toBe(true)

  await wizard.button(en.t116).click()
  expect(await choices()).toEqual([true, false])
  await wizard.computerTile.click()
  await app.page.keyboard.press('Escape')
  await openWizard(app)
  expect(await choices()).toEqual([false, true])
})

for (const trouble of ['closed-connection', { delay: 2500 }, 'not set'] as const) {
  test(`update server ${JSON.stringify(trouble)}: only a file will do`, async ({ enterApp }) => {
    const isSet = trouble !== 'not set'
    const app = await enterApp('/system', {
      site: oneUnitSite(),
      settings: isSet ? {} : { UPDATE_SERVER_URL: '' },
      prepare: ({ site }) => isSet && site.updateServer.trouble(trouble, { times: Infinity }),
    })
    const wizard = await openWizard(app)
    await textOf(wizard.row(0)).toContain(`4.1.2 Latest unit version ${en.t3044}`)
    expect(await wizard.internetTile.isDisabled()).toBe(true)
    expect(app.site.updateServer.requests.length > 0).toBe(isSet)

    await wizard.fromComputer(buildPackage({ kind: 'spk' }))
    await wizard.row(0).getByText(en.t3051).waitFor()
  })
}

test('without its server, no EDF package of a G08 unit is looked for', async ({ enterApp }) => {
  const settings = { FILE_DOWNLOAD_SERVER_URL: '' }
  const app = await enterApp('/system', { site: olderSite(), settings })
  const wizard = await openWizard(app, en.t3024)
  await textOf(wizard.row(0)).toContain(`Latest Edf version ${en.t3044}`)
  expect(await wizard.internetTile.isDisabled()).toBe(true)
  expect(await wizard.computerTile.isEnabled()).toBe(true)
})

test('only a whole download can be installed, and closing the wizard ends one', async ({
  enterApp,
}) => {
  const app = await enterApp('/system', { site: oneUnitSite() })
  const { page, site } = app
  const wizard = updateWizard(page)
  const download = async (tile: string) => (await openWizard(app, tile)).fromInternet()

  for (const [trouble, tile, button] of [
    ['cut-off', en.t2260, en.t2263],
    ['http-500', en.t3024, en.t118],
  ] as const) {
    site.updateServer.trouble(trouble, { action: 'download' })
    await download(tile)
    await wizard.dialog.getByText(en.t3020).waitFor()
    expect(await wizard.button(button).isDisabled()).toBe(true)
    await wizard.closeButton.click()
  }

  site.updateServer.trouble('stalls', { action: 'download' })
  await download(en.t2260)
  await wizard.dialog.locator('[aria-valuenow="50"]').waitFor()
  const ended = page.waitForEvent('requestfailed', (request) => request.url().endsWith('.spk'))
  await wizard.closeButton.click()
  await ended

  await download(en.t2260)
  await wizard.dialog.getByText('Downloaded version: 4.1.2').waitFor()
  expect(await wizard.button(en.t2263).isEnabled()).toBe(true)
})

test.for([
  ['the choice of a database', '/system/database', en.t3037],
  ['a download that stalls', '/system', en.t3024],
] as const)(
  '"Cancel" at %s closes the wizard, and the user stays',
  async ([, route, tile], { enterApp }) => {
    const app = await enterApp(route)
    const wizard = await openWizard(app, tile)
    if (route === '/system') {
      app.site.updateServer.trouble('stalls', { action: 'download' })
      await wizard.tick(0)
      await wizard.fromInternet()
    } else await wizard.computerTile.click()
    // A reload would end a login that nobody has prepared for the test.
    await app.page.evaluate(() => Object.assign(window, { isSamePage: true }))

    await wizard.button(en.t45).click()
    await wizard.dialog.waitFor({ state: 'detached' })
    await systemPage(app.page).tile(tile).waitFor()
    expect(await app.page.evaluate('window.isSamePage')).toBe(true)
  },
)

test('Back takes along a dialog that has not begun its work', async ({ enterApp }) => {
  const { page } = await enterApp('/system')
  const system = systemPage(page)
  const dialog = page.getByRole('dialog')
  for (const tile of [en.t3037, en.t2268]) {
    await system.openSection(en.t2266)
    await system.tile(tile).click()
    await dialog.waitFor()
    await page.goBack()
    await system.tile(en.t2260).waitFor()
    await dialog.waitFor({ state: 'detached' })
  }
})

test('an upload goes on through Escape, Back, a narrowed window and a refused reload', async ({
  enterApp,
}) => {
  const app = await enterApp('/', { site: oneUnitSite() })
  const { page } = app
  const [main] = app.site.units
  const secondChunk = deferred<void>()
  main.trouble({ until: secondChunk.promise }, { action: 'load_file', after: 1 })
  await mainLayout(page).goTo(en.t2261)
  const wizard = await openWizard(app)
  await wizard.fromComputer(THREE_CHUNKS)
  await wizard.row(0).getByText(en.t3010).waitFor()
  expect(await wizard.closeButton.count()).toBe(0)

  await page.keyboard.press('Escape')
  await page.evaluate(() => history.back())
  await page.setViewportSize({ width: 390, height: 800 })
  await systemPage(page).tile(en.t2260).waitFor({ state: 'detached' })
  expect(page.url()).toMatch(/software-management$/)

  const question = page.waitForEvent('dialog')
  await page.evaluate(() => void setTimeout(() => location.reload()))
  expect((await question).type()).toBe('beforeunload')
  await (await question).dismiss()

  secondChunk.resolve()
  await wizard.row(0).getByText(en.t3051).waitFor()
  expect(main.commands('load_file')).toHaveLength(3)
})

test.for([
  ['a newer', 0, 'Main', {}, '4.2.1'],
  ['an older', 1, 'Annex', { software: 'G08.101.003' }, 'G08.101.003'],
] as const)(
  'a wizard that is closed after its run leaves no old version of %s unit on the page',
  async ([, address, name, content, version], { enterApp }) => {
    const app = await enterApp('/system', {
      // Without session tokens the login outlasts the restart.
      site: mixedSite(),
      prepare: ({ page }) => page.clock.install(),
    })
    const wizard = await openWizard(app)
    await wizard.tick(address)
    await wizard.fromComputer(buildPackage({ kind: 'spk', ...content }))
    await wizard.row(address).getByText(en.t3051).waitFor()
    await passTimeUntil(app, wizard.button(en.t430))
    await wizard.closeButton.click()
    await textOf(systemPage(app.page).card(name)).toContain(`Current unit version ${version}`)
  },
)

test('a session that is lost during an upload ends the wizard for good', async ({ enterApp }) => {
  const app = await enterApp('/system')
  const [main, annex] = app.site.units
  const SESSION_LOST = { error: XmlErrorCode.INVALID_USER_REQUEST }
  for (const unit of [main, annex]) unit.trouble(SESSION_LOST, { action: 'load_file', after: 1 })
  const wizard = await openWizard(app)
  await wizard.tick(0, 1)
  await wizard.fromComputer(THREE_CHUNKS)

  // Only that of the login unit: the other one is a failure of its row.
  await wizard.dialog.getByText(en.t4321).waitFor()
  await wizard.button(en.t812).click()
  await app.page.getByText(en.t2100).first().waitFor()
  await loginPage(app.page).form.waitFor()
  await logIn(app)
  expect(await wizard.dialog.count()).toBe(0)
  expect([main.commands('load_file').length, annex.commands('load_file').length]).toEqual([2, 2])
})

test('a proxy link that expires breaks no update off before a unit has refused its file', async ({
  prepareApp,
}) => {
  const app = await prepareApp({ site: oneUnitSite() })
  const { page, site, url } = app
  await page.goto(`${url}#/${site.proxyQuery}`)
  await mainLayout(page).siteName.waitFor()
  await page.evaluate(() => location.assign('#/system'))
  const release = site.units[0].hold({ action: 'load_file' })
  const wizard = await openWizard(app)
  await wizard.fromComputer(THREE_CHUNKS)
  await expect.poll(() => site.units[0].commands('load_file')).toHaveLength(1)

  const refusal = page.waitForResponse((response) => response.status() === 401)
  site.expireProxyToken()
  await refusal
  await wizard.row(0).getByText(en.t3010).waitFor()
  release()
  await page.getByText(en.t4690).first().waitFor()
  await loginPage(page).form.waitFor()
})

test('one that expires during the restart leaves nobody waiting for the unit', async ({
  prepareApp,
}) => {
  const app = await prepareApp({ site: oneUnitSite({ restartTime: Infinity }) })
  const { page, site, url } = app
  const [unit] = site.units
  await page.clock.install()
  await page.goto(`${url}#/${site.proxyQuery}`)
  await mainLayout(page).siteName.waitFor()
  await page.evaluate(() => location.assign('#/system'))
  const wizard = await openWizard(app)
  await wizard.fromComputer(buildPackage({ kind: 'spk' }))
  await expect.poll(() => unit.commands('software_upgrade')).toHaveLength(1)

  site.expireProxyToken()
  unit.recover()
  await passTimeUntil(app, loginPage(page).form)
  await page.getByText(en.t4690).first().waitFor()
})
