/*
 * Opens the screens, views, editors, wizards and login tabs of the app in a browser and hands each
 * state to `findFaults`, which must return an empty list. A test first waits for something that
 * shows only on the filled screen, as a check of a half-loaded page would prove little. Most
 * checks are soft and labelled with their route or step, so one run reports the faults of several
 * screens. Dialogs and menus are closed before the test moves on to the next state.
 */
import AxeBuilder from '@axe-core/playwright'
import type { Page } from 'playwright'
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { storedIdOf } from '../simulator/graphics/storedViews'
import { twoUnitSite } from '../simulator/sites/smallSites'
import { stillSupermarket } from '../simulator/sites/supermarket'
import { COPY_STEPS, copyWizard } from './pages/copyWizard'
import { DIAGRAM_SITE, diagramScreen, drawRoute } from './pages/diagram'
import { editRoute, graphicEditor, LOCAL_EDIT_ROUTE } from './pages/graphicEditor'
import { GRAPHIC_LIST, graphicList, newViewDialog } from './pages/graphicList'
import { graphicViewer, VIEWER } from './pages/graphicViewer'
import { loginPage } from './pages/loginPage'
import { statusRoute } from './pages/statusView'
import { layoutWizard, QUICK_SETUP } from './pages/wizards'
import { test } from './support/fixtures'

/**
 * The routes to the alarms and settings of the same device are derived from this one by swapping
 * its first "status", so it has to contain that word.
 */
const DAIRY = statusRoute(twoUnitSite(), 'Dairy 1')

/** Every route behind the login, with a text that shows once its screen is filled. */
const SCREENS: [route: string, text: string][] = [
  ['/', 'Dairy 1'],
  ['/alarms/active', 'Dairy 1'],
  ['/alarms/acked', 'Condenser fan fault'],
  ['/alarms/status', 'Alarm relay'],
  ['/cleared-alarms', 'Defrost time exceeded'],
  ['/equipment', 'Dairy 1'],
  [DAIRY, 'u17 Ther air'],
  [DAIRY.replace('status', 'alarms'), 'High temperature'],
  [DAIRY.replace('status', 'settings'), 'u00 Ctrl. state'],
  ['/configuration/20091-0', en.t501],
  ['/configuration/20091-2', 'Northfield'],
  ['/configuration/20091-5', '3.30 bar'],
  ['/history', 'Dairy 1'],
  ['/history/import', en.t3846],
  ['/schedules', 'Wednesday'],
  ['/reports', en.t2261],
  ['/haccp', 'Fresh meat'],
  ['/info/site', en.t564],
  ['/info/unit', 'RZ-HM60A'],
  ['/information', 'desktop window'],
  ['/information/licenses', 'Repository'],
  ['/diagnostics', 'Network scan finished'],
  ['/system', '4.1.2'],
  ['/software-rollback', 'sm_app'],
  ['/files', en.t931],
  ['/files/device-integration', en.t292],
  ['/files/device-management', en.t3102],
  ['/device-integration', en.t292],
  ['/graphic-viewer', en.t3088],
  ['/graphic-editor', en.t3526],
  ['/nowhere', en.t3301],
]

test('every screen has its heading, and no critical finding', { timeout: 180_000 }, async ({
  enterApp,
}) => {
  // One login serves the whole loop. The settings and the flag have to be given here, before the
  // app starts.
  const { page, url } = await enterApp('/', {
    settings: { SCADA_STORAGE: 'xml', EXPERIMENTAL: 'true' },
    flags: { DeviceIntegration: true },
  })
  for (const [route, text] of SCREENS) {
    // Only the part after # changes, so the browser keeps the document and the app changes its
    // screen by itself.
    await page.goto(`${url}#${route}`)
    // The text may occur several times or in hidden elements, so the first visible match counts.
    // The search is kept to the main region, as a name like "Dairy 1" could also stand elsewhere
    // in the layout.
    await page.getByRole('main').getByText(text).filter({ visible: true }).first().waitFor()
    // A soft failure is noted under its route and the loop goes on to the remaining screens.
    expect.soft(await findFaults(page), route).toEqual([])
  }
})

test('nor has a graphic view, with its details or as a list', async ({ enterApp }) => {
  const settings = { SCADA_STORAGE: 'xml' }
  const { page } = await enterApp(VIEWER, { site: stillSupermarket(), settings })
  const viewer = graphicViewer(page)
  // The alarm image comes with the values of the unit, so waiting for it means that the view is
  // live before it is clicked.
  await viewer.label('Frozen food 3').getByAltText('Alarm').waitFor()
  await viewer.label('Frozen food 3').click()
  await viewer.details.getByText('Setpoint').waitFor()
  expect.soft(await findFaults(page)).toEqual([])
  await viewer.showList()
  await viewer.row('Dairy 1').waitFor()
  expect(await findFaults(page)).toEqual([])
})

test('nor has the list of views, or the dialog for a new one', async ({ enterApp }) => {
  const { page } = await enterApp(GRAPHIC_LIST, { site: stillSupermarket() })
  await graphicList(page).openMenu('Plant room')
  expect.soft(await findFaults(page)).toEqual([])
  // The open menu has to go before the dialog is opened, which is checked as a state of its own.
  await page.keyboard.press('Escape')
  await newViewDialog(page).open()
  await newViewDialog(page).name.waitFor()
  expect.soft(await findFaults(page)).toEqual([])
})

test('nor has a graphic editor, with its panels and dialogs', async ({ enterApp }) => {
  const options = { site: stillSupermarket(), settings: { SCADA_STORAGE: 'xml' } }
  const { page, url } = await enterApp('/', options)
  const editor = graphicEditor(page)
  // Each route is paired with the button that opens a dialog in that editor: the background for
  // the first, saving for the other two.
  const editors = [
    [editRoute(storedIdOf('Sales floor')), editor.backgroundButton],
    [editRoute('sitefp1.flp-1'), editor.saveButton],
    [LOCAL_EDIT_ROUTE, editor.saveButton],
  ] as const
  for (const [route, dialogButton] of editors) {
    // Leads away from the previous editor, so that the next one is entered from the same neutral
    // screen in each round.
    await page.goto(`${url}#/alarms/active`)
    await page.goto(`${url}#${route}`)
    // The label must already show the state of the door, which proves that values have arrived.
    // Selecting it and filtering the points then fills the panels for the check.
    await editor.label(/Freezer room door\s+Off/).click()
    await editor.filter.fill('door')
    await editor.points.first().waitFor()
    expect.soft(await findFaults(page), route).toEqual([])
    await dialogButton.click()
    await page.getByRole('dialog').waitFor()
    expect.soft(await findFaults(page), `dialog of ${route}`).toEqual([])
    // Closes the dialog, which would otherwise still be open when the next round navigates.
    await page.keyboard.press('Escape')
  }
})

test('nor has any step of the layout wizard', async ({ enterApp }) => {
  const app = await enterApp(QUICK_SETUP)
  const wizard = layoutWizard(app)
  await wizard.open()
  // One element for each step, in the order of the wizard, since the position in this list decides
  // when to go on.
  const parts = [
    'QD300-flow-table',
    'discovery-table',
    'compressorFlow-addPack-treeviewtable',
    'circuits-table',
    'refrig-suctionGroupCases-tile',
  ]
  for (const [position, testId] of parts.entries()) {
    // The wizard opens on its first step, so the first round checks without going on.
    if (position > 0) await wizard.goOn()
    await wizard.box.getByTestId(testId).waitFor()
    expect.soft(await findFaults(app.page), testId).toEqual([])
  }
})

test('nor has the copy wizard on a phone', { timeout: 120_000 }, async ({ enterApp }) => {
  const viewport = { width: 390, height: 700 }
  const { page, site } = await enterApp(QUICK_SETUP, { context: { viewport } })
  site.units[0].record.durations = { loadSource: 0 }
  const wizard = copyWizard(page)
  await wizard.open()
  await wizard.chooseSource('Dairy 1')
  for (const step of COPY_STEPS) {
    await wizard.goTo(step)
    // An enabled button alone does not end the loading: parts of the step may still be marked
    // busy, and they are polled until none is left.
    await wizard.enabledNext.waitFor()
    await expect.poll(() => wizard.box.locator('[aria-busy=true]').count()).toBe(0)
    expect.soft(await findFaults(page), step).toEqual([])
    // A button that is not visible has no box. Its `y` then becomes NaN, and the comparison below
    // fails instead of passing by accident.
    const { y = Number.NaN, height = 0 } = (await wizard.next.boundingBox()) ?? {}
    // The lower edge must lie within the 700 pixels of the screen: a button of 48 at 640 ends at
    // 688 and passes, one at 660 ends at 708 and fails.
    expect.soft(y + height, step).toBeLessThanOrEqual(viewport.height)
  }
})

test('nor has a screen of the diagram canvas', { timeout: 120_000 }, async ({ enterApp }) => {
  const { page, url } = await enterApp(VIEWER, DIAGRAM_SITE)
  const screen = diagramScreen(page)
  // Clicking a temperature brings up the link awaited next, so the viewer is checked with its
  // details shown.
  await screen.click(screen.temperatures.first())
  await page.getByRole('link', { name: en.t2240 }).waitFor()
  expect.soft(await findFaults(page), 'viewer').toEqual([])

  for (const route of [editRoute(storedIdOf('Roof')), LOCAL_EDIT_ROUTE]) {
    await page.goto(`${url}#${route}`)
    // The temperatures exist on the previous screen too, so the heading is what tells that the new
    // route has arrived.
    await page
      .getByRole('heading', { name: route === LOCAL_EDIT_ROUTE ? 'u0site1' : 'Roof' })
      .waitFor()
    await screen.temperatures.first().waitFor()
    expect.soft(await findFaults(page), route).toEqual([])
  }

  await page.goto(`${url}#${drawRoute(storedIdOf('Roof'))}`)
  // Clicked one after the other without a check in between; the single check below sees the editor
  // as all three leave it.
  for (const name of [en.t2222, en.t3650, en.t4951]) await screen.button(name).click()
  expect(await findFaults(page), 'draw editor').toEqual([])
})

test('nor has any tab of the login page', async ({ openApp }) => {
  const { page } = await openApp()
  // `all()` takes the tabs that exist at that moment and does not wait, so the form has to be
  // there first.
  await loginPage(page).button.waitFor()
  for (const tab of await page.getByTestId(/^login-page-.*-tab$/).all()) {
    await tab.click()
    expect.soft(await findFaults(page), await tab.innerText()).toEqual([])
  }
})

/** Critical findings, and a page without its one heading of level one, dialogs included. */
async function findFaults(page: Page) {
  // Exactly one heading with some text is accepted. Two headings "Files" and "Import" are reported
  // as "Files,Import", a single empty one as "none".
  const titles = await page.locator('h1, [role=heading][aria-level="1"]').allInnerTexts()
  // The check of contrast takes most of the time, and never finds more than "serious".
  const axe = new AxeBuilder({ page }).setLegacyMode().disableRules('color-contrast')
  // Findings become short strings, so a failed comparison with the empty list prints the rule, the
  // number of places and the start of the first one's markup.
  const { violations } = await axe.analyze()
  return [
    ...(titles.length === 1 && titles[0]
      ? []
      : [`headings of level one: ${titles.join() || 'none'}`]),
    ...violations
      .filter(({ impact }) => impact === 'critical')
      .map(({ id, nodes }) => `${id}, ${nodes.length} times: ${nodes[0]?.html.slice(0, 200)}`),
  ]
}
