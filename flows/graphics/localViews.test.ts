/*
 * Takes the panel of local views through creating, duplicating, deleting, exporting and importing,
 * in a browser against a simulated site. A shared helper puts view files on the unit, installs the
 * page's clock before the app starts and hands back the page objects together with the unit.
 * Results are judged on the unit itself: its view files are recognised by their bytes, and its
 * recorded commands tell how many writes and restarts an action caused. The main paths run for
 * both generations of unit, the failures and limits on the newer one.
 */
import { describe, expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { projectFile, vizFile, vz2File } from '../../simulator/graphics/graphicFiles'
import { pngOf } from '../../simulator/graphics/pictures'
import { CORNER_SHOP, ROOF } from '../../simulator/graphics/plans'
import type { UnitRecord } from '../../simulator/records'
import { siteForTest } from '../../simulator/siteForTest'
import { olderSite, oneUnitSite } from '../../simulator/sites/smallSites'
import type { RunningUnit } from '../../simulator/startSite'
import { exampleBmp } from '../../testing/exampleBmp'
import { readZip } from '../../testing/readZip'
import { graphicEditor } from '../pages/graphicEditor'
import { newViewDialog } from '../pages/graphicList'
import { localViews } from '../pages/localViews'
import { loginPage } from '../pages/loginPage'
import { type App, type EnterOptions, test } from '../support/fixtures'
import { passTimeUntil } from '../support/passTime'
import { savedFile } from '../support/savedFile'

type EnterApp = (route: string, options: EnterOptions) => Promise<App>

const PROJECT = { 'project.dpj': Buffer.from(projectFile([])) }
/**
 * The pixels run through the palette entries 0 to 3, and each entry is a grey of its own index:
 * pixel 5 uses entry 1, which is [1, 1, 1].
 */
const BITMAP = Buffer.from(
  exampleBmp(
    (pixel) => pixel % 4,
    (index) => [index, index, index],
  ),
)
/**
 * G08 has to fit the type of this object as well. Hence the wider type for project: without it,
 * TypeScript would demand a project.dpj, which the older generation does not have.
 */
const G09 = {
  name: 'G09',
  ending: 'vz2',
  write: vz2File,
  project: PROJECT as Record<string, Buffer>,
  picture: { name: 'roof.png', mimeType: 'image/png', buffer: pngOf(ROOF) },
  deletion: 'delete_files',
  // Its sessions outlast a restart.
  site: (changes: Partial<UnitRecord>) => oneUnitSite({ security: 'compatible', ...changes }),
}
const G08 = {
  name: 'G08',
  ending: 'viz',
  write: vizFile,
  project: {},
  picture: { name: 'roof.bmp', mimeType: 'image/bmp', buffer: BITMAP },
  deletion: 'delete_ffs_files',
  site: olderSite,
}

/** Three different pictures, all of the one size that an older unit takes. */
function graphicsOf({ write }: typeof G09) {
  // Keeping the first 3, 4 or 5 fixtures makes the bytes differ. That matters because onUnit tells
  // files apart by content alone and reports the first match.
  const draw = (count: number) =>
    write({ ...CORNER_SHOP, fixtures: CORNER_SHOP.fixtures.slice(0, count) }, [])
  return [draw(3), draw(4), draw(5)] as const
}
const [SHOP, PLANT, ROOFTOP] = graphicsOf(G09)
/**
 * The order of the names matters to the test that lets the first or the third upload fail.
 */
const THREE_VIEWS = { ...PROJECT, 'a.vz2': SHOP, 'b.vz2': PLANT, 'c.vz2': ROOFTOP }

async function openPanel(
  enterApp: EnterApp,
  held: Record<string, Buffer>,
  { generation = G09, changes = {} as Partial<UnitRecord>, prepare = (_: App) => {} } = {},
) {
  // The project file of the generation goes onto the unit with the views, as the exports are
  // expected to contain it.
  const entries = Object.entries({ ...generation.project, ...held })
  const files = Object.fromEntries(entries.map(([name, bytes]) => [`user/${name}`, bytes]))
  // An older site has the list page only with its views in the cloud.
  const settings = generation === G08 ? (await siteForTest(oneUnitSite())).blobStore.settings : {}
  const app = await enterApp('/graphic-editor', {
    site: generation.site({ files, ...changes }),
    settings,
    async prepare(app) {
      await app.page.clock.install()
      // Runs before the app is entered, so a fault set here already meets the first listing.
      prepare(app)
    },
  })
  const [unit] = app.site.units
  const local = localViews(app.page)

  /** Which of the given files lies under each name on the unit, by its position among them. */
  const onUnit = (...known: Buffer[]) =>
    Object.fromEntries(
      [...unit.files]
        .filter(([path]) => /\.(viz|vz2)$/.test(path))
        .map(([path, bytes]) => [path.slice(5), known.findIndex((file) => file.equals(bytes))]),
    )

  // Lets time pass until the dialog shows its result and then closes it, so the text has to be one
  // that appears at the end of the work.
  async function finish(dialog: typeof local.work, text: string) {
    await passTimeUntil(app, dialog.box.getByText(text))
    await dialog.button(en.t108).click()
  }

  return { ...app, app, unit, local, onUnit, finish }
}

describe.for([G09, G08])('on $name', (generation) => {
  const [shop, plant, roof] = graphicsOf(generation)
  // For example, place(2) is u0site2.vz2 on G09 and u0site2.viz on G08. The files held at the
  // start take places 1 and 3 and leave a gap at 2.
  const place = (number: number) => `u0site${number}.${generation.ending}`
  const held = { [place(1)]: shop, [place(3)]: plant }

  test('a new view takes the free place, and opens in the editor', async ({ enterApp }) => {
    const { app, page, unit, local, onUnit } = await openPanel(enterApp, held, { generation })
    const dialog = newViewDialog(page)
    await local.link(place(1)).waitFor()
    await dialog.create(en.t3813, { file: generation.picture })
    await passTimeUntil(app, dialog.box.getByText(en.t3578))
    await dialog.ok.click()

    await local.link(place(2)).click()
    await graphicEditor(page).background.waitFor()
    // The new view shows as -1 because its bytes match neither of the known files. The other two
    // must be untouched.
    expect(onUnit(shop, plant)).toEqual({ [place(1)]: 0, [place(2)]: -1, [place(3)]: 1 })
    expect(restartsOf(unit)).toBe(1)
  })

  test('a view is duplicated and deleted, each with one restart', async ({ enterApp }) => {
    const { page, unit, local, onUnit, finish } = await openPanel(enterApp, held, { generation })
    expect(await local.link(place(3)).getAttribute('href')).toMatch(/\/local\/edit\/u0site3-2$/)

    // Someone else takes the next place while the list is shown.
    unit.files.set(`user/${place(2)}`, roof)
    // The upload of the copy waits until release(), so Escape is pressed in the middle of the
    // work. The dialog must survive it, as finish() reads the result there.
    const release = unit.hold({ action: 'load_file' })
    await local.change(place(3), en.t2213)
    await local.work.box.getByText(en.t3546).waitFor()
    await page.keyboard.press('Escape')
    release()
    await finish(local.work, en.t3548)
    // Places 1 and 3 were held, 2 was taken by someone else, and the copy went to 4. Had the app
    // relied on the list on screen, it would have written over place 2.
    await expect.poll(local.names).toHaveLength(4)

    // Sent twice by the browser, and refused the second time.
    unit.trouble({ repeatedAfter: 0 }, { action: generation.deletion })
    await local.change(place(1), en.t2215)
    await finish(local.work, en.t3543)
    await expect.poll(() => local.count.textContent()).toBe('Local views (3 of 5)')
    // Place 2 still holds the other person's roof (2), while 3 and 4 both hold the plant (1), the
    // original and its copy.
    expect(onUnit(shop, plant, roof)).toEqual({ [place(2)]: 2, [place(3)]: 1, [place(4)]: 1 })
    // Both requests for the one deletion are recorded. The refusal of the second must not turn the
    // success into a failure.
    expect(unit.commands(generation.deletion)).toHaveLength(2)
    expect(restartsOf(unit)).toBe(2)
  })

  test('views are exported, and the export is imported again', async ({ enterApp }) => {
    const { app, page, unit, local, onUnit, finish } = await openPanel(enterApp, held, {
      generation,
    })
    const { importer, exportAll } = local

    // The export is run inside savedFile so that the download it sets off is caught.
    const one = await savedFile(page, async () => {
      await local.choose(place(3), en.t2214)
      await finish(local.work, en.t3552)
    })
    expect(one.name).toBe(`${place(3)}.zip`)
    expect(base64Of(readZip(one.bytes))).toEqual(
      base64Of({ ...generation.project, [place(3)]: plant }),
    )

    const all = await savedFile(page, async () => {
      await local.button(en.t2214).click()
      await exportAll.button(en.t2214).click()
      await passTimeUntil(app, exportAll.box.getByText(en.t3558))
      await exportAll.button(en.t44).click()
    })
    expect(all.name).toBe('Local-views.zip')
    expect(base64Of(readZip(all.bytes))).toEqual(base64Of({ ...generation.project, ...held }))
    // Exports only read, so the unit has no reason to restart.
    expect(restartsOf(unit)).toBe(0)

    await importer.openFileStep()
    await importer.pickFile(all.name, all.bytes)
    await importer.button(en.t3027).click()
    // Place 3 is ticked before place 1 on purpose: the result below depends on this order.
    await importer.tick(place(3)).check()
    await importer.tick(place(1)).check()
    const widths = () =>
      importer.box
        .locator('img')
        .evaluateAll((pictures: HTMLImageElement[]) => pictures.map((one) => one.naturalWidth > 0))
    // A natural width above zero means that the browser could decode the preview, not just that an
    // img element exists.
    await expect.poll(widths).toEqual([true, true])
    // The second click must not start another import: four views and one restart are expected in
    // the end.
    await importer.button(en.t44).dblclick()
    await importer.box.getByText(en.t3573).waitFor()
    await page.keyboard.press('Escape')
    await finish(importer, en.t3574)

    await expect.poll(local.names).toHaveLength(4)
    // In the order of ticking.
    expect(onUnit(shop, plant)).toEqual({
      ...{ [place(1)]: 0, [place(3)]: 1 },
      ...{ [place(2)]: 1, [place(4)]: 0 },
    })
    expect(restartsOf(unit)).toBe(1)
  })
})

test('a restart that ends the session leads to the login', async ({ enterApp }) => {
  const changes = { security: 'enforcing' } as const
  const { app, page, local, onUnit } = await openPanel(
    enterApp,
    { 'u0site1.vz2': SHOP },
    { changes },
  )
  await local.choose('u0site1.vz2', en.t2215)
  await local.question.box.getByText(en.t3639).waitFor()
  await local.question.button(en.t298).click()

  // Any poll may meet the lost session first.
  const ended = page.getByText(en.t2100).first()
  // Either text may come first, or both may be there together. The last first() is needed because
  // a locator that matches two elements makes the wait fail.
  await passTimeUntil(app, local.work.box.getByText(en.t3543).or(ended).first())
  // The dialog may already have gone with the session. An ordinary click would then wait for the
  // button until it times out, while this one does nothing if there is none.
  await local.work.button(en.t108).evaluateAll((buttons: HTMLElement[]) => buttons[0]?.click())
  await ended.waitFor()
  await loginPage(page).password.waitFor()
  expect(await local.work.box.count()).toBe(0)
  // The deletion itself was carried out before the session ended, so no view is left.
  expect(onUnit()).toEqual({})
})

test('each failure is told, and none passes for success', async ({ enterApp, allowErrors }) => {
  allowErrors(/500/, /XML connector PUT error/)
  const { page, unit, local, onUnit } = await openPanel(
    enterApp,
    { 'u0site1.vz2': SHOP },
    {
      prepare: ({ site }) =>
        site.units[0].trouble('http-500', { action: 'read_viz_file', times: Infinity }),
    },
  )
  await local.panel.getByText(en.t951).waitFor()
  // While the listing fails, the number of views is unknown and must not be shown as 0.
  expect(await local.count.textContent()).toBe('Local views (? of 5)')
  await local.panel.getByTestId('contentError-retry-button').hover()
  unit.recover()
  await local.panel.getByTestId('contentError-retry-button').click()

  // Runs one action against a single fault and expects its message. Moving the clock on by four
  // seconds makes the message go away, since the next call may expect the same text and would
  // otherwise find the old one.
  async function fails(action: string, text: string, act: () => Promise<void>) {
    await local.rows.first().waitFor()
    unit.trouble('http-500', { action })
    await act()
    await page.getByText(text).waitFor()
    await local.work.box.waitFor({ state: 'detached' })
    await page.clock.fastForward(4000)
    await page.getByText(text).waitFor({ state: 'detached' })
  }
  await fails('delete_files', en.t3536, () => local.change('u0site1.vz2', en.t2215))
  // Duplicating a view reads the file, lists the places and writes the copy. Each of these steps
  // fails once.
  for (const action of ['get_file', 'read_viz_file', 'load_file']) {
    // The list is read again after each failure: the question lets that pass first.
    await local.choose('u0site1.vz2', en.t2213)
    await fails(action, en.t3537, () => local.question.button(en.t298).click())
  }
  await fails('get_file', en.t3538, () => local.choose('u0site1.vz2', en.t2214))
  await local.button(en.t2214).click()
  await fails('get_file', en.t4973, () => local.exportAll.button(en.t2214).click())
  // A failed export of all views leaves its dialog open, so it has to be closed before the menu
  // can be used again.
  await local.exportAll.button(en.t45).click()
  // None of the failures has removed, changed or added a view.
  expect(onUnit(SHOP)).toEqual({ 'u0site1.vz2': 0 })

  // Here the deletion succeeds and only the restart is refused, which is told in the dialog
  // instead of a passing message.
  unit.trouble({ error: XmlErrorCode.DATA_UNAVAILABLE }, { action: 'restart_app' })
  await local.change('u0site1.vz2', en.t2215)
  await local.work.box.getByRole('alert').waitFor()
  await local.work.button(en.t108).click()
  await local.panel.getByText(en.t3524).waitFor()
  expect(await local.button(en.t2214).isDisabled()).toBe(true)
  // The refused restart is recorded as well. The failed actions before it must not have asked for
  // one.
  expect(restartsOf(unit)).toBe(1)
})

test('a unit that has filled up meanwhile is not written to', async ({ enterApp }) => {
  const { page, unit, local } = await openPanel(enterApp, { 'u0site1.vz2': SHOP })
  // The list has to be on screen before the places fill up, so that duplicating is still offered.
  await local.rows.waitFor()
  for (const number of [2, 3, 4, 5]) unit.files.set(`user/u0site${number}.vz2`, PLANT)

  await local.change('u0site1.vz2', en.t2213)
  await page.getByText(en.t3576).waitFor()
  await expect.poll(local.names).toHaveLength(5)
  // The places are checked again before writing, so the upload is never sent.
  expect(unit.commands('load_file')).toEqual([])
  expect(await local.button(en.t3027).isDisabled()).toBe(true)
  await local.openMenu('u0site5.vz2')
  expect(await local.menuEntry(en.t2213).getAttribute('aria-disabled')).toBe('true')
})

test('a listing that names fewer files than it counts allows no write', async ({ enterApp }) => {
  const { page, unit, local } = await openPanel(enterApp, {
    'u0site1.vz2': SHOP,
    'u0site2.vz2': PLANT,
  })
  await local.link('u0site1.vz2').waitFor()
  // The reply counts two files but leaves out u0site1.vz2. Judged by the names alone, place 1
  // would look free and the new view would overwrite the shop.
  const files = '<files><file>u0site2.vz2</file></files>'
  const reply = `<resp error="0"><total_files>2</total_files>${files}</resp>`
  unit.trouble({ reply }, { action: 'read_viz_file', times: Infinity })

  await newViewDialog(page).create(en.t3813, { file: G09.picture })
  await page.getByText(en.t3818).waitFor()
  expect(unit.commands('load_file')).toEqual([])
})

test('an import that outlasts its time limit writes over no later view', async ({ enterApp }) => {
  const { page, unit, local, onUnit, finish } = await openPanel(enterApp, { 'u0site1.vz2': SHOP })
  const { importer } = local
  await importer.open({ ...PROJECT, 'a.vz2': PLANT, 'b.vz2': PLANT, 'c.vz2': ROOFTOP })
  await importer.tick(en.t3154).check()
  // One hold for each of the three uploads, so that they can be released one by one.
  const releases = [1, 2, 3].map(() => unit.hold({ action: 'load_file' }))
  await importer.button(en.t44).click()
  for (const [position, release] of releases.entries()) {
    await expect.poll(() => unit.commands('load_file')).toHaveLength(position + 1)
    // Each file within its own limit, all of them beyond the import's.
    await page.clock.fastForward(280_000)
    // The third upload stays held. It is still under way when the import gives up after 3 × 280
    // seconds of page time.
    if (position < 2) release()
  }
  await importer.box.getByText(en.t3101).waitFor()
  await importer.button(en.t45).click()

  await local.change('u0site1.vz2', en.t2213)
  // Once the file has been read, the duplicate is under way while the late upload is still
  // pending.
  await expect
    .poll(() => unit.commands('get_file').map(({ attributes }) => attributes.filename))
    .toContain('u0site1.vz2')
  // This wait runs in real time, not on the page's clock. It gives the duplicate a chance to write
  // too early, before the late upload is released.
  await page.waitForTimeout(500)
  releases[2]?.()
  await finish(local.work, en.t3548)
  // Five files: the shop and its copy (0, 0), the plant imported twice (1, 1) and the rooftop (2).
  // If the copy and the late upload had shared a place, one would be missing.
  expect(Object.values(onUnit(SHOP, PLANT, ROOFTOP)).sort()).toEqual([0, 0, 1, 1, 2])
})

test('an import refuses what the unit cannot take', async ({ enterApp }) => {
  // Three of the five places are taken, so an import may bring two views at most.
  const held = { 'u0site1.vz2': SHOP, 'u0site2.vz2': SHOP, 'u0site3.vz2': SHOP }
  const { unit, local } = await openPanel(enterApp, held)
  const { importer } = local
  const says = (text: string) => importer.box.getByText(text).waitFor()

  await importer.openFileStep()
  await importer.pickFile('views.zip', Buffer.from('no archive'))
  await says(en.t3633)
  await importer.pickZip(PROJECT)
  await says(en.t3637)
  expect(await importer.button(en.t3027).isDisabled()).toBe(true)
  // An entry under __MACOSX gets past the file step, but the next step finds no view to import in
  // it.
  await importer.pickZip({ ...PROJECT, '__MACOSX/u0site1.vz2': SHOP })
  await importer.button(en.t3027).click()
  await says(en.t3100)
  await importer.button(en.t45).click()

  await importer.open({ ...PROJECT, 'u0site1.vz2': SHOP.subarray(0, 500) })
  await says(en.t3635)
  await importer.button(en.t45).click()

  // The folder is dropped and u1 becomes u0, so the first entry is ticked below as u0site1.vz2.
  await importer.open({ ...PROJECT, 'html/u1site1.vz2': SHOP, 'b.vz2': PLANT, 'c.vz2': ROOFTOP })
  await importer.button(en.t44).click()
  await says(en.t3008)
  await importer.tick(en.t3154).check()
  // Three ticked views are one more than the free places. Without one of them the import is
  // allowed again.
  await expect.poll(() => importer.button(en.t44).isDisabled()).toBe(true)
  await importer.tick('u0site1.vz2').uncheck()
  await expect.poll(() => importer.button(en.t44).isDisabled()).toBe(false)
  expect(unit.commands('load_file')).toEqual([])
})

// after is the number of uploads that succeed before the fault. If a.vz2 fails, the other two are
// still written and the unit restarts. If c.vz2 fails, two views are written as well, but no
// restart is sent.
test.for([
  { failed: 'a.vz2', after: 0, ending: en.t4972, button: en.t108, restarts: 1 },
  { failed: 'c.vz2', after: 2, ending: en.t4971, button: en.t45, restarts: 0 },
])(
  'an import names $failed, which was not written',
  async (expected, { enterApp, allowErrors }) => {
    allowErrors(/500/, /XML connector PUT error/)
    const { app, unit, local } = await openPanel(enterApp, {})
    const { importer } = local
    await importer.open(THREE_VIEWS)
    await importer.tick(en.t3154).check()
    unit.trouble('http-500', { action: 'load_file', after: expected.after })
    await importer.button(en.t44).click()

    await passTimeUntil(app, importer.box.getByText(expected.ending))
    // The message is a template, so the name of the failed file is put in the way the app does it.
    await importer.box.getByText(en.t4970.replace('{{files}}', expected.failed)).waitFor()
    await importer.button(expected.button).click()
    await expect.poll(local.names).toHaveLength(2)
    expect(restartsOf(unit)).toBe(expected.restarts)
  },
)

/**
 * The restart command depends on the unit, so both kinds are added up.
 */
function restartsOf(unit: RunningUnit) {
  return unit.commands('restart_app').length + unit.commands('force_reset').length
}

/** Comparing buffers of this size byte by byte takes the test runner seconds. */
function base64Of(files: Record<string, Buffer>) {
  // The result is a list of pairs, so a comparison also checks the order of the files, with the
  // project file first where there is one.
  return Object.entries(files).map(([name, bytes]) => [name, bytes.toString('base64')])
}
