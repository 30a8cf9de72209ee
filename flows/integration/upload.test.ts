/*
 * Follows an upload from the editor to the simulated unit: a check whether the file exists, a
 * question if it does, the file in numbered chunks, then the choice of a restart. The tests count
 * the commands the unit received and read its stored file, so they notice a request sent twice as
 * well as one that should not have been sent. Held or failing answers are set up on the unit
 * before the click that meets them.
 */
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { oneUnitSite } from '../../simulator/sites/smallSites'
import { USERS } from '../../simulator/sites/users'
import type { Trouble } from '../../simulator/trouble'
import { fullDescription, METER } from '../../testing/deviceDescriptions'
import { DEVICE_INTEGRATION, deviceEditor, WITH_EDITORS } from '../pages/deviceEditors'
import { test } from '../support/fixtures'

const CHECK = 'g3p_does_device_file_exist'
const LOAD = 'g3p_load_device_file'
const OLD_FILE = 'user/meter1.ed3'

/**
 * A function, so that each test gets a site of its own and no file written by another.
 */
const withOldFile = () => ({ ...WITH_EDITORS, site: oneUnitSite({ files: { [OLD_FILE]: 'old' } }) })

test('a file is replaced only after the question, and the restart is sent once', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp(DEVICE_INTEGRATION, withOldFile())
  const [unit] = site.units
  const editor = deviceEditor(page)
  const upload = editor.button(en.t3031)
  await editor.open('meter1.ed3', METER)
  await editor.row('parameters.0').waitFor()

  // The second click of the pair must not start a second check, hence the single `CHECK` counted
  // below. Turning the question down sends no chunk.
  await upload.dblclick()
  await editor.dialog.getByText('meter1.ed3 already exists').waitFor()
  await editor.dialog.getByText('Unit 0: Main').waitFor()
  await editor.button(en.t45).click()
  expect([unit.commands(CHECK).length, unit.commands(LOAD).length]).toEqual([1, 0])

  // Keeps the upload under way until `release` is called, so that the buttons can be tried in the
  // middle of it.
  const release = unit.hold({ action: LOAD })
  await upload.click()
  await editor.button(en.t44).click()
  // Pressed while the chunk is held. Whatever it does to the form, the unit must still end up with
  // the whole of METER.
  await editor.button(en.t3061).click()
  expect(await upload.isDisabled()).toBe(true)
  release()
  unit.trouble({ returnCode: '1' }, { action: 'restart_app' })
  // The restart is answered with an error code. The double click must send it once all the same,
  // and the user is told of the failure.
  await editor.button(en.t3280).dblclick()
  await page.getByText(en.t4851).waitFor()
  expect(String(unit.files.get(OLD_FILE))).toBe(METER)
  expect(unit.commands('restart_app')).toHaveLength(1)
})

test('a refused second chunk leaves the old file, and the next upload starts over', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp(DEVICE_INTEGRATION, withOldFile())
  const [unit] = site.units
  const editor = deviceEditor(page)
  await editor.open('meter1.ed3', fullDescription())
  await editor.row('parameters.0').waitFor()
  // `after: 1` lets the first chunk through and refuses the second. The trouble is not set to
  // repeat, so the next upload meets none.
  unit.trouble(
    { error: XmlErrorCode.FAILED_TO_WRITE_FILE, message: 'Disk full' },
    { action: LOAD, after: 1 },
  )

  await editor.button(en.t3031).click()
  await editor.button(en.t44).click()
  expect(await editor.summary.innerText()).toBe('Upload EDF: XmlError: Disk full')
  expect(await editor.dialog.count()).toBe(0)
  // The first chunk was accepted, yet the stored file is unchanged: it is replaced only when the
  // last chunk has arrived.
  expect(String(unit.files.get(OLD_FILE))).toBe('old')

  await editor.button(en.t3031).click()
  await editor.button(en.t44).click()
  await editor.button(en.t3281).click()
  // The indexes of both attempts in a row. The second begins at 1 again instead of going on with
  // chunk 2.
  expect(
    unit
      .commands(LOAD)
      .map(({ attributes }) => attributes.index)
      .join(),
  ).toBe('1,2,1,2')
  expect(String(unit.files.get(OLD_FILE))).toBe((await editor.save()).text)
})

test('every failure is told, and nothing is sent behind a failed check', async ({
  enterApp,
  allowErrors,
}) => {
  allowErrors(/ERR_EMPTY_RESPONSE|ERR_CONNECTION/)
  const { page, site } = await enterApp(DEVICE_INTEGRATION, {
    ...WITH_EDITORS,
    user: USERS.manager,
  })
  const [unit] = site.units
  const editor = deviceEditor(page)
  await editor.open('meter1.ed3', METER)
  await editor.row('parameters.0').waitFor()

  // The checks come first because the commands are counted over the whole test: `LOAD` must still
  // be unused in those rounds. The last case needs no trouble, as the unit itself refuses this
  // user.
  const cases: [action: string, trouble: Trouble | undefined, summary: string][] = [
    [CHECK, 'closed-connection', 'Upload EDF: TypeError: Failed to fetch'],
    [
      CHECK,
      { error: XmlErrorCode.INVALID_USER_REQUEST },
      'Check if EDF exist: Invalid XML request returned error code: 100',
    ],
    [CHECK, 'operation-failed', 'Upload EDF: XmlError: Operation failed'],
    [LOAD, { reply: '<resp error="0" file_id="1"/>' }, `Upload EDF: ${en.t4850}`],
    [LOAD, undefined, 'Upload EDF: XmlError: No system access'],
  ]
  for (const [action, trouble, summary] of cases) {
    // A browser repeats a request whose connection was closed.
    if (trouble) unit.trouble(trouble, { action, times: Infinity })
    await editor.button(en.t3031).click()
    await expect.poll(() => editor.summary.innerText()).toBe(summary)
    if (action === CHECK) expect(unit.commands(LOAD)).toEqual([])
    expect(await editor.dialog.count()).toBe(0)
    // Takes the lasting trouble away, so that the next case meets only its own.
    unit.recover()
  }
  // After five failed uploads the form still holds the complete description.
  expect((await editor.save()).text).toBe(METER)
})
