/*
 * Drives the graphic editor in a browser against simulated units and checks what a save leaves in
 * their files. A save replaces the file: the old one is deleted with delete_files, the new one is
 * sent with load_file, and if that fails the old content is sent back. Faults and holds are
 * therefore set on the unit before the save that has to meet them. The files are then read
 * straight from the unit and compared record by record, while the recorded commands show how often
 * the unit was asked to do something.
 */
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { siteForTest } from '../../simulator/siteForTest'
import { withUnits } from '../../simulator/sites/shorthand'
import { olderSite } from '../../simulator/sites/smallSites'
import { stillSupermarket } from '../../simulator/sites/supermarket'
import { editRoute, graphicEditor, LOCAL_EDIT_ROUTE } from '../pages/graphicEditor'
import { GRAPHIC_LIST } from '../pages/graphicList'
import { logIn, loginPage } from '../pages/loginPage'
import { mainLayout } from '../pages/mainLayout'
import { test } from '../support/fixtures'
import { passTimeUntil } from '../support/passTime'
import { FLP, readFile, VIZ, VZ2, without } from './unitBytes'

const SUPERMARKET = { site: stillSupermarket(), settings: { SCADA_STORAGE: 'xml' } }
const UNIT_VIEW = editRoute('sitefp1.flp-1')
const SESSION_LOST = { error: XmlErrorCode.INVALID_USER_REQUEST } as const
/**
 * The s flag lets the dot match line breaks, so the name and the value may stand on different
 * lines of the label.
 */
const ROOM_SENSOR = /Plant room temp.*°C/s

/** Of a unit view's records: the point and where its label lies. */
const placesOf = (records: string[]) =>
  records.map((it) => it.slice(0, 2) + it.slice(10, 30)).sort()

test('a unit view is edited and saved, and all else in its file stays', async ({ enterApp }) => {
  const { page, site } = await enterApp(UNIT_VIEW, SUPERMARKET)
  const [main] = site.units
  const editor = graphicEditor(page)
  await editor.label(ROOM_SENSOR).waitFor()
  expect(await editor.unsavedMark.count()).toBe(0)

  // The first save fills in what the tool that made the file left out.
  const original = readFile(main, FLP)
  // Without this save, the filled-in parts would show up as changes in the comparison at the end
  // of the test.
  await editor.saveToUnit()
  await editor.doneButton.click()
  const before = readFile(main, FLP)
  // Only characters 0 to 1 and 10 to 29 of a record are compared, as the first save may change the
  // rest. Sorting makes the order of the records irrelevant.
  expect(placesOf(before.records)).toEqual(placesOf(original.records))

  await editor.remove(editor.label('Rail heat'))
  await editor.label(ROOM_SENSOR).click()
  await editor.flag(en.t57).check()
  await editor.chooseFontSize('20')
  await editor.color('font').fill('#c81e00')
  await editor.saveButton.click()
  await editor.answer(en.t299)
  await editor.unsavedMark.waitFor()
  // This answer keeps the edits in the editor and sends nothing: the mark for unsaved changes is
  // shown and the file is as it was.
  expect(readFile(main, FLP)).toEqual(before)

  // The browser sends the delete again, which the unit then refuses.
  main.trouble('lost-answer', { action: 'delete_files' })
  await editor.saveToUnit()
  await editor.progress.getByText(en.t3824).waitFor()
  await editor.doneButton.click()
  expect(await editor.unsavedMark.count()).toBe(0)
  // One delete comes from the first save and two from the second, whose lost answer makes the
  // browser repeat it.
  expect(main.commands('delete_files')).toHaveLength(3)

  const after = readFile(main, FLP)
  expect(after.picture).toBe(original.picture)
  // The removed label accounts for the missing record, the restyled one for the single new record
  // below. Records are hex text with two characters to a byte, so size 20 reads 14 and the font
  // colour reads c81e00.
  expect(after.records).toHaveLength(before.records.length - 1)
  // Host, three flags, size 20, then address, parameter and place; the address flag and the colours.
  expect(without(after.records, before.records)).toEqual([
    expect.stringMatching(/^000101001402.{20}01c81e00ffffff0+$/),
  ])
  // Unlike a local view of such a unit, a unit view is saved without this restart command.
  expect(main.commands('update_software')).toEqual([])
})

test('a save cannot be broken off, and a failed one leaves the old file', async ({ enterApp }) => {
  // Starting at the home route puts an entry of the app into the history, so that going back has
  // somewhere to lead while the save is running.
  const { page, site, url } = await enterApp('/', SUPERMARKET)
  const [main] = site.units
  const editor = graphicEditor(page)
  const before = readFile(main, FLP)
  await page.goto(`${url}#${UNIT_VIEW}`)
  await editor.remove(editor.label(ROOM_SENSOR))

  // The delete stays pending until release() is called, which keeps the save in progress while
  // Escape, back and reload are tried.
  const release = main.hold({ action: 'delete_files' })
  // One failing upload is enough for the save to fail, but the upload that puts the old file back
  // succeeds.
  main.trouble({ error: XmlErrorCode.FAILED_TO_OPEN_FILE }, { action: 'load_file' })
  await editor.saveToUnit()
  await editor.progress.getByText(en.t3823).waitFor()
  await page.keyboard.press('Escape')
  await page.evaluate('history.back()')
  const reloadQuestion = page.waitForEvent('dialog')
  // The timer lets evaluate return before the reload opens its dialog. The listener for that
  // dialog is already registered by then, so the event cannot be missed.
  await page.evaluate('setTimeout(() => location.reload(), 300)')
  await (await reloadQuestion).dismiss()
  expect(await editor.progress.isVisible()).toBe(true)
  release()

  await page.getByText(en.t2107).waitFor()
  expect(mainLayout(page).route()).toBe(UNIT_VIEW)
  expect(readFile(main, FLP)).toEqual(before)
  await editor.unsavedMark.waitFor()

  // With two failures the old file cannot be put back either, which is why the message says that
  // it is missing.
  main.trouble({ error: XmlErrorCode.FAILED_TO_OPEN_FILE }, { action: 'load_file', times: 2 })
  await editor.saveToUnit()
  await editor.progress.getByText('sitefp1.flp is now missing').waitFor()
  await editor.doneButton.click()

  await editor.saveToUnit()
  await editor.doneButton.click()
  expect(readFile(main, FLP).records).toHaveLength(before.records.length - 1)
  // Three saves but two deletes: before the third save the file was already gone.
  expect(main.commands('delete_files')).toHaveLength(2)
})

test('an unchanged view whose file may be gone is not left without a question', async ({
  enterApp,
  allowErrors,
}) => {
  allowErrors(/500/)
  const { page, site } = await enterApp(UNIT_VIEW, SUPERMARKET)
  const editor = graphicEditor(page)
  // A failed delete leaves open whether the file still exists, so the message says "may", where
  // two failed uploads give "is now missing".
  site.units[0].trouble('http-500', { action: 'delete_files' })
  await editor.saveToUnit()
  await editor.progress.getByText('sitefp1.flp may now be missing').waitFor()
  await editor.doneButton.click()

  await mainLayout(page).homeButton.click()
  // This button stays in the editor, which the next save needs.
  await editor.leaveQuestion.getByRole('button', { name: en.t45 }).click()
  await editor.saveToUnit()
  await editor.doneButton.click()
  await mainLayout(page).homeButton.click()
  await editor.canvas.waitFor({ state: 'detached' })
  expect(await mainLayout(page).isCloseQuestioned()).toBe(false)
})

test('the arrow keys move no label of a local view off its picture', async ({ enterApp }) => {
  const { page } = await enterApp(LOCAL_EDIT_ROUTE, SUPERMARKET)
  const label = graphicEditor(page).label(ROOM_SENSOR)
  await label.click()
  for (let step = 0; step < 5; step++) await page.keyboard.press('Shift+ArrowUp')
  // The vertical offset stops at 1px however many steps follow, while \S+ accepts any horizontal
  // offset. Polling allows for a style that is updated after the key press.
  await expect.poll(() => label.getAttribute('style')).toMatch(/translate\(\S+, 1px\)/)
})

test('what cannot be opened or saved says so', async ({ enterApp }) => {
  const { page, site, url } = await enterApp(editRoute('plant_flp.flp-2'), SUPERMARKET)
  const editor = graphicEditor(page)
  await editor.labels.first().waitFor()
  expect(await editor.saveButton.isDisabled()).toBe(true)
  expect(await editor.saveButton.getAttribute('title')).toBe(en.t3886)

  const { files } = site.units[0]
  // Cut to 500 bytes, the file still exists but cannot be read as a view, unlike the unknown
  // route, which has no file to open.
  files.set(VZ2.path, files.get(VZ2.path)?.subarray(0, 500) ?? Buffer.alloc(0))
  for (const route of [editRoute('unknown'), LOCAL_EDIT_ROUTE]) {
    // Visiting another page in between removes the message of the previous route, which would
    // otherwise satisfy the wait at once.
    await page.goto(`${url}#/alarms/active`)
    await page.goto(`${url}#${route}`)
    await page.getByText(en.t215).waitFor()
    expect(await editor.canvas.count()).toBe(0)
  }
})

const NEWER = { file: VZ2, point: 'Freezer room door', restart: 'update_software' }
const OLDER = { file: VIZ, point: 'Cold room door', restart: 'force_reset' }
const compatibleSite = () => withUnits(stillSupermarket(), { security: 'compatible' })
/**
 * The site is given as a function and built inside the test, because the test changes the unit's
 * file and restart time. endsSession tells whether the restart logs the user out, and so where the
 * test ends.
 */
const LOCAL_CASES = [
  { name: 'G09', ...NEWER, site: stillSupermarket, endsSession: true },
  { name: 'compatible G09', ...NEWER, site: compatibleSite, endsSession: false },
  { name: 'G08', ...OLDER, site: olderSite, endsSession: true },
]

test.for(LOCAL_CASES)(
  'a local view of a $name unit keeps its picture and a point that no unit lists',
  async ({ file, site: record, point, restart, endsSession }, { enterApp, allowErrors }) => {
    allowErrors(/net::ERR_/)
    // This second site only lends its blob store settings; the units under test come from
    // record().
    const { blobStore } = await siteForTest(olderSite())
    const app = await enterApp(LOCAL_EDIT_ROUTE, {
      site: record(),
      settings: blobStore.settings,
      async prepare({ page, site }) {
        await page.clock.install()
        // The node of the newer file's last label becomes one that is not there.
        const bytes = site.units[0].files.get(VZ2.path)
        // The records end the file, so its length minus one record size is where the last record
        // starts, and the node is at byte 5 of it. The buffer is changed in place. A unit without
        // this file is skipped.
        bytes?.writeUInt8(250, bytes.length - VZ2.recordSize + 5)
      },
    })
    const { page, site } = app
    const [main] = site.units
    const editor = graphicEditor(page)
    const before = readFile(main, file)
    await editor.label('N/A').waitFor()
    await expect.poll(() => editor.tree.getByTestId('parameter-tree-section').count()).toBe(1)

    await editor.drop(point, 0.5, 0.8)
    await expect.poll(() => editor.labels.count()).toBe(before.records.length + 1)
    await editor
      .label(/^-?[\d.]+ °C$/)
      .first()
      .click()
    // This and the next click change a label that was already there, so exactly one old record may
    // differ after the save.
    await editor.flag(en.t3784).uncheck()
    await editor.properties.getByText(en.t3625).click()
    // Or a poll might meet the lost session first.
    main.record.restartTime = endsSession ? Number.POSITIVE_INFINITY : 3000
    await editor.saveButton.click()
    await editor.question.getByTestId('warning-Alert').waitFor()
    await editor.answer(en.t298)
    await passTimeUntil(app, editor.progress.getByText(en.t3631))

    const after = readFile(main, file)
    expect(after.picture).toBe(before.picture)
    // All other old records are kept byte for byte, also that of the N/A label. The two new ones
    // below are the dropped point and the changed label.
    expect(without(before.records, after.records)).toHaveLength(1)
    // Name, units, parameter, size, kind of point.
    expect(without(after.records, before.records).map((it) => it.slice(0, 10))).toEqual([
      '0000000010',
      '0101010000',
    ])
    expect(main.commands(restart)).toHaveLength(1)

    await editor.doneButton.click()
    await (endsSession ? loginPage(page).form : editor.canvas).waitFor()
    expect(await editor.unsavedMark.count()).toBe(0)
  },
)

test('a unit that refuses the restart has the file all the same', async ({ enterApp }) => {
  const { page, site } = await enterApp(LOCAL_EDIT_ROUTE, SUPERMARKET)
  const editor = graphicEditor(page)
  await editor.remove(editor.label(ROOM_SENSOR))
  site.units[0].trouble({ returnCode: '1' }, { action: 'restart_app' })
  await editor.saveToUnit()

  await editor.progress.getByText(en.t4870).waitFor()
  await editor.doneButton.click()
  // The file is written before the restart is requested, so the refusal loses nothing and no
  // change counts as unsaved.
  expect(readFile(site.units[0], VZ2).records).toHaveLength(6)
  expect(await editor.unsavedMark.count()).toBe(0)
})

test.for([
  { name: 'in the middle of the save', file: FLP, route: UNIT_VIEW, trouble: SESSION_LOST },
  { name: 'after a failed one', file: VZ2, route: LOCAL_EDIT_ROUTE, trouble: 'http-500' as const },
])(
  'a file that is missing when the session is lost $name comes back after the next login',
  async ({ file, route, trouble }, { enterApp, allowErrors }) => {
    allowErrors(/500/, /XML connector PUT error/)
    const app = await enterApp(route, SUPERMARKET)
    const { page, site, url } = app
    const [main] = site.units
    const editor = graphicEditor(page)
    await editor.remove(editor.label(ROOM_SENSOR))
    const before = readFile(main, file)
    // Both the new file and the old one sent back are refused, so the unit is left without the
    // file.
    main.trouble(trouble, { action: 'load_file', times: 2 })
    await editor.saveToUnit()

    // A plain HTTP error leaves the session alive, so the test ends it here. In the other case the
    // reply to the upload has already ended it.
    if (trouble === 'http-500') {
      await editor.progress.getByText('is now missing').waitFor()
      main.sessions.clear()
    } else await page.getByText('may now be missing').waitFor()
    await loginPage(page).form.waitFor()
    expect(main.files.has(file.path)).toBe(false)
    // This window holds the only copy.
    expect(await mainLayout(page).isCloseQuestioned()).toBe(true)

    await logIn(app)
    // Only the hash changes, so the window is not reloaded and keeps what it holds in memory.
    await page.goto(`${url}#${GRAPHIC_LIST}`)
    await page.getByRole('link', { name: file.path.split('/')[1] }).waitFor()
    // The content from before the edit comes back, not the version with the label removed.
    expect(readFile(main, file)).toEqual(before)
    expect(await mainLayout(page).isCloseQuestioned()).toBe(false)
  },
)
