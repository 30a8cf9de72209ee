import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { STORAGE_NAME } from '../../simulator/graphics/siteGraphics'
import { storedIdOf } from '../../simulator/graphics/storedViews'
import { stillSupermarket } from '../../simulator/sites/supermarket'
import { diagramScreen } from '../pages/diagram'
import { editRoute, graphicEditor } from '../pages/graphicEditor'
import {
  GRAPHIC_LIST,
  graphicList,
  newViewDialog,
  outlineOf,
  storedViewsOf,
} from '../pages/graphicList'
import { graphicViewer, VIEWER, viewRoute } from '../pages/graphicViewer'
import { mainLayout } from '../pages/mainLayout'
import { enter } from '../support/enter'
import { type App, test } from '../support/fixtures'
import { FLP, readFile, storedView } from './unitBytes'

const SUPERMARKET = { site: stillSupermarket(), settings: { SCADA_STORAGE: 'xml' } }
const SALES_FLOOR = editRoute(storedIdOf('Sales floor'))

/** Another window of the same site, with a login of its own. */
async function openWindow(app: App, route: string) {
  const page = await app.page.context().newPage()
  await enter({ ...app, page }, route)
  return page
}

test('a rename leaves the view that was made in another window', async ({ enterApp }) => {
  const app = await enterApp(GRAPHIC_LIST, SUPERMARKET)
  const [main] = app.site.units
  const list = graphicList(app.page)
  await list.link('Sales floor').waitFor()
  const other = await openWindow(app, GRAPHIC_LIST)
  await newViewDialog(other).create(en.t3812, { name: 'Kiosk' })
  await graphicList(other).link('Kiosk').waitFor()

  await list.choose('Sales floor', en.t2212)
  await list.nameField.fill('Shop')
  await list.nameField.press('Enter')
  await list.link('Shop').waitFor()
  await list.link('Kiosk').waitFor()
  expect(outlineOf(storedViewsOf(main))).toBe('Shop, Plant room (Roof), Kiosk')
})

test('a plan that was saved or deleted meanwhile is replaced only when the user says so', async ({
  enterApp,
}) => {
  const app = await enterApp(SALES_FLOOR, SUPERMARKET)
  const [main] = app.site.units
  const mine = graphicEditor(app.page)
  await mine.remove(mine.label('Bakery ovens'))
  const other = await openWindow(app, SALES_FLOOR)
  const theirs = graphicEditor(other)
  await theirs.remove(theirs.label('Stockroom temp'))
  await theirs.saveButton.click()
  await other.getByText(en.t3059).waitFor()
  const saved = storedView(main, 'Sales floor')

  await mine.saveButton.click()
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
  await mine.answer(en.t298)
  await app.page.getByText(en.t3059).waitFor()
  const names = storedView(main, 'Sales floor').rules.map(({ name }) => name)
  expect(names).toContain('Stockroom temp')
  expect(names).not.toContain('Bakery ovens')
  expect(outlineOf(storedViewsOf(main))).toBe('Plant room (Roof), Sales floor')
})

test("a unit's file that was saved or deleted meanwhile is replaced only when the user says so", {
  timeout: 120_000,
}, async ({ enterApp }) => {
  const route = editRoute('sitefp1.flp-1')
  const app = await enterApp(route, SUPERMARKET)
  const [main] = app.site.units
  const mine = graphicEditor(app.page)
  await mine.remove(mine.label('Rail heat'))
  const theirs = graphicEditor(await openWindow(app, route))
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
  expect(await mine.progress.count()).toBe(0)
  expect(readFile(main, FLP)).toEqual(saved)

  main.files.delete(FLP.path)
  await mine.saveToUnit()
  await mine.question.getByText(/Somebody else has deleted sitefp1.flp/).waitFor()
  await mine.answer(en.t298)
  await mine.doneButton.click()
  expect(readFile(main, FLP).records).toHaveLength(records.length - 1)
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
    await graphicViewer(page).button(en.t4911).click()
    await page.goto(`${url}#${GRAPHIC_LIST}`)
    const list = graphicList(page)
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
      fail = site.units[0].hold(read)
      site.units[0].trouble('http-500', read)
    },
  })
  const viewer = graphicViewer(page)
  await viewer.liveLabels.first().waitFor()
  expect(mainLayout(page).route()).toContain('.flp')

  fail()
  await page.getByRole('main').getByText(en.t5299).waitFor()
  site.units[0].trouble({ error: XmlErrorCode.SYSTEM_BUSY }, read)
  await viewer.button(en.t4811).click()
  await page.goto(`${url}#${GRAPHIC_LIST}`)
  const list = graphicList(page)
  await list.link('sitefp1.flp').waitFor()
  await list.box.getByRole('button', { name: en.t4811 }).click()
  await list.link('Sales floor').waitFor()
  expect(await list.box.getByText(en.t5299).count()).toBe(0)
})
