/*
 * Moves unit databases out through the export dialog and back in through the update wizard, and
 * compares bytes at both ends. The file saved by exportFrom has the shape importFile hands to the
 * wizard, so one unit's export can be restored to another, even on a different site. The remaining
 * tests keep an export running with a hold or a fault and check that it can't be left, reports its
 * failure and saves nothing partial.
 */
import { randomBytes } from 'node:crypto'
import { describe, expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { mixedSite, olderSite, oneUnitSite, twoUnitSite } from '../../simulator/sites/smallSites'
import { USERS } from '../../simulator/sites/users'
import { buildPackage } from '../../simulator/updates/packages'
import { exportDialog } from '../pages/database'
import { systemPage, updateWizard } from '../pages/system'
import { type App, type EnterOptions, test } from '../support/fixtures'
import { passTimeUntil } from '../support/passTime'
import { savedFile } from '../support/savedFile'

const ROUTE = '/system/database'
/**
 * For tests that import or wait out a time limit, which need a clock they can push forward.
 */
const WITH_CLOCK: EnterOptions = { prepare: ({ page }) => page.clock.install() }
/**
 * Random bytes do not survive being decoded as text, so equality proves a binary transfer. At a
 * piece size of 60,000 they take five pieces, the last one of 10,000 bytes.
 */
const DATABASE = randomBytes(250_000)

async function exportFrom({ page }: App, unitName?: string) {
  const dialog = exportDialog(page)
  await systemPage(page).tile(en.t2268).click()
  // Without a name the dialog keeps the unit it preselected, which is what some tests want to
  // check.
  if (unitName) await dialog.chooseUnit(unitName)
  // The double click must start one export only; the first test counts the commands.
  const { name, bytes } = await savedFile(page, () => dialog.start.dblclick())
  await dialog.dialog.getByText(en.t3076).waitFor()
  await dialog.done.click()
  return { name, mimeType: 'application/octet-stream', buffer: bytes }
}

/** Into the unit that the page shows. */
async function importFile(app: App, file: ReturnType<typeof buildPackage>, address = 0) {
  // The address only picks the row to check. The wizard's target is the unit shown, so a caller
  // passing 1 has to select that unit beforehand.
  const wizard = updateWizard(app.page)
  await systemPage(app.page).tile(en.t3037).click()
  await wizard.fromComputer(file)
  // The finish button appears only after waits on the page's clock, so the caller must have
  // installed one.
  await passTimeUntil(app, wizard.button(en.t430))
  expect(await wizard.row(address).innerText()).toContain(en.t744)
}

describe('saved and restored', () => {
  test('the database of one newer unit goes into another', async ({ enterApp }) => {
    // The options go by position: the empty ones are for Main, and the random database belongs to
    // Annex.
    const site = twoUnitSite({}, { database: DATABASE, pieceSize: 60_000 })
    const app = await enterApp(ROUTE, { site, ...WITH_CLOCK })
    const [main, annex] = app.site.units

    const file = await exportFrom(app, 'Annex')
    expect(file.name).toMatch(/^Annex_Database_\d{8}_\d{6}\.dpk$/)
    expect(file.buffer.equals(DATABASE)).toBe(true)
    expect(annex.commands('export_database')).toHaveLength(1)
    expect(main.commands('export_database')).toEqual([])

    // No unit was selected, so the file from Annex goes into Main.
    await importFile(app, file)
    expect(main.database().equals(DATABASE)).toBe(true)
  })

  test.for([
    ['newer', twoUnitSite],
    ['older', mixedSite],
  ] as const)(
    'both start with the unit shown, here the %s second one',
    async ([, site], { enterApp }) => {
      const app = await enterApp(ROUTE, { site: site({}, { database: DATABASE }), ...WITH_CLOCK })
      const [main, annex] = app.site.units
      // Kept for a comparison by identity at the end: Main must still hold the same object, not
      // merely equal bytes.
      const former = main.database()
      await systemPage(app.page).selectUnit('Annex')

      const file = await exportFrom(app)
      expect(file.buffer.equals(DATABASE)).toBe(true)

      // The package follows the extension the unit exported, and its content differs from the
      // database already there, as restoring equal bytes would prove nothing.
      const changed = buildPackage({ kind: file.name.endsWith('.q47') ? 'q47' : 'dpk' })
      await importFile(app, changed, 1)
      expect(annex.database().equals(changed.buffer)).toBe(true)
      expect(main.database()).toBe(former)
    },
  )

  // The third entry is the command that the receiving unit must get exactly once.
  test.for([
    ['a G08 unit', olderSite, 'force_reset'],
    ['a newer unit', oneUnitSite, 'db_q47_load'],
  ] as const)('the database of a G08 unit goes into %s', async ([, site, step], { enterApp }) => {
    const source = olderSite({ database: DATABASE, pieceSize: 60_000 })
    // The source runs in an app of its own, so the file reaches the second site only through this
    // variable.
    const file = await exportFrom(await enterApp(ROUTE, { site: source }))
    expect(file.name).toBe('latest.q47')
    expect(file.buffer.equals(DATABASE)).toBe(true)

    const app = await enterApp(ROUTE, { site: site(), ...WITH_CLOCK })
    const [main] = app.site.units
    await importFile(app, file)
    expect(main.database().equals(DATABASE)).toBe(true)
    expect(main.commands(step)).toHaveLength(1)
    expect(main.commands('db_security_check')).toEqual([])
  })
})

test('a manager may export; a running export stays, and one that breaks off saves nothing', async ({
  enterApp,
}) => {
  const site = twoUnitSite({}, { database: DATABASE, pieceSize: 60_000 })
  const app = await enterApp('/system', { site, user: USERS.manager })
  const { page } = app
  const [, annex] = app.site.units
  const dialog = exportDialog(page)
  const saved: string[] = []
  // Listening starts before the export, so that even a partial file would be recorded.
  page.on('download', (download) => saved.push(download.suggestedFilename()))
  await systemPage(page).openSection(en.t2266)
  // The manager finds the import disabled, while the export beside it works below.
  expect(await systemPage(page).tile(en.t3037).isDisabled()).toBe(true)

  const release = annex.hold({ action: 'export_database' })
  // Two pieces pass and the third fails, so the export breaks off with 120,000 of 250,000 bytes
  // read.
  annex.trouble('http-500', { action: 'get_file', after: 2 })
  await systemPage(page).tile(en.t2268).click()
  await dialog.chooseUnit('Annex')
  await dialog.start.click()
  await dialog.dialog.getByText(en.t2270).waitFor()
  // Escape, a click outside, a step back and a switch to a narrow layout all happen while the unit
  // is held; none may close the dialog or restart the export.
  await page.keyboard.press('Escape')
  await page.mouse.click(5, 400)
  await page.evaluate(() => history.back())
  await page.setViewportSize({ width: 390, height: 800 })
  release()

  await dialog.dialog.getByText(en.t2271).waitFor()
  expect(await dialog.failure.innerText()).toContain('Annex')
  await dialog.done.click()
  await dialog.dialog.waitFor({ state: 'detached' })
  expect(annex.commands('export_database')).toHaveLength(1)
  expect(saved).toEqual([])
  await expect.poll(() => page.url()).toContain(ROUTE)
})

test('of a hung unit the export tells as soon as any read', async ({ enterApp }) => {
  const app = await enterApp(ROUTE, WITH_CLOCK)
  const dialog = exportDialog(app.page)
  await systemPage(app.page).tile(en.t2268).click()
  // Set only once the dialog is open, so that the page itself could still load.
  app.site.units[0].trouble('no-answer', { times: Infinity })
  await dialog.start.click()
  // The request must be under way before the clock jumps, or its time limit would start after the
  // jump.
  await dialog.dialog.getByText(en.t2270).waitFor()
  await app.page.clock.fastForward(30_000)
  await dialog.done.waitFor()
  expect(await dialog.failure.innerText()).toContain(en.t2259)
})

test('a running export holds also among addresses that were typed', async ({ enterApp }) => {
  const { page, site, url } = await enterApp('/info/site')
  const dialog = exportDialog(page)
  await page.getByTestId('unit-min-software-info').waitFor()
  // The address is entered directly, which gives a history entry that no click in the app has
  // made.
  await page.goto(`${url}#${ROUTE}`)
  const release = site.units[0].hold({ action: 'export_database' })
  await systemPage(page).tile(en.t2268).click()
  await dialog.start.click()
  await dialog.dialog.getByText(en.t2270).waitFor()

  // These are pieces of code inserted into the script below. It resolves on the second popstate,
  // the first being the departure and the second the app's return; if the app stayed away, the
  // script would not finish.
  for (const leave of ['history.back()', 'location.hash = "/information"']) {
    // One move away, and one back.
    await page.evaluate(`new Promise((end) => {
      let moves = 0
      addEventListener('popstate', () => ++moves === 2 && end())
      ${leave}
    })`)
    expect(page.url()).toContain(ROUTE)
  }
  // The release is the action here, so the wait for the download is in place before the export can
  // end.
  await savedFile(page, async () => release())
  await dialog.done.click()
  // A single step back reaches the first page, so the blocked attempts left no additional entries
  // behind.
  await page.goBack()
  await page.getByTestId('unit-min-software-info').waitFor()
})
