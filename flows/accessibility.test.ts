import AxeBuilder from '@axe-core/playwright'
import type { Page } from 'playwright'
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { twoUnitSite } from '../simulator/sites/smallSites'
import { COPY_STEPS, copyWizard } from './pages/copyWizard'
import { loginPage } from './pages/loginPage'
import { statusRoute } from './pages/statusView'
import { layoutWizard, QUICK_SETUP } from './pages/wizards'
import { test } from './support/fixtures'

const NOT_BUILT = en.t4009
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
  ['/files', NOT_BUILT],
  ['/device-integration', NOT_BUILT],
  ['/graphic-viewer', NOT_BUILT],
  ['/graphic-editor', NOT_BUILT],
]

test('no screen has a critical finding', { timeout: 180_000 }, async ({ enterApp }) => {
  const { page, url } = await enterApp('/', {
    settings: { SCADA_STORAGE: 'xml', EXPERIMENTAL: 'true' },
    flags: { DeviceIntegration: true },
  })
  for (const [route, text] of SCREENS) {
    await page.goto(`${url}#${route}`)
    await page.getByRole('main').getByText(text).filter({ visible: true }).first().waitFor()
    expect.soft(await findCritical(page), route).toEqual([])
  }
})

test('nor has any step of the layout wizard', async ({ enterApp }) => {
  const app = await enterApp(QUICK_SETUP)
  const wizard = layoutWizard(app)
  await wizard.open()
  const parts = [
    'QD300-flow-table',
    'discovery-table',
    'compressorFlow-addPack-treeviewtable',
    'circuits-table',
    'refrig-suctionGroupCases-tile',
  ]
  for (const [position, testId] of parts.entries()) {
    if (position > 0) await wizard.goOn()
    await wizard.box.getByTestId(testId).waitFor()
    expect.soft(await findCritical(app.page), testId).toEqual([])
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
    await wizard.enabledNext.waitFor()
    await expect.poll(() => wizard.box.locator('[aria-busy=true]').count()).toBe(0)
    expect.soft(await findCritical(page), step).toEqual([])
    const { y = Number.NaN, height = 0 } = (await wizard.next.boundingBox()) ?? {}
    expect.soft(y + height, step).toBeLessThanOrEqual(viewport.height)
  }
})

test('nor has any tab of the login page', async ({ openApp }) => {
  const { page } = await openApp()
  await loginPage(page).button.waitFor()
  for (const tab of await page.getByTestId(/^login-page-.*-tab$/).all()) {
    await tab.click()
    expect.soft(await findCritical(page), await tab.innerText()).toEqual([])
  }
})

async function findCritical(page: Page) {
  // The check of contrast takes most of the time, and never finds more than "serious".
  const axe = new AxeBuilder({ page }).setLegacyMode().disableRules('color-contrast')
  const { violations } = await axe.analyze()
  return violations
    .filter(({ impact }) => impact === 'critical')
    .map(({ id, nodes }) => `${id}, ${nodes.length} times: ${nodes[0]?.html.slice(0, 200)}`)
}
