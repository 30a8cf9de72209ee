/*
 * Runs the update wizard for EDF files on newer units, which unpack a package themselves, and on
 * older ones, which are sent the changed files one by one. openWizard enters the app with a
 * controllable clock, opens the wizard and hands out the locators and units that the tests share.
 * A test then picks a source, changes the selection, installs and moves the clock until the finish
 * button is there. Results are read from the units' files and command logs as well as from the
 * wizard's rows.
 */
import { describe, expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { TRANSFER_TIME_LIMIT_MS } from '@/unit/wire/timeLimit'
import type { SiteRecord } from '../../simulator/records'
import { olderSite, oneUnitSite, twoUnitSite } from '../../simulator/sites/smallSites'
import type { RunningUnit } from '../../simulator/startSite'
import {
  CHANGED_EDF_NAMES,
  edfContent,
  INSTALLED_DATE,
  installedEdfFiles,
  packagedEdfFiles,
} from '../../simulator/updates/edfFiles'
import { buildEdfZip, buildPackage, damaged } from '../../simulator/updates/packages'
import { edfSelection } from '../pages/edfFiles'
import { systemPage, updateWizard } from '../pages/system'
import { type App, type EnterOptions, test } from '../support/fixtures'
import { passTimeUntil } from '../support/passTime'

const EPK = buildPackage({ kind: 'epk' })
const INSTALL = 'install_EDF_files_from_list'

/**
 * The fixture is passed in because only a test can obtain it. On a site with one unit annex is
 * undefined, and the tests for such sites leave it out.
 */
async function openWizard(
  enterApp: (route: string, options: EnterOptions) => Promise<App>,
  site: SiteRecord,
) {
  const app = await enterApp('/system', { site, prepare: ({ page }) => page.clock.install() })
  await systemPage(app.page).tile(en.t3024).click()
  const wizard = updateWizard(app.page)
  const [main, annex] = app.site.units
  // Locators are looked up at each use, so they can be made before the buttons exist.
  const install = wizard.button(en.t2263)
  const finish = wizard.button(en.t430)
  return { app, wizard, files: edfSelection(app.page), install, finish, main, annex }
}

/**
 * Tells updated files by their date, which differs from the one all installed files carry. Sorting
 * makes the result independent of the unit's own order.
 */
function updatedFiles(unit: RunningUnit) {
  const updated = unit.edfFiles().filter(({ date }) => date !== INSTALLED_DATE)
  return updated.map(({ name }) => name).sort()
}

describe('a package for newer units', () => {
  test('two units load at once, and each gets the files chosen for it', async ({ enterApp }) => {
    const opened = await openWizard(enterApp, twoUnitSite())
    const { app, wizard, files, install, finish, main, annex } = opened
    // Keeps Annex unpacking, so that Main is ready well before it.
    const release = annex.hold({ action: 'unzip_file' })
    await wizard.tick(0, 1)
    await wizard.fromComputer(EPK)

    // The second tab was never opened, and its unit holds the install back.
    await files.row('997Q0041.ed3').waitFor()
    await expect.poll(() => annex.commands('unzip_file')).toHaveLength(1)
    expect(await install.isDisabled()).toBe(true)
    // Escape must not close the wizard while a unit is still loading; the steps below go on in the
    // same dialog.
    await app.page.keyboard.press('Escape')
    release()
    await expect.poll(() => install.isEnabled()).toBe(true)

    expect(await files.box('997Q0001.ed3').isDisabled()).toBe(true)
    await files.search.fill('997Q0008')
    await expect.poll(() => files.rows.count()).toBe(1)
    // Unticked while the search hides the other rows. The choice must outlast the search, as the
    // files expected for Main show.
    await files.box('997Q0008.ed4').uncheck()
    await files.search.fill('')
    await files.box('997Q0041.ed3').uncheck()

    await files.openTab('Annex')
    // Ticking and then clearing leaves nothing chosen for Annex, whatever the state was before.
    await files.allBox.check()
    await files.allBox.uncheck()
    await files.openTab('Main')
    expect(await files.box('997Q0041.ed3').isChecked()).toBe(false)
    // Main still has files chosen, but one unit without a choice is enough to block the install.
    expect(await install.isDisabled()).toBe(true)
    await files.openTab('Annex')
    expect(await files.box('997Q0042.ed4').isChecked()).toBe(false)
    await files.box('997Q0043.ed3').check()

    await install.click()
    await passTimeUntil(app, finish)
    // Main gets the changed files without the two unticked ones, and Annex only the one ticked at
    // the end.
    expect(updatedFiles(main)).toEqual(CHANGED_EDF_NAMES.filter((name) => !/0008|0041/.test(name)))
    expect(updatedFiles(annex)).toEqual(['997Q0043.ed3'])
    // The index from entries serves as the unit's address, which is also how the wizard finds its
    // row.
    for (const [address, unit] of [main, annex].entries()) {
      expect(await wizard.row(address).innerText()).toContain(en.t721)
      // From the unit itself, which has forgotten the session.
      await wizard.row(address).getByText(unit.versions().edf).waitFor()
      expect(unit.commands('load_file')).toHaveLength(1)
    }
  })

  test('a unit that failed in the selection is sent nothing more', async ({ enterApp }) => {
    const opened = await openWizard(enterApp, twoUnitSite())
    const { app, wizard, files, install, finish, main, annex } = opened
    // Annex refuses the step before unpacking, so its selection ends in an error while Main's
    // remains usable.
    annex.trouble({ returnCode: '1' }, { action: 'security_check' })
    await wizard.tick(0, 1)
    await wizard.fromInternet()
    await wizard.button(en.t118).click()

    await files.openTab('Annex')
    // The text is compared exactly, including both spaces between its parts.
    await expect.poll(() => files.error.textContent()).toBe(`${en.t3155}  ${en.t3015}`)
    await install.click()
    await wizard.row(1).getByText(`${en.t3155} ${en.t3015}`).waitFor()
    // The first click only shows the failure in the row; nothing is installed until the next
    // button is pressed.
    expect(main.commands(INSTALL)).toEqual([])
    await wizard.button(en.t812).click()
    await passTimeUntil(app, finish)

    // Nothing was unticked, so Main receives every changed file in spite of its neighbour's
    // failure.
    expect(updatedFiles(main)).toEqual(CHANGED_EDF_NAMES)
    for (const action of ['unzip_file', INSTALL, 'restart_app']) {
      expect(annex.commands(action), action).toEqual([])
    }
  })

  test('a failed install is rolled back before the buttons work', async ({ enterApp }) => {
    const { app, wizard, install, finish, main } = await openWizard(enterApp, oneUnitSite())
    main.trouble({ returnCode: '1' }, { action: INSTALL })
    const release = main.hold({ action: 'EDF_rollback' })
    // Matches the finish button only while it is enabled, so a count of zero covers both a missing
    // and a disabled button.
    const usableFinish = finish.and(app.page.locator(':enabled'))
    await wizard.fromComputer(EPK)
    await install.click()

    await wizard.row(0).getByText(en.t3056).waitFor()
    // The rollback must have reached the unit, or the checks below could pass before it began.
    await expect.poll(() => main.commands('EDF_rollback')).toHaveLength(1)
    expect(await usableFinish.count()).toBe(0)
    expect(await wizard.closeButton.count()).toBe(0)
    release()
    await passTimeUntil(app, usableFinish)

    // Entries without the attribute contribute nothing, which leaves the upgrade steps in the
    // order they were sent. The last three show that the backup is removed only after the rollback
    // and before the restart.
    const steps = main.log.flatMap(({ attributes }) => attributes.sw_upgrade_cmd ?? [])
    expect(steps.slice(-3)).toEqual(['EDF_rollback', 'remove_backup_EDFs', 'restart_app'])
    expect(main.edfFiles()).toEqual(installedEdfFiles())
    // The pattern is tied to the end of the text, so the alert may name no further failed step
    // after the update.
    expect(await wizard.row(0).getByRole('alert').innerText()).toMatch(/on edf files update$/)
  })

  // The first case refuses two actions because a rollback is reached only after a failed install;
  // each of the others needs one refusal.
  test.for([
    [[INSTALL, 'EDF_rollback'], en.t4610],
    [['remove_backup_EDFs'], en.t3158],
    [['restart_app'], en.t3069],
  ] as const)('a refused %j is named in the row', async ([actions, step], { enterApp }) => {
    const { wizard, install, main } = await openWizard(enterApp, oneUnitSite())
    for (const action of actions) main.trouble({ returnCode: '1' }, { action })
    await wizard.fromComputer(EPK)
    await install.click()

    await wizard.row(0).getByRole('alert').getByText(step).waitFor()
  })
})

describe('a zip for older units', () => {
  test.for(['the listing', 'a file'])(
    'from %s, the changed files arrive byte for byte',
    async (source, { enterApp }) => {
      // The same package is expected from either source, so one set of checks serves both.
      const { app, wizard, files, install, finish, main } = await openWizard(enterApp, olderSite())
      if (source === 'a file') await wizard.fromComputer(buildEdfZip())
      else await wizard.fromInternet().then(() => wizard.button(en.t118).click())

      await files.row('997Q0041.ed3').getByText('06/03/24 09:30').waitFor()
      await install.click()
      await passTimeUntil(app, finish)

      expect(await wizard.row(0).innerText()).toContain(en.t3238)
      // A file may take several commands, so the names are reduced to a set. It keeps the order of
      // first sending, which the comparison therefore checks too.
      const sent = new Set(main.commands('load_file').map(({ attributes }) => attributes.filename))
      expect([...sent]).toEqual(CHANGED_EDF_NAMES)
      // Each file is compared on its own, with its name as the message, so a failure says which
      // one arrived changed.
      for (const file of packagedEdfFiles().filter(({ name }) => sent.has(name))) {
        expect(main.files.get(`user/${file.name}`)?.equals(edfContent(file)), file.name).toBe(true)
      }
      expect(main.commands('force_reset')).toHaveLength(1)
    },
  )

  test('a unit that hangs at one file is not waited for at all the others', async ({
    enterApp,
  }) => {
    const { app, wizard, install, main } = await openWizard(enterApp, olderSite())
    main.trouble('no-answer', { action: 'load_file', times: Infinity })
    await wizard.fromComputer(buildEdfZip())
    await install.click()
    // The first file must be on its way before the clock moves, so that its time limit is the one
    // that runs out.
    await expect.poll(() => main.commands('load_file')).toHaveLength(1)
    // One time limit has to be enough to end the whole transfer.
    await app.page.clock.fastForward(TRANSFER_TIME_LIMIT_MS)

    await wizard.row(0).getByText(en.t3240).waitFor()
    await wizard.closeButton.click()
    // Still a single command: after the silent file the rest were not tried.
    expect(main.commands('load_file')).toHaveLength(1)
  })

  test.for([
    ['a damaged zip', damaged(buildEdfZip()), 'File is not valid'],
    ['a directory that is refused', buildEdfZip(), en.t3239],
  ] as const)('%s leaves nothing to install', async ([, zip, text], { enterApp }) => {
    const { wizard, files, install, main } = await openWizard(enterApp, olderSite())
    // Set for both cases, so with the damaged zip the wizard must still name the file as the cause
    // and not the refused directory.
    main.trouble({ error: XmlErrorCode.DATA_UNAVAILABLE }, { action: 'read_directory' })
    await wizard.fromComputer(zip)

    await files.error.getByText(text).waitFor()
    // With no list of files to choose from, the install stays disabled and closing is the only way
    // on.
    expect(await install.isDisabled()).toBe(true)
    await wizard.closeButton.click()
    await wizard.dialog.waitFor({ state: 'detached' })
    expect(main.commands('load_file')).toEqual([])
  })
})
