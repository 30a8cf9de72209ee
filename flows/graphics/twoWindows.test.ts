/*
 * Lets two parties change the same graphics and checks that neither loses work unawares. The other
 * party is a second window from `openWindow`, or `changeBehindTheList`, which writes to the
 * storage without a page. In most tests the first window reads, the other side changes, and then
 * the first window saves, opens or exports. What counts is the content on the unit afterwards, and
 * whether a question was asked. Further tests hold back or fail the read to see what is shown and
 * kept meanwhile.
 */
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { changeViews } from '@/unit/graphics/storage/changeViews'
import { openXmlStorage } from '@/unit/graphics/storage/openStorage'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { STORAGE_NAME } from '../../simulator/graphics/siteGraphics'
import { storedIdOf } from '../../simulator/graphics/storedViews'
import { stillSupermarket } from '../../simulator/sites/supermarket'
import { macAddressOf } from '../../simulator/topics/units'
import { openPage } from '../../testing/openPage'
import { diagramScreen, drawRoute } from '../pages/diagram'
import { editRoute, graphicEditor } from '../pages/graphicEditor'
import {
  GRAPHIC_LIST,
  graphicList,
  newViewDialog,
  outlineOf,
  storedViewsOf,
  viewsInZip,
} from '../pages/graphicList'
import { graphicViewer, VIEWER, viewRoute } from '../pages/graphicViewer'
import { mainLayout } from '../pages/mainLayout'
import { enter } from '../support/enter'
import { type App, test } from '../support/fixtures'
import { savedFile } from '../support/savedFile'
import { FLP, readFile, storedView } from './unitBytes'

const SUPERMARKET = { site: stillSupermarket(), settings: { SCADA_STORAGE: 'xml' } }
const SALES_FLOOR = editRoute(storedIdOf('Sales floor'))

/** Another window of the same site, with a login of its own. */
async function openWindow(app: App, route: string) {
  // The page belongs to the same browser context, so both windows share what the browser stores
  // for the site.
  const page = await app.page.context().newPage()
  await enter({ ...app, page }, route)
  return page
}

test('a rename leaves the view that was made in another window', async ({ enterApp }) => {
  const app = await enterApp(GRAPHIC_LIST, SUPERMARKET)
  const [main] = app.site.units
  const list = graphicList(app.page)
  // This window must have read the storage before the other one adds to it, or there would be
  // nothing outdated to write.
  await list.link('Sales floor').waitFor()
  const other = await openWindow(app, GRAPHIC_LIST)
  await newViewDialog(other).create(en.t3812, { name: 'Kiosk' })
  await graphicList(other).link('Kiosk').waitFor()

  await list.choose('Sales floor', en.t2212)
  await list.nameField.fill('Shop')
  await list.nameField.press('Enter')
  await list.link('Shop').waitFor()
  // The view from the other window appears here too once the rename is through.
  await list.link('Kiosk').waitFor()
  // `outlineOf` puts sub-views in brackets behind their view; the order shows that the renamed
  // view kept its place.
  expect(outlineOf(storedViewsOf(main))).toBe('Shop, Plant room (Roof), Kiosk')
})

test('a plan that was saved or deleted meanwhile is replaced only when the user says so', async ({
  enterApp,
}) => {
  const app = await enterApp(SALES_FLOOR, SUPERMARKET)
  const [main] = app.site.units
  const mine = graphicEditor(app.page)
  // This edit begins before the other window opens, so it rests on the older state of the plan.
  await mine.remove(mine.label('Bakery ovens'))
  const other = await openWindow(app, SALES_FLOOR)
  const theirs = graphicEditor(other)
  await theirs.remove(theirs.label('Stockroom temp'))
  await theirs.saveButton.click()
  await other.getByText(en.t3059).waitFor()
  const saved = storedView(main, 'Sales floor')

  await mine.saveButton.click()
  // This answer declines: the storage keeps the other window's version, while the own edit stays
  // open and unsaved, without being mixed with theirs.
  await mine.answer(en.t299)
  await mine.question.waitFor({ state: 'detached' })
  expect(storedView(main, 'Sales floor')).toEqual(saved)
  await mine.unsavedMark.waitFor()
  expect(await mine.label('Stockroom temp').count()).toBe(1)
  expect(await mine.label('Bakery ovens').count()).toBe(0)

  await other.goto(`${app.url}#${GRAPHIC_LIST}`)
  await graphicList(other).remove('Sales floor')
  await graphicList(other).link('Sales floor').waitFor({ state: 'detached' })
  await mine.saveButton.click()
  // This answer agrees: the deleted view is written again from the own drawing, so it has the
  // label that the other window had removed.
  await mine.answer(en.t298)
  await app.page.getByText(en.t3059).waitFor()
  const names = storedView(main, 'Sales floor').rules.map(({ name }) => name)
  expect(names).toContain('Stockroom temp')
  expect(names).not.toContain('Bakery ovens')
  // The view comes back at the end of the list, not at its former first place.
  expect(outlineOf(storedViewsOf(main))).toBe('Plant room (Roof), Sales floor')
})

const STORAGE_READ = { action: 'get_file', attributes: { filename: STORAGE_NAME } }

/**
 * Opens the storage straight from the test with a login of its own, so a change through it is
 * unknown to the browser's page.
 */
async function openStorageOf({ units: [main] }: App['site']) {
  const login = { url: main.url, user: await openPage().enter(main) }
  return openXmlStorage(macAddressOf(0), login)
}

/** Shows the list, while somebody else gives "Plant room" the drawing of "Roof", or deletes it. */
async function changeBehindTheList(app: App, isDeletion = false) {
  // The list is awaited first, so the page has read the old state before it is changed.
  await graphicList(app.page).link('Plant room').waitFor()
  const storage = await openStorageOf(app.site)
  const view = storage.getViews()[1] ?? expect.unreachable()
  const { xml, rules } = view.subViews[0] ?? expect.unreachable()
  // Inside the callback the view is looked up by its id, not reached through the `view` that was
  // read before.
  await changeViews(storage, () => {
    if (isDeletion) storage.removeView(view.id)
    else Object.assign(storage.getViewById(view.id) ?? {}, { xml, rules })
  })
  // The drawing of Roof, which Plant room has from now on unless it was deleted; tests compare
  // against it.
  return { xml }
}

test.for([true, false])(
  'an editor begins anew with what was saved since the login (node graph: %s)',
  async (NewGraphicEditor, { enterApp }) => {
    const flags = { NewGraphicEditor }
    const app = await enterApp(GRAPHIC_LIST, { ...SUPERMARKET, flags })
    const { page, site } = app
    const [main] = site.units
    const editor = graphicEditor(page)
    const screen = diagramScreen(page)
    const labels = NewGraphicEditor ? editor : screen
    const saved = await changeBehindTheList(app)

    // The hold keeps the new read waiting, so the editor first opens with the outdated drawing and
    // a label of it can be selected.
    const release = main.hold(STORAGE_READ)
    await graphicList(page).link('Plant room').click()
    await screen.click(labels.label('Heat reclaim water'))
    const choice = labels.properties.getByText('Heat reclaim water').first()
    await choice.waitFor()
    release()
    // This label comes with the changed drawing. The old label and the panel that was open for it
    // both have to go.
    await labels.label('41 %').waitFor()
    expect(await labels.label('Heat reclaim water').count()).toBe(0)
    expect(await choice.count()).toBe(0)

    // Undo must not lead back to the outdated drawing: taking in the newer one is no step of the
    // user's.
    await page.keyboard.press('Control+z')
    expect(await editor.unsavedMark.count()).toBe(0)
    await page.getByRole('main').getByRole('button', { name: en.t266 }).click()
    await page.getByText(en.t3059).waitFor()
    // Compares only the start of the picture's data, up to the next semicolon or quote, and not
    // the whole drawing.
    const pictureOf = (drawing: string) => /data:image[^;"]+/.exec(drawing)?.[0] ?? ''
    expect(storedView(main, 'Plant room')._xml).toContain(pictureOf(saved.xml))
  },
)

test.for([true, false])(
  'a viewer comes to show what was saved since the login (node graph: %s)',
  async (NewGraphicEditor, { enterApp }) => {
    const flags = { NewGraphicEditor }
    const app = await enterApp(GRAPHIC_LIST, { ...SUPERMARKET, flags })
    const { page, site, url } = app
    await changeBehindTheList(app)
    await page.clock.install()
    // Counts single commands and not whole reads, which is enough here because the number is only
    // compared for equality.
    const storageReads = () =>
      site.units[0]
        .commands('get_file')
        .filter(({ attributes }) => attributes.filename === STORAGE_NAME).length
    const readsBefore = storageReads()
    const labels = NewGraphicEditor ? graphicEditor(page) : diagramScreen(page)
    const open = () => page.goto(`${url}#${viewRoute('Plant room')}`)
    await open()
    await labels.label('Heat reclaim water').waitFor()

    // A glance reads nothing: the next change would wait for it.
    await page.goto(`${url}#${GRAPHIC_LIST}`)
    await graphicList(page).link('Plant room').waitFor()
    // The viewer has been left by now, so ten seconds more must not set off a read on its behalf.
    await page.clock.fastForward(10_000)
    expect(storageReads()).toBe(readsBefore)

    await open()
    await labels.label('Heat reclaim water').waitFor()
    // This time the viewer stays open for those ten seconds, and the changed drawing takes the
    // place of the outdated one.
    await page.clock.fastForward(10_000)
    await labels.label('41 %').waitFor()
    expect(await labels.label('Heat reclaim water').count()).toBe(0)
  },
)

test('a view that was made since the login is shown at its address without a wait', async ({
  enterApp,
}) => {
  const { page, site, url } = await enterApp(GRAPHIC_LIST, SUPERMARKET)
  await graphicList(page).link('Plant room').waitFor()
  const storage = await openStorageOf(site)
  const { id } = storage.addView('Kiosk')
  // `addView` alone leaves the unit's file as it is; the update writes it.
  await storage.update()
  // No timer runs from now on.
  await page.clock.install()
  // Playwright can pause only at a time that the clock has not passed, so the target lies a minute
  // ahead.
  await page.clock.pauseAt(Date.now() + 60_000)
  await page.goto(`${url}#${VIEWER}/${id}`)
  await page.getByRole('main').getByText('Kiosk').waitFor()
})

test('an export has what was saved since the login', async ({ enterApp }) => {
  const app = await enterApp(GRAPHIC_LIST, SUPERMARKET)
  const list = graphicList(app.page)
  const { xml } = await changeBehindTheList(app)
  // The page still lists the outdated state, so the export has to read the storage again to
  // contain the new drawing.
  const [alone] = viewsInZip(
    (await savedFile(app.page, () => list.choose('Plant room', en.t2214))).bytes,
  )
  // Comparing first and checking for true keeps two long drawings out of the message of a failure.
  expect(alone?._xml === xml).toBe(true)

  await changeBehindTheList(app, true)
  const all = await savedFile(app.page, async () => {
    await list.exportAll.click()
    await app.page.getByRole('dialog').getByRole('button', { name: en.t2214 }).click()
  })
  // The unit's own file is exported along with the stored views, and the view deleted behind the
  // page's back is not.
  expect(viewsInZip(all.bytes).map(({ name }) => name)).toEqual(['sitefp1.flp', 'Sales floor'])
  // The list, too, drops the view after the export has found it gone.
  await list.link('Plant room').waitFor({ state: 'detached' })
})

test.for([
  { canvas: 'node graph', read: 'is on its way', question: en.t5295 },
  { canvas: 'diagram', read: 'is on its way', question: en.t5295 },
  { canvas: 'drawing', read: 'is on its way', question: en.t5295 },
  { canvas: 'node graph', read: 'fails', question: en.t5295 },
  { canvas: 'node graph', read: 'finds it deleted', question: en.t5296 },
])('an edit stays that was begun while the read $read ($canvas)', async (it, { enterApp }) => {
  const { canvas, read, question } = it
  const flags = { NewGraphicEditor: canvas === 'node graph' }
  const app = await enterApp(GRAPHIC_LIST, { ...SUPERMARKET, flags })
  const { page, site, url } = app
  const [main] = site.units
  const editor = graphicEditor(page)
  const screen = diagramScreen(page)
  // Only the node graph has labels of its own kind; the diagram and the drawing share one page
  // object.
  const label = (canvas === 'node graph' ? editor : screen).label('Heat reclaim water')
  await changeBehindTheList(app, read === 'finds it deleted')

  // `release` does nothing in the other cases, so the steps below are the same for all.
  const release = read === 'is on its way' ? main.hold(STORAGE_READ) : () => {}
  if (read === 'fails') main.trouble('http-500', STORAGE_READ)
  const route = canvas === 'drawing' ? drawRoute : editRoute
  await page.goto(`${url}#${route(storedIdOf('Plant room'))}`)
  // The edit is made on the outdated drawing. When the read then ends, it must not replace what
  // the user has begun.
  await screen.click(label)
  await page.keyboard.press('Delete')
  await label.waitFor({ state: 'detached' })
  release()

  await page.getByRole('main').getByRole('button', { name: en.t266 }).click()
  // A deleted view is asked about in other words than a changed or unread one.
  await editor.question.getByText(question.replace('{{name}}', 'Plant room')).waitFor()
  await editor.answer(en.t298)
  await page.getByText(en.t3059).waitFor()
  const names = storedView(main, 'Plant room').rules.map(({ name }) => name)
  // 'Main incomer' shows that the older drawing was saved with the edit in it, and not the one
  // that the other party had stored.
  expect(names).toContain('Main incomer')
  expect(names).not.toContain('Heat reclaim water')
})

test("a unit's file that was saved or deleted meanwhile is replaced only when the user says so", {
  timeout: 120_000,
}, async ({ enterApp }) => {
  const route = editRoute('sitefp1.flp-1')
  const app = await enterApp(route, SUPERMARKET)
  const [main] = app.site.units
  const mine = graphicEditor(app.page)
  // Removed before the other window opens, so this edit starts from the file as it was.
  await mine.remove(mine.label('Rail heat'))
  const theirs = graphicEditor(await openWindow(app, route))
  // Taken before either window has saved; the count below is measured against it.
  const { records } = readFile(main, FLP)
  await theirs.remove(theirs.label(/Plant room temp/))
  await theirs.saveToUnit()
  await theirs.doneButton.click()
  const saved = readFile(main, FLP)

  await mine.saveToUnit()
  await mine.question.getByText(/Somebody else has changed sitefp1.flp/).waitFor()
  await mine.answer(en.t299)
  await mine.question.waitFor({ state: 'detached' })
  await mine.unsavedMark.waitFor()
  // Declining also ends the progress display, and the edit stays unsaved.
  expect(await mine.progress.count()).toBe(0)
  expect(readFile(main, FLP)).toEqual(saved)

  // Deletes the file on the unit directly, which stands for a deletion by somebody else.
  main.files.delete(FLP.path)
  await mine.saveToUnit()
  await mine.question.getByText(/Somebody else has deleted sitefp1.flp/).waitFor()
  await mine.answer(en.t298)
  await mine.doneButton.click()
  // One record fewer is the own removal alone. With the other window's removal as well it would be
  // two fewer.
  expect(readFile(main, FLP).records).toHaveLength(records.length - 1)
  // A second save goes through without a question: the window must not take its own last write for
  // somebody else's.
  await mine.saveToUnit()
  await mine.doneButton.click()
})

test.for([true, false])(
  'a viewer keeps its text sizes to itself (node graph: %s)',
  async (NewGraphicEditor, { enterApp }) => {
    const { page, site, url } = await enterApp(viewRoute('Sales floor'), {
      ...SUPERMARKET,
      flags: { NewGraphicEditor },
    })
    const [main] = site.units
    const { rules } = storedView(main, 'Sales floor')
    await graphicViewer(page).liveLabels.or(diagramScreen(page).temperatures).first().waitFor()
    // Changes the text sizes in the viewer, which must stay out of the stored rules.
    await graphicViewer(page).button(en.t4911).click()
    await page.goto(`${url}#${GRAPHIC_LIST}`)
    const list = graphicList(page)
    // Renaming another view makes the page write the storage, so changed sizes kept in memory
    // would be stored along with it.
    await list.choose('Plant room', en.t2212)
    await list.nameField.fill('Cellar')
    await list.nameField.press('Enter')
    await list.link('Cellar').waitFor()

    const stylesOf = (all: typeof rules) => all.map(({ styles }) => styles)
    expect(stylesOf(storedView(main, 'Sales floor').rules)).toEqual(stylesOf(rules))
  },
)

test('a storage whose read hangs or fails hides no unit view, and is read again on request', async ({
  enterApp,
}) => {
  const read = { action: 'get_file', attributes: { filename: STORAGE_NAME } }
  let fail = () => {}
  const { page, site, url } = await enterApp(VIEWER, {
    ...SUPERMARKET,
    prepare({ site }) {
      // The read is held and troubled as well: it hangs until `fail` is called and then ends with
      // the error.
      fail = site.units[0].hold(read)
      site.units[0].trouble('http-500', read)
    },
  })
  const viewer = graphicViewer(page)
  await viewer.liveLabels.first().waitFor()
  // While the read hangs, the viewer already shows a view from the unit's own file.
  expect(mainLayout(page).route()).toContain('.flp')

  fail()
  await page.getByRole('main').getByText(en.t5299).waitFor()
  // The first retry meets another failure, so the list has to offer the retry again; that one
  // succeeds and clears the message.
  site.units[0].trouble({ error: XmlErrorCode.SYSTEM_BUSY }, read)
  await viewer.button(en.t4811).click()
  await page.goto(`${url}#${GRAPHIC_LIST}`)
  const list = graphicList(page)
  await list.link('sitefp1.flp').waitFor()
  await list.box.getByRole('button', { name: en.t4811 }).click()
  await list.link('Sales floor').waitFor()
  expect(await list.box.getByText(en.t5299).count()).toBe(0)
})
