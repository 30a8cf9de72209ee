import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { storedIdOf } from '../simulator/graphics/storedViews'
import type { UnitRecord } from '../simulator/records'
import { twoUnitSite } from '../simulator/sites/smallSites'
import { stillSupermarket } from '../simulator/sites/supermarket'
import { USERS } from '../simulator/sites/users'
import { dashboardOf } from './pages/dashboard'
import { equipmentList } from './pages/equipment'
import { editRoute, graphicEditor } from './pages/graphicEditor'
import { graphicViewer } from './pages/graphicViewer'
import { historyPage } from './pages/history'
import { logIn } from './pages/loginPage'
import { alarmPreferences, deviceSelector, listenForSounds, mainLayout } from './pages/mainLayout'
import { enter } from './support/enter'
import { type App, test } from './support/fixtures'

const ENFORCING: Partial<UnitRecord> = { security: 'enforcing', alarms: [] }
const SMALL = { site: twoUnitSite(ENFORCING, { ...ENFORCING, users: [USERS.supervisor] }) }
const SUPERMARKET = { site: stillSupermarket(), settings: { SCADA_STORAGE: 'xml' } }

async function settleIn({ page }: App) {
  // A page may only play sounds once the user has touched it.
  await mainLayout(page).siteName.click()
}

async function draw({ page }: App) {
  const editor = graphicEditor(page)
  await editor.move(graphicViewer(page).label('Poultry'), 40, 30)
  await editor.unsavedMark.waitFor()
}

/** Lets the polls come round until the unit has had so many since. */
async function pollAgain({ page, site }: App) {
  const polls = () => site.units[1].commands('alarm_summary').length
  const before = polls()
  await expect
    .poll(() => page.clock.fastForward(6000).then(polls), { interval: 200, timeout: 20_000 })
    .toBeGreaterThan(before + 3)
}

test.for([
  { place: 'on the dashboard', route: '/', options: SMALL, work: settleIn },
  { place: 'on the alarm list', route: '/alarms/active', options: SMALL, work: settleIn },
  {
    place: 'at an unsaved drawing',
    route: editRoute(storedIdOf('Sales floor')),
    options: SUPERMARKET,
    work: draw,
  },
])(
  'another unit restarts: the user stays $place, and its next alarm sounds',
  async ({ route, options, work }, { prepareApp }) => {
    const app = await prepareApp(options)
    const { page, site } = app
    const [, annex] = site.units
    const layout = mainLayout(page)
    const heard = await listenForSounds(page)
    await page.clock.install()
    await enter(app, route)
    await work(app)
    await pollAgain(app)

    annex.log.length = 0
    annex.restart(3000)
    site.advanceClock(3001)
    await pollAgain(app)
    expect(await layout.alarmWarning.count()).toBe(0)

    const before = heard.count
    annex.raiseAlarm({ name: 'Power failure' })
    await expect
      .poll(() => page.clock.fastForward(6000).then(() => heard.count), { timeout: 20_000 })
      .toBeGreaterThan(before)
    expect(layout.route()).toBe(route)
    expect(annex.commands('getauth')).toHaveLength(1)
    if (work === draw) expect(await graphicEditor(page).unsavedMark.count()).toBe(1)
  },
)

test.for([
  { security: 'enforcing', logins: 1 },
  { security: 'compatible', logins: 0 },
] as const)(
  'a unit with a new password is named as unread, $security',
  async (example, { prepareApp }) => {
    const { security, logins } = example
    const users = [{ ...USERS.supervisor }]
    const app = await prepareApp({ site: twoUnitSite({ security }, { security, users }) })
    const { page, site } = app
    const [, annex] = site.units
    const layout = mainLayout(page)
    await page.clock.install()
    await enter(app)
    await pollAgain(app)

    annex.log.length = 0
    Object.assign(annex.record.users?.[0] ?? {}, { password: 'Changed-1' })
    annex.restart(0)
    await pollAgain(app)
    expect(await layout.alarmWarning.getAttribute('aria-label')).toContain('Unit 1: Annex')
    expect(layout.route()).toBe('/')
    expect(annex.commands('getauth')).toHaveLength(logins)
    expect(await page.getByTestId('show-error-notification').count()).toBe(0)
  },
)

const SERVED_BY_UNIT = {
  site: twoUnitSite({ security: 'compatible' }, { security: 'compatible' }),
  embedded: true,
} as const
const MISSING_CODE = /net::ERR|dynamically imported|preload CSS/

test('what is first opened while the unit that serves the pages restarts is there after it, without a login', async ({
  openApp,
  allowErrors,
}) => {
  allowErrors(MISSING_CODE)
  const app = await openApp(SERVED_BY_UNIT)
  const { page } = app
  const [main] = app.site.units
  const history = historyPage(page)
  const retry = page.getByRole('button', { name: 'Retry' })
  await logIn(app)
  await dashboardOf(page).waitUntilFilled()

  main.restart(Infinity)
  await alarmPreferences(page).open()
  await page.getByText(en.t4017).waitFor()
  await mainLayout(page).goTo('History')
  await retry.waitFor()
  main.recover()
  await retry.click()
  await history.chooseUnit('Annex')
  await history.tick('Ice cream: u17 Ther air')

  // Each piece has a first try of its own: here the chart's, whose data come from the other unit.
  main.restart(Infinity)
  await history.drawButton.click()
  await retry.waitFor()
  main.recover()
  await retry.click()
  await history.chooseUnit('Annex')
  await history.draw('Ice cream: u17 Ther air')

  await alarmPreferences(page).open()
  await alarmPreferences(page).close()
})

test('a device that is first opened while that unit restarts has its selector in the header after it', async ({
  enterApp,
  allowErrors,
}) => {
  allowErrors(MISSING_CODE)
  const { page, site } = await enterApp('/equipment', SERVED_BY_UNIT)
  const [main] = site.units
  const { search, treeRow } = equipmentList(page)
  await search.fill('Ice cream')
  const device = treeRow('Ice cream').last()
  await device.waitFor()

  main.restart(Infinity)
  await device.click()
  const retry = page.getByRole('button', { name: 'Retry' })
  await retry.waitFor()
  main.recover()
  await retry.click()
  await deviceSelector(page).list.waitFor()
})
