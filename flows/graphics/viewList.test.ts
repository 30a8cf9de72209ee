/*
 * Drives the list of graphic views in a browser against a simulated site, and checks the outcome
 * both on the screen and in the files that the simulated unit then holds. `start` enters the app
 * at the list and hands a test the first unit, the list and two polling checks. Tests make
 * requests fail with `trouble` or keep them pending with `hold`, whose returned function lets them
 * go on. Most results come after an unfinished request, so a check that does not poll has to
 * follow a step that has waited.
 */
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { svgOf } from '../../simulator/graphics/pictures'
import { ROOF } from '../../simulator/graphics/plans'
import { STORAGE_NAME } from '../../simulator/graphics/siteGraphics'
import { storageFile, storedIdOf } from '../../simulator/graphics/storedViews'
import { oneUnitSite } from '../../simulator/sites/smallSites'
import { stillSupermarket } from '../../simulator/sites/supermarket'
import type { RunningUnit } from '../../simulator/startSite'
import { readZip } from '../../testing/readZip'
import {
  GRAPHIC_LIST,
  graphicList,
  newViewDialog,
  outlineOf,
  type StoredView,
  storedViewsOf,
  viewsInZip,
} from '../pages/graphicList'
import { graphicMigration } from '../pages/graphicMigration'
import { loginPage } from '../pages/loginPage'
import { mainLayout } from '../pages/mainLayout'
import { type App, test as base, type EnterOptions } from '../support/fixtures'
import { savedFile } from '../support/savedFile'

const [RENAME, DUPLICATE, EXPORT, DELETE] = [en.t2212, en.t2213, en.t2214, en.t2215]
const UNIT_VIEWS = ['plant_flp.flp', 'sitefp1.flp']
/**
 * The order is that of the screen: the unit's files first, then the cloud views, with the nested
 * Roof as a row of its own right after its parent.
 */
const ALL = [...UNIT_VIEWS, 'Sales floor', 'Plant room', 'Roof']
/**
 * The same cloud views as an outline of the storage: commas part the top level, and brackets hold
 * the sub-views of the name before them.
 */
const STORED = 'Sales floor, Plant room (Roof)'
const LISTING = { action: 'get_file', attributes: { filename: 'List_Directory.log' } }
/**
 * Names no file, so it matches the write of a unit view as well as that of the cloud storage.
 */
const WRITE = { action: 'load_file' }

function screenOf(app: App) {
  const { page, site } = app
  const [unit] = site.units
  const list = graphicList(page)
  return {
    ...{ app, page, unit, list },
    // Polls the unit's storage and not the screen, because a row can already show a change that
    // has not been written, or that is about to be refused.
    expectStored: (outline: string) =>
      expect.poll(() => outlineOf(storedViewsOf(unit))).toBe(outline),
    // Compares the whole list in order, so a missing, surplus or misplaced row fails. Tests call
    // it first to be sure that the list has loaded before they act on it.
    expectNames: (names: string[]) => expect.poll(list.names, { timeout: 15_000 }).toEqual(names),
  }
}

const test = base.extend<{ start(options?: EnterOptions): Promise<ReturnType<typeof screenOf>> }>({
  // The options are spread after the default site, so a test that brings its own `site` replaces
  // the supermarket.
  start: ({ enterApp }, use) =>
    use(async (options) =>
      screenOf(await enterApp(GRAPHIC_LIST, { site: stillSupermarket(), ...options })),
    ),
})

/**
 * Counts finished files, not commands: a load_file without `done` at '1' is left out. A write
 * counts as soon as the unit has received it, even while `hold` keeps back its answer.
 */
function writesTo(unit: RunningUnit) {
  return unit.commands('load_file').filter(({ attributes }) => attributes.done === '1').length
}

/**
 * What a copy must share with its source: the drawing, the display and styles of each rule, and
 * the same of the sub-views at any depth. The name is left out, because a copy has another one,
 * and so are the mappings.
 */
function contentOf({ _xml, rules, subViews }: StoredView): unknown {
  return [_xml, rules.map(({ display, styles }) => [display, styles]), subViews.map(contentOf)]
}

/**
 * Options for a site with one unit whose storage holds an unnested view per name, in the given
 * order. The storage is put there in `prepare`, so the list finds it on its first read.
 */
function storing(names: string[]): EnterOptions {
  const views = names.map((name) => ({ name, plan: ROOF, labels: [], form: 'node list' as const }))
  return {
    site: oneUnitSite(),
    prepare: ({ site }) => site.units[0].files.set(`user/${STORAGE_NAME}`, storageFile(views)),
  }
}

test('cloud views are renamed, duplicated and deleted', async ({ start }) => {
  const { unit, list, expectNames, expectStored } = await start()
  await expectNames(ALL)
  expect(await list.row('Roof').innerText()).toMatch(/04\/03\/24 09:30:00\s+Cloud/)

  // Only the last try may change anything: Escape drops 'Hall', ' Sales floor ' is the old name
  // once its blanks are cut, and blanks alone are no name. Each round looks for the row under its
  // old name, so a wrongly accepted try would also stop the next one.
  for (const [typed, key] of [
    ['Hall', 'Escape'],
    [' Sales floor ', 'Enter'],
    ['  ', 'Tab'],
    ['Shop', 'Enter'],
  ] as const) {
    await list.choose('Sales floor', RENAME)
    await list.nameField.fill(typed)
    await list.nameField.press(key)
  }
  await expectStored('Shop, Plant room (Roof)')
  expect(writesTo(unit)).toBe(1)

  await list.choose('Roof', DUPLICATE)
  await expectStored('Shop, Plant room (Roof, Copy of Roof)')
  // Index 1 is Plant room, which holds both. The check of the outline has to come first: if both
  // were missing, two undefined values would pass as equal here.
  const [roof, copy] = storedViewsOf(unit)[1]?.subViews.map(contentOf) ?? []
  expect(copy).toEqual(roof)

  // Plant room comes last because a view with sub-views cannot be deleted. Waiting for each row to
  // go keeps the next step from meeting a parent that still has a child.
  for (const name of ['Roof', 'Copy of Roof', 'Plant room']) {
    await list.remove(name)
    await list.row(name).waitFor({ state: 'detached' })
  }
  await expectStored('Shop')
})

test('a search hides no sub-view from the delete, and no file from the duplicate', async ({
  start,
}) => {
  const { unit, list, expectNames } = await start()
  await expectNames(ALL)
  // The search ignores case: 'ROO' is found in 'Plant room' and in 'Roof', but not in 'Sales
  // floor'.
  await list.search.fill('ROO')
  await expectNames(['Plant room', 'Roof'])
  // The blank at the end is ignored. Roof is now filtered out, yet Plant room still holds it, so
  // the delete must stay disabled.
  await list.search.fill('plant room ')
  await expectNames(['Plant room'])
  expect(await list.disabledEntries('Plant room')).toEqual([DELETE])
  await list.search.fill('cellar')
  await list.box.getByText(en.t3525).waitFor()

  // Another user's file, which this list has never seen.
  const foreign = Buffer.from('of another user')
  // Put on the unit behind the app's back, after the list was read. The free name must therefore
  // come from a fresh look at the unit: going by the rows on screen, the copy would be called
  // sitefp2.flp and overwrite this file.
  unit.files.set('graphics/sitefp2.flp', foreign)
  await list.search.fill('sitefp1')
  await list.choose('sitefp1.flp', DUPLICATE)
  await list.row('sitefp3.flp').waitFor()
  expect(unit.files.get('graphics/sitefp2.flp')).toEqual(foreign)
  expect(unit.files.get('graphics/sitefp3.flp')).toEqual(unit.files.get('graphics/sitefp1.flp'))
})

test('unit views fill five places, and are deleted', async ({ start }) => {
  const { unit, list, expectNames } = await start()
  await expectNames(ALL)
  await list.box.getByText(`${en.t3885}'`).waitFor()
  expect(await list.disabledEntries('plant_flp.flp')).toEqual([RENAME, DUPLICATE, EXPORT])

  await list.choose('sitefp1.flp', DUPLICATE)
  await list.row('sitefp2.flp').waitFor()

  // Two at once must not take the same name.
  const release = unit.hold(WRITE)
  // The held write keeps the first copy unfinished while the second is chosen. They must become
  // sitefp3.flp and sitefp4.flp, although neither exists when the second is asked for.
  await list.choose('sitefp1.flp', DUPLICATE)
  await list.choose('sitefp2.flp', DUPLICATE)
  release()
  await list.row('sitefp4.flp').waitFor()
  // plant_flp.flp and sitefp1.flp to sitefp4.flp now fill the five places, which is why even a
  // unit view that could be copied before offers no duplicate.
  expect(await list.disabledEntries('sitefp3.flp')).toEqual([RENAME, DUPLICATE])

  unit.trouble('http-500', { action: 'delete_files' })
  await list.remove('sitefp1.flp')
  await list.notice.getByText(en.t3816).waitFor()
  // The notice of the first failure has to be gone before the next delete, or the later count of
  // such notices would find this old one.
  await list.notice.first().waitFor({ state: 'detached' })
  // The browser sends the delete again, which the unit then refuses.
  unit.trouble('lost-answer', { action: 'delete_files' })
  await list.remove('sitefp1.flp')
  await list.row('sitefp1.flp').waitFor({ state: 'detached' })
  expect(unit.files.has('graphics/sitefp1.flp')).toBe(false)
  // One delete that failed, one whose answer was lost, and the one that the browser sent again.
  expect(unit.commands('delete_files')).toHaveLength(3)

  // A duplicate reads the listing to find a free name. When that read fails nothing may be
  // written, so the count stays at the three copies made above.
  unit.trouble('http-500', LISTING)
  await list.choose('sitefp2.flp', DUPLICATE)
  await list.notice.getByText(en.t3817).waitFor()
  // The refusal of the repeated delete was not told as a failure, since the file was gone as
  // wanted.
  expect(await list.notice.getByText(en.t3816).count()).toBe(0)
  expect(writesTo(unit)).toBe(3)
})

test('under the older remote interface a unit view is not edited', async ({ start }) => {
  const { list } = await start({
    prepare({ site }) {
      site.units[0].row('20091-3', 'Remote user interface').value = 1
    },
  })
  await list.link('Sales floor').waitFor()
  await list.row('sitefp1.flp').waitFor()
  // A wait for 'detached' also passes when nothing has been drawn yet. The waits for a cloud
  // view's link and for this row come first, so that the missing link means something.
  await list.link('sitefp1.flp').waitFor({ state: 'detached' })
  expect(await list.disabledEntries('sitefp1.flp')).toEqual([RENAME, DUPLICATE])
})

test('one drag moves a row four times and writes once; a drop nests it', async ({ start }) => {
  const { unit, list, expectNames, expectStored } = await start(storing([...'ABCDE']))
  await expectNames([...'ABCDE'])

  await list.pickUp('A')
  for (const order of ['BACDE', 'BCADE', 'BCDAE', 'BCDEA']) {
    // The target is the row that A has just passed, which stands right before A in the new order:
    // for 'BCADE', A is at index 2 and the target is C.
    await list.dragToPlaceOf(order.charAt(order.indexOf('A') - 1))
    await expectNames([...order])
  }
  // The order on screen has changed four times by now, but only letting go may write it.
  expect(writesTo(unit)).toBe(0)
  await list.letGo()
  await expectStored('B, C, D, E, A')
  expect(writesTo(unit)).toBe(1)

  await list.pickUp('D')
  await list.dragOver('B')
  await list.box.getByText('Drop inside → B').waitFor()
  await list.letGo()
  await expectStored('B (D), C, E, A')

  await list.pickUp('B')
  await list.dragOver('D')
  await list.letGo()
  // B cannot go into its own sub-view, so the outline stays as it was. It would match at once,
  // before the drop had any effect; waiting for the third write makes the check after it count.
  await expect.poll(() => writesTo(unit)).toBe(3)
  await expectStored('B (D), C, E, A')

  await list.pickUp('D')
  await list.dragToPlaceOf('E')
  await expectNames([...'BCDEA'])
  await list.letGo()
  await expectStored('B, C, D, E, A')
})

test('a refused write is told and taken back, and a lost session ends the login', async ({
  start,
}) => {
  const { page, unit, list, expectNames, expectStored } = await start()
  await expectNames(ALL)
  // One refusal for the delete and one for the move. The duplicate after them is then the first
  // write to get through, and its result shows that neither refused change was kept for later.
  unit.trouble('http-500', { ...WRITE, times: 2 })

  await list.remove('Sales floor')
  await list.notice.getByText(`${en.t3819} Internal Server Error`).waitFor()
  await list.pickUp('Sales floor')
  await list.dragToPlaceOf('Plant room')
  await expectNames([...UNIT_VIEWS, 'Plant room', 'Sales floor'])
  await list.letGo()
  await expectNames([...UNIT_VIEWS, 'Sales floor', 'Plant room'])

  await list.choose('Plant room', DUPLICATE)
  await expectStored(`${STORED}, Copy of Plant room`)

  unit.trouble({ error: XmlErrorCode.INVALID_USER_REQUEST }, WRITE)
  await list.choose('Sales floor', DUPLICATE)
  await loginPage(page).form.waitFor()
  await page.getByText(en.t2100).first().waitFor()
})

test('a delete that waits behind a refused move takes no sub-view along', async ({ start }) => {
  const { page, unit, list, expectNames, expectStored } = await start()
  await expectNames(ALL)
  // Both changes queue up behind this hold: the move, which will be refused, and the delete, which
  // looks harmless only because the move has emptied Plant room on the screen.
  const release = unit.hold(WRITE)
  unit.trouble('http-500', WRITE)

  await list.pickUp('Roof')
  await list.dragToPlaceOf('Sales floor')
  await list.letGo()
  await list.remove('Plant room')
  // Changing the hash does not reload the page, so the waiting changes live on while the list
  // itself is gone. On return the list must show the move that is still pending.
  await page.evaluate(() => location.assign('#/alarms/active'))
  await list.box.waitFor({ state: 'detached' })
  await page.goBack()
  await expectNames([...UNIT_VIEWS, 'Roof', 'Sales floor', 'Plant room'])
  release()

  // With the move refused, Roof is back inside Plant room, and carrying out the delete would
  // remove both. It is given up with a notice instead, and the storage stays as it was.
  await list.notice.getByText(en.t5030).waitFor()
  await expectNames(ALL)
  await expectStored(STORED)
})

test('a copy that ends after the list was left is there at the next visit', async ({ start }) => {
  const { page, unit, list, expectNames } = await start()
  await expectNames(ALL)
  const release = unit.hold(WRITE)
  await list.choose('sitefp1.flp', DUPLICATE)
  // The list may be left only once the unit has received the write; otherwise the test would not
  // show a copy that ends without its list.
  await expect.poll(() => writesTo(unit)).toBe(1)
  await page.evaluate(() => location.assign('#/alarms/active'))
  await list.box.waitFor({ state: 'detached' })
  release()
  await expect.poll(() => unit.files.has('graphics/sitefp2.flp')).toBe(true)
  await page.goBack()
  await list.row('sitefp2.flp').waitFor()
})

test('until a change is written its row is busy, and the browser asks before it closes', async ({
  start,
}) => {
  const { page, unit, list, expectNames, expectStored } = await start()
  await expectNames(ALL)
  const { isCloseQuestioned } = mainLayout(page)
  const release = unit.hold(WRITE)
  await list.choose('Roof', RENAME)
  await list.nameField.fill('Attic')
  await list.nameField.press('Enter')
  await list.spinnerOf('Roof').waitFor()
  expect(await list.spinnerOf('Sales floor').count()).toBe(0)
  expect(await isCloseQuestioned()).toBe(true)

  await page.evaluate(() => location.assign('#/alarms/active'))
  await list.box.waitFor({ state: 'detached' })
  // The question belongs to the unfinished write and not to the list, so it must outlast the
  // change of screen.
  expect(await isCloseQuestioned()).toBe(true)
  release()
  await expectStored('Sales floor, Plant room (Attic)')
  await expect.poll(isCloseQuestioned).toBe(false)
})

test('a view of each kind is exported', async ({ start }) => {
  const { page, list } = await start()

  const nested = await savedFile(page, () => list.choose('Roof', EXPORT))
  expect(nested.name).toBe('Roof.zip')
  // A cloud view lies in a folder named after its stored id, while a unit view lies at the top of
  // its archive.
  expect(Object.keys(readZip(nested.bytes))).toEqual([`${storedIdOf('Roof')}/view.json`])

  const ofUnit = await savedFile(page, () => list.choose('sitefp1.flp', EXPORT))
  const record = JSON.parse(`${readZip(ofUnit.bytes)['view.json']}`)
  expect(ofUnit.name).toBe('sitefp1.flp.zip')
  expect(Object.keys(record)).toEqual(['id', 'name', 'xml', 'rules', 'sortIndex', 'source'])
  expect(record).toMatchObject({ id: 'sitefp1.flp-1', source: 'System Manager' })
  expect(record.rules).toHaveLength(12)
})

test.for(['at login', 'since'])(
  'a view is not exported without the points of a unit that is away %s',
  async (when, { start }) => {
    const leave = ({ site }: App) => site.units[1].trouble('http-500', { times: Infinity })
    const { app, list } = await start({ prepare: when === 'at login' ? leave : undefined })
    await list.row('sitefp1.flp').waitFor()
    // In the case 'since' the unit goes away only here, after the list has loaded with both units
    // present.
    leave(app)
    await list.choose('sitefp1.flp', EXPORT)
    await list.notice.getByText(/^Unit 1: .+ could not be read/).waitFor()
  },
)

test('the export of all views is imported again; a failed one is told', async ({ start }) => {
  const { page, unit, list, expectNames } = await start()
  const dialog = page.getByTestId('export-allGraphics-modal')
  async function exportAll() {
    await list.exportAll.click()
    await dialog.getByRole('button', { name: EXPORT }).click()
    await dialog.getByRole('button', { name: en.t44 }).click()
  }
  await expectNames(ALL)
  const before = storedViewsOf(unit)

  // Fails a single read, so the first export is told as failed and the second, inside `savedFile`,
  // goes through.
  unit.trouble('http-500', { action: 'get_file', attributes: { filename: 'sitefp1.flp' } })
  await exportAll()
  await list.notice.getByText('Internal Server Error').waitFor()

  const { name, bytes } = await savedFile(page, exportAll)
  const migration = graphicMigration(page)
  expect(name).toBe('scada-views.zip')
  await list.migrate.click()
  await migration.import.click()
  await migration.pickFile(name, bytes)
  await migration.import.click()
  await migration.tick(en.t3154).check()
  expect(await migration.displayOptions.count()).toBe(0)
  await migration.ok.click()
  await migration.finish.click()

  // The import takes no unit view back.
  await expect.poll(() => list.rows.count()).toBe(ALL.length + 3)
  // Imported views are added behind the present ones, so those after the old top-level count are
  // the copies.
  const copies = storedViewsOf(unit).slice(before.length)
  expect(copies.map(contentOf)).toEqual(before.map(contentOf))

  // A cloud view with the name of a unit's file keeps its own drawing.
  await list.choose('Sales floor', RENAME)
  await list.nameField.fill('sitefp1.flp')
  await list.nameField.press('Enter')
  await expect.poll(() => list.row('sitefp1.flp').count()).toBe(2)
  await list.search.fill('.flp')
  // The search also narrows the export. Of the three rows that match '.flp', plant_flp.flp cannot
  // be exported, which leaves the unit's sitefp1.flp with its 12 rules and the renamed Sales floor
  // with the drawing it had before.
  const [ofUnit, namesake, ...others] = viewsInZip((await savedFile(page, exportAll)).bytes)
  expect([ofUnit?.rules.length, namesake?._xml, others]).toEqual([12, before[0]?._xml, []])
})

test('SVG files replace the backgrounds of their views, or of none', async ({ start }) => {
  const { page, unit, list } = await start()
  const dialog = page.getByTestId('replace-background-modal')
  const buffer = Buffer.from(svgOf(ROOF, 2))
  const svg = (name: string) => ({ name, buffer, mimeType: 'image/svg+xml' })
  // One answer for each top-level view, here Sales floor and then Plant room; sub-views are not
  // looked at.
  const holdsPicture = () =>
    storedViewsOf(unit).map(({ _xml }) => _xml.includes(`svg+xml,${buffer.toString('base64')}`))
  async function pick(files: ReturnType<typeof svg>[]) {
    await list.replace.click()
    await dialog.getByTestId('svg-files').setInputFiles(files)
  }
  async function replace(outcome: string) {
    await dialog.getByRole('button', { name: en.t44 }).click()
    await dialog.getByText(outcome).waitFor()
    await dialog.getByRole('button', { name: en.t108 }).click()
  }

  unit.trouble('http-500', WRITE)
  await pick([svg('Sales floor.svg')])
  await replace('Views not updated: 1')

  // Of these four only the first can be used: Roof is a sub-view, whose box cannot be ticked,
  // '<svg' is no complete SVG, and the last is a PNG. Hence one updated view, and Sales floor
  // keeps its background.
  await pick([
    ...['Plant room.svg', 'Roof.svg'].map(svg),
    { ...svg('Sales floor.svg'), buffer: Buffer.from('<svg') },
    { ...svg('Sales floor.png'), mimeType: 'image/png' },
  ])
  await page.getByText(`Sales floor.png ${en.t3205}`).waitFor()
  await page.getByText(`Sales floor.svg: ${en.t4721}`).waitFor()
  expect(await dialog.getByRole('checkbox', { name: 'Roof.svg' }).isDisabled()).toBe(true)
  await replace('Views updated: 1')
  expect(holdsPicture()).toEqual([false, true])
})

test('a failed listing leaves the cloud views, under a warning that stays', async ({ start }) => {
  const { list, expectNames } = await start({
    prepare: ({ site }) => site.units[0].trouble('http-500', LISTING),
  })
  await list.notice.getByText(en.t3818).waitFor()
  await expectNames(ALL.slice(UNIT_VIEWS.length))
  // Looked for in the list and not among the notices, since notices go away after a while.
  await list.box.getByText(en.t3818).waitFor()
})

test('a failed read never passes for an empty list', async ({ start }) => {
  const { page, list } = await start({
    site: oneUnitSite(),
    prepare({ site }) {
      site.units[0].trouble('http-500', LISTING)
      site.units[0].trouble('http-500', { attributes: { filename: STORAGE_NAME } })
    },
  })
  await list.box.getByText(en.t959).waitFor()
  await list.box.getByTestId('contentError-retry-button').click()
  await list.box.getByText(en.t5299).waitFor()
  for (const button of [list.migrate, list.replace, list.exportAll]) {
    expect(await button.isDisabled()).toBe(true)
  }

  const dialog = newViewDialog(page)
  await dialog.open()
  // With a name filled in, a missing name cannot be the reason why saving is disabled.
  await dialog.name.fill('Hall')
  expect([await dialog.message.innerText(), await dialog.save.isDisabled()]).toEqual([
    en.t959,
    true,
  ])
})

test('fifteen cloud views are the most', async ({ start }) => {
  // Fourteen views leave room for one more: the copy of A becomes the fifteenth, and that of B is
  // refused.
  const { unit, list } = await start(storing([...'ABCDEFGHIJKLMN']))
  // Behind this write neither copy is made yet, so that both can be chosen.
  const release = unit.hold(WRITE)
  await list.choose('N', RENAME)
  await list.nameField.fill('Hall')
  await list.nameField.press('Enter')
  await expect.poll(() => writesTo(unit)).toBe(1)
  await list.choose('A', DUPLICATE)
  await list.choose('B', DUPLICATE)
  release()
  await list.notice.getByText(en.t3828).waitFor()
  await list.row('Copy of A').waitFor()
  expect(await list.disabledEntries('A')).toEqual([DUPLICATE])
  // `force` skips Playwright's own checks before it hovers, as the button is disabled.
  await list.migrate.hover({ force: true })
  await list.box.getByText(en.t3575).waitFor()
})

test('on a phone, the pages of a unit list its own views alone', async ({ start }) => {
  const viewport = { width: 390, height: 700 }
  const { page, list, expectNames } = await start({ embedded: true, context: { viewport } })
  await expectNames(UNIT_VIEWS)
  expect(await list.box.getByRole('columnheader').count()).toBe(0)
  for (const [button, reason] of [
    [list.replace, en.t3884],
    [list.migrate, en.t3879],
  ] as const) {
    expect(await button.isDisabled()).toBe(true)
    await button.hover({ force: true })
    await list.box.getByText(reason).waitFor()
  }
  // A scroll width above that of the viewport would mean that the page can be pushed sideways.
  const widthOfPage = await page.getByTestId('graphic-view').evaluate((box) => box.scrollWidth)
  expect(widthOfPage).toBeLessThanOrEqual(viewport.width)

  const dialog = newViewDialog(page)
  await dialog.open()
  expect(await dialog.name.inputValue()).toBe('sitefp2.flp')
  expect(await dialog.radio(en.t3812).isDisabled()).toBe(true)
})
