import type { Locator } from 'playwright'
import { describe, expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { oneUnitSite, threeUnitSite, twoUnitSite } from '../../simulator/sites/smallSites'
import type { RunningUnit } from '../../simulator/startSite'
import { buildPackage, damaged } from '../../simulator/updates/packages'
import { logIn, loginPage } from '../pages/loginPage'
import { mainLayout } from '../pages/mainLayout'
import { systemPage, updateWizard } from '../pages/system'
import { type App, type EnterOptions, test } from '../support/fixtures'
import { passTimeUntil } from '../support/passTime'

const WITH_CLOCK: EnterOptions = { prepare: ({ page }) => page.clock.install() }
const SPK = buildPackage({ kind: 'spk' })

async function passTime({ page, site }: App, milliseconds: number) {
  site.advanceClock(milliseconds)
  await page.clock.fastForward(milliseconds)
}

/** Waits for the restart to begin, then moves the clocks on until the row reads so. */
async function watchUntil(app: App, row: Locator, text: string) {
  await row.getByText(en.t3051).or(row.getByText(text)).waitFor()
  await passTimeUntil(app, row.getByText(text))
}

async function openWizard({ page }: App, tile: string) {
  await systemPage(page).tile(tile).click()
  return updateWizard(page)
}

async function logInAgain(app: App) {
  await logIn(app)
  await app.page.goto(`${app.url}#/system`)
}

const countsOf = (action: string, ...units: RunningUnit[]) =>
  units.map((unit) => unit.commands(action).length)

test('a package goes to two units, the login unit first, and the wizard stays', async ({
  enterApp,
}) => {
  const site = twoUnitSite(
    { restartTime: Infinity },
    { restartTime: Infinity, onRestart: 'closes' },
  )
  const app = await enterApp('/system', { ...WITH_CLOCK, site })
  const { page } = app
  const [main, annex] = app.site.units
  const file = buildPackage({ kind: 'spk', size: 4_000_000 })
  const wizard = await openWizard(app, en.t2260)
  await wizard.tick(1, 0)
  await wizard.fromComputer(file)

  await expect.poll(() => countsOf('software_upgrade', main)).toEqual([1])
  for (let seconds = 0; seconds < 40; seconds += 5) {
    await passTime(app, 5000)
    expect(await wizard.row(0).innerText()).toContain(en.t3051)
  }
  expect(countsOf('load_file', annex)).toEqual([0])

  const releaseUpload = annex.hold({ action: 'load_file', after: 1 })
  main.recover()
  await watchUntil(app, wizard.row(0), en.t3055)
  await expect.poll(() => countsOf('load_file', annex)).toEqual([2])

  // In the middle of the second upload, the polls hear that the login unit knows no session.
  const heard = main.log.length
  await expect.poll(() => passTime(app, 10_000).then(() => main.log.length)).toBeGreaterThan(heard)
  // Its alarms must come all the same: the run may go on for hours.
  const { alarmWarning } = mainLayout(page)
  await expect.poll(() => passTime(app, 10_000).then(() => alarmWarning.count())).toBe(0)
  await page.keyboard.press('Escape')
  expect(await wizard.closeButton.count()).toBe(0)
  // The browser repeats a command whose connection closed, and must find the unit still away.
  const closed = page.waitForEvent('requestfailed', (request) =>
    Boolean(request.postData()?.includes('software_upgrade')),
  )
  releaseUpload()
  await closed
  annex.recover()
  await watchUntil(app, wizard.row(1), en.t3055)

  for (const unit of [main, annex]) {
    expect(unit.files.get('user/smDownload.7z')?.equals(file.buffer)).toBe(true)
  }
  expect(countsOf('load_file', main, annex)).toEqual([3, 3])
  expect(countsOf('backup_files', main, annex)).toEqual([1, 1])
  for (const address of [0, 1]) {
    expect(await wizard.row(address).innerText()).toMatch(/^4\.2\.1$/m)
  }
  expect(await page.getByTestId(/-notification$/).count()).toBe(0)

  await wizard.button(en.t430).click()
  await logInAgain(app)
  for (const name of ['Main', 'Annex']) {
    await systemPage(page).card(name).getByText('4.2.1').first().waitFor()
  }
  expect(await wizard.dialog.count()).toBe(0)
})

test('"Finish" logs out, and loads the new pages of a unit that serves them', async ({
  enterApp,
}) => {
  const app = await enterApp('/system', { ...WITH_CLOCK, site: oneUnitSite(), embedded: true })
  const wizard = await openWizard(app, en.t2260)
  await wizard.fromComputer(SPK)
  await watchUntil(app, wizard.row(0), en.t3055)

  const reload = app.page.waitForEvent('load')
  await wizard.button(en.t430).click()
  await reload
  await loginPage(app.page).splashButton.waitFor()
})

test('a package from the server needs a newer operating system, and installs after it', async ({
  enterApp,
}) => {
  const app = await enterApp('/system', {
    site: oneUnitSite(),
    async prepare({ page, site }) {
      site.updateServer.offer(buildPackage({ kind: 'spk', needsOrbos: '5.4' }))
      site.updateServer.offer(buildPackage({ kind: 'lpk' }))
      await page.clock.install()
    },
  })
  const [unit] = app.site.units
  const wizard = updateWizard(app.page)
  async function installFromServer(tile: string) {
    await openWizard(app, tile)
    await wizard.fromInternet()
    await wizard.button(en.t2263).click()
  }

  await installFromServer(en.t2260)
  await wizard.row(0).getByText(en.t3080).waitFor()
  await wizard.closeButton.click()

  await installFromServer(en.t3023)
  await watchUntil(app, wizard.row(0), en.t3055)
  await wizard.button(en.t430).click()
  await logInAgain(app)

  await installFromServer(en.t2260)
  await watchUntil(app, wizard.row(0), en.t3055)
  expect(unit.versions()).toMatchObject({ package: '4.2.1', orbos: '5.4' })
  expect(countsOf('backup_EDFs', unit)).toEqual([0])
})

test('a unit that refuses stops the run until the user continues', async ({ enterApp }) => {
  const app = await enterApp('/system', { ...WITH_CLOCK, site: threeUnitSite() })
  const { units } = app.site
  const [main] = units
  main.trouble({ returnCode: '1' }, { action: 'software_upgrade' })
  const wizard = await openWizard(app, en.t2260)
  await wizard.tick(2, 0, 1)
  await wizard.fromComputer(SPK)

  await watchUntil(app, wizard.row(1), en.t3055)
  await passTimeUntil(app, wizard.row(0).getByRole('alert').getByText(en.t3056))
  await wizard.button(en.t45).waitFor()
  await passTime(app, 10_000)
  expect(countsOf('load_file', ...units)).toEqual([1, 1, 0])
  expect(await wizard.closeButton.count()).toBe(0)

  await wizard.button(en.t812).dblclick()
  await watchUntil(app, wizard.row(2), en.t3055)
  await wizard.button(en.t430).waitFor()
  expect(countsOf('software_upgrade', ...units)).toEqual([1, 1, 1])
  expect(units.map((unit) => unit.versions().package)).toEqual(['4.1.2', '4.2.1', '4.2.1'])
  expect(await wizard.row(0).innerText()).not.toContain('4.2.1')
})

test.for([
  // The browser repeats the command, and the unit is back already and knows no session.
  ['spk', { onRestart: 'closes', restartTime: 0 }, en.t3055, '4.2.1'],
  ['spk', { onRestart: 'closes', restartTime: 0, security: 'compatible' }, en.t3055, '4.2.1'],
  ['lpk', { onRestart: 'closes', restartTime: 0, security: 'compatible' }, en.t3055, '5.4'],
  ['spk', { keepsSoftware: true }, en.t5201, '4.1.2'],
  ['lpk', { keepsSoftware: true }, en.t5201, '5.3'],
] as const)('%s: on a unit with %j the row says "%s"', async (row, { enterApp }) => {
  const [kind, changes, text, version] = row
  const isLpk = kind === 'lpk'
  const app = await enterApp('/system', { ...WITH_CLOCK, site: oneUnitSite(changes) })
  const wizard = await openWizard(app, isLpk ? en.t3023 : en.t2260)
  await wizard.fromComputer(buildPackage({ kind }))

  await watchUntil(app, wizard.row(0), text)
  expect(await wizard.row(0).innerText()).toContain(version)
  const loads = countsOf(isLpk ? 'Orbos_upgrade' : 'software_upgrade', app.site.units[0])
  expect(loads).toEqual(['onRestart' in changes ? 2 : 1])
})

test('an upload survives ten seconds without a line', async ({ enterApp, allowErrors }) => {
  allowErrors(/Failed to load resource/)
  const app = await enterApp('/system', { ...WITH_CLOCK, site: oneUnitSite() })
  const [unit] = app.site.units
  unit.trouble({ lineDown: 10_000, loses: 'answer' }, { action: 'load_file', after: 1 })
  const wizard = await openWizard(app, en.t2260)
  const file = buildPackage({ kind: 'spk', size: 4_000_000 })
  await wizard.fromComputer(file)

  await expect.poll(() => countsOf('load_file', unit)).toEqual([2])
  await passTime(app, 5000)
  expect(await wizard.row(0).innerText()).toContain(en.t3010)
  await passTimeUntil(app, wizard.row(0).getByText(en.t3055))
  expect(unit.files.get('user/smDownload.7z')?.equals(file.buffer)).toBe(true)
})

test('a database whose restart was lost with the line is installed by a second one', async ({
  enterApp,
  allowErrors,
}) => {
  allowErrors(/Failed to load resource/)
  const app = await enterApp('/system/database', { ...WITH_CLOCK, site: oneUnitSite() })
  const [unit] = app.site.units
  unit.trouble({ lineDown: 10_000, loses: 'command' }, { action: 'restart_app' })
  const wizard = await openWizard(app, en.t3037)
  await wizard.fromComputer(buildPackage({ kind: 'dpk' }))

  await wizard.row(0).getByText(en.t743).waitFor()
  await passTimeUntil(app, wizard.row(0).getByText(en.t744))
  expect([unit.restarts(), ...countsOf('restart_app', unit)]).toEqual([1, 2])
})

test('of a hung unit the run tells within half a minute, and goes on with the next', async ({
  enterApp,
}) => {
  const app = await enterApp('/system', WITH_CLOCK)
  const [main, annex] = app.site.units
  const wizard = await openWizard(app, en.t2260)
  await wizard.tick(1, 0)
  annex.trouble('no-answer', { times: Infinity })
  main.trouble('no-answer', { times: Infinity })
  await wizard.fromComputer(SPK)

  await wizard.row(0).getByText(en.t3010).waitFor()
  await passTime(app, 30_000)
  await wizard.row(0).getByRole('alert').getByText(en.t2259).waitFor()
  annex.recover()
  await wizard.button(en.t812).click()
  await watchUntil(app, wizard.row(1), en.t3055)
  expect(countsOf('load_file', main, annex)).toEqual([0, 1])
})

test('a unit that never comes back fails, and the wizard can be left', async ({ enterApp }) => {
  const site = oneUnitSite({ restartTime: Infinity })
  const app = await enterApp('/system', { ...WITH_CLOCK, site })
  const wizard = await openWizard(app, en.t2260)
  await wizard.fromComputer(SPK)

  await expect.poll(() => countsOf('software_upgrade', app.site.units[0])).toEqual([1])
  const readLater = () => passTime(app, 300_000).then(() => wizard.row(0).innerText())
  await expect.poll(readLater).toContain(en.t3222)
  await wizard.button(en.t430).waitFor()
  await wizard.closeButton.click()
  await wizard.dialog.waitFor({ state: 'detached' })
})

test('each failed step has its own text, and a session lost in the upload logs out', async ({
  enterApp,
}) => {
  const app = await enterApp('/system', { site: oneUnitSite() })
  const [unit] = app.site.units
  const wizard = updateWizard(app.page)
  const cases = [
    { file: SPK, failing: 'load_file', text: en.t3014 },
    { file: damaged(SPK), text: en.t3015 },
    { file: SPK, failing: 'unzip_file', text: en.t3016 },
    { file: SPK, failing: 'check_prerequisites', text: en.t3017 },
    { file: buildPackage({ kind: 'spk', version: '4.0.0' }), text: en.t3081 },
    { file: SPK, failing: 'backup_files', text: en.t3049 },
  ]
  for (const { file, failing, text } of cases) {
    if (failing) unit.trouble('http-500', { action: failing })
    await openWizard(app, en.t2260)
    await wizard.fromComputer(file)
    await wizard.row(0).getByRole('alert').getByText(text).waitFor()
    await wizard.closeButton.click()
  }
  expect(countsOf('software_upgrade', unit)).toEqual([0])

  unit.trouble({ error: XmlErrorCode.INVALID_USER_REQUEST }, { action: 'load_file' })
  await openWizard(app, en.t2260)
  await wizard.fromComputer(SPK)
  await app.page.getByText(en.t2100).waitFor()
  await loginPage(app.page).form.waitFor()
  expect(await wizard.dialog.count()).toBe(0)
})

test('device files for the login unit, updated last, warn of the end of the session', async ({
  enterApp,
}) => {
  const app = await enterApp('/system', WITH_CLOCK)
  const release = app.site.units[1].hold({ action: 'install_EDF_files_from_list' })
  const wizard = await openWizard(app, en.t3024)
  const warning = wizard.dialog.getByText(en.t3639)
  await wizard.tick(0, 1)
  await wizard.fromComputer(buildPackage({ kind: 'epk' }))
  await wizard.button(en.t2263).click()

  await wizard.row(1).getByText(en.t613).waitFor()
  expect(await warning.count()).toBe(0)
  release()
  await passTimeUntil(app, warning)
  expect(await wizard.row(1).innerText()).toContain(en.t721)
})

describe('no unit that waits for its turn loses its session', () => {
  const SEVENTEEN_MINUTES = 17 * 60_000

  /** In steps that a request outlasts. */
  async function passLongTime(app: App) {
    for (let passed = 0; passed < SEVENTEEN_MINUTES; passed += 25_000) {
      await passTime(app, 25_000)
      await app.page.waitForTimeout(100)
    }
  }

  test('while the others are updated', async ({ enterApp }) => {
    const site = threeUnitSite({}, {}, { restartTime: SEVENTEEN_MINUTES })
    const app = await enterApp('/system', { ...WITH_CLOCK, site })
    const { units } = app.site
    await systemPage(app.page).selectUnit('Annex')
    const wizard = await openWizard(app, en.t2260)
    await wizard.tick(1, 0, 2)
    await wizard.fromComputer(SPK)

    await expect.poll(() => countsOf('software_upgrade', ...units)).toEqual([0, 0, 1])
    await passLongTime(app)
    for (const address of [2, 0, 1]) await watchUntil(app, wizard.row(address), en.t3055)
    expect(countsOf('software_upgrade', ...units)).toEqual([1, 1, 1])
  })

  test('while the device files are chosen', async ({ enterApp }) => {
    const app = await enterApp('/system', WITH_CLOCK)
    await systemPage(app.page).selectUnit('Annex')
    const wizard = await openWizard(app, en.t3024)
    await wizard.tick(1, 0)
    await wizard.fromComputer(buildPackage({ kind: 'epk' }))
    await expect.poll(() => wizard.button(en.t2263).isEnabled()).toBe(true)

    await passLongTime(app)
    await wizard.button(en.t2263).click()
    await passTimeUntil(app, wizard.button(en.t430))
    for (const address of [0, 1]) {
      expect(await wizard.row(address).innerText()).toContain(en.t721)
    }
  })
})
