import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { menuSite, threeUnitSite, twoUnitSite } from '../simulator/sites/smallSites'
import { acknowledgeDialog, alarmList } from './pages/alarms'
import { configurationPage } from './pages/configuration'
import { stagingDialog, subView } from './pages/configurationDialogs'
import { configurationRows } from './pages/configurationRows'
import { dashboardOf } from './pages/dashboard'
import { openDevice } from './pages/equipment'
import { loginPage, submitLogin } from './pages/loginPage'
import { mainLayout } from './pages/mainLayout'
import { layoutWizard, QUICK_SETUP } from './pages/wizards'
import { type App, test } from './support/fixtures'

/** Lets the polls come round until the expectation holds. */
function inTime<Value>({ page }: App, read: () => Value, timeout = 20_000) {
  return expect.poll(() => page.clock.fastForward(6_000).then(read), { interval: 200, timeout })
}

test('a unit listed at the address of another is unread until the table is right', async ({
  enterApp,
}) => {
  const alarms = [{ name: 'Power failure' }]
  const app = await enterApp('/', {
    site: threeUnitSite({ alarms: [] }, {}, { alarms }),
    async prepare({ page, site: { units } }) {
      Object.assign(units[2]?.record ?? {}, { network: { port: String(units[1].port) } })
      await page.clock.install()
    },
  })
  const [main, , bakery] = app.site.units
  const { tile, unreadUnits } = dashboardOf(app.page)
  const alarmTile = tile('alarms')

  await unreadUnits.getByText('Unit 2: Bakery').waitFor()
  await alarmTile.row('Ice cream').waitFor()
  expect(await alarmTile.rows.count()).toBe(1)

  // The wrong unit answers well, and must not have the site read again and again.
  const loads = () => countLoads(main)
  const before = loads()
  for (let minute = 0; minute < 10; minute++) await app.page.clock.fastForward(60_000)
  expect(loads() - before).toBeLessThan(6)

  Object.assign(bakery?.record ?? {}, { network: {} })
  await inTime(app, () => alarmTile.row('Power failure').count()).toBe(1)
  await inTime(app, () => unreadUnits.count()).toBe(0)
  expect(await alarmTile.rows.count()).toBe(2)
})

test('units that write their numbers otherwise than the table are no others', async ({
  enterApp,
}) => {
  const writing = (unit_addr: string) => ({ fields: { unit_addr } })
  const app = await enterApp('/', {
    site: twoUnitSite(writing('00'), writing('01')),
    prepare: ({ page }) => page.clock.install(),
  })
  const { page, site } = app
  const { tile, unreadUnits } = dashboardOf(page)
  await tile('alarms').row('Ice cream').waitFor()
  const before = site.units[1].commands('read_units').length
  await inTime(app, () => site.units[1].commands('read_units').length).toBeGreaterThan(before)
  expect(await unreadUnits.or(mainLayout(page).alarmWarning).count()).toBe(0)

  await page.goto(`${app.url}#/equipment`)
  const { alarms } = await openDevice(page, 'Ice cream', 'Alarms')
  await alarms.tickBox('High temperature').click()
  await alarms.acknowledge.click()
  await acknowledgeDialog(page).ok.click()
  await expect.poll(() => site.units[1].commands('write_alarm_ack')).toHaveLength(1)
})

test('a unit that changes its address is found again on whatever screen', async ({ enterApp }) => {
  const app = await enterApp('/history', {
    site: twoUnitSite({ alarms: [] }, { alarms: [] }),
    prepare: ({ page }) => page.clock.install(),
  })
  const [main, annex] = app.site.units
  const { alarmBadge, alarmWarning } = mainLayout(app.page)
  await expect.poll(() => annex.commands('alarm_summary').length).toBeGreaterThan(0)
  const loads = countLoads(main)

  await annex.move()
  annex.restart(Infinity)
  annex.raiseAlarm({ name: 'Power failure' })
  await inTime(app, () => countLoads(main)).toBe(loads + 1)
  for (let turn = 0; turn < 10; turn++) await app.page.clock.fastForward(6_000)
  expect([countLoads(main), await alarmWarning.getAttribute('aria-label')]).toEqual([
    loads + 1,
    expect.stringContaining('Unit 1: Annex'),
  ])

  annex.recover()
  await inTime(app, () => alarmBadge.allInnerTexts()).toEqual(['1'])
  await alarmWarning.waitFor({ state: 'detached' })
})

test.for([
  { security: 'migration', outage: 0 },
  { security: 'compatible', outage: Infinity },
] as const)(
  'units that get the address of each other are not taken for each other, $security',
  async ({ security, outage }, { enterApp }) => {
    const named = (name: string) => ({ security, alarms: [{ name }] })
    const app = await enterApp('/alarms/active', {
      site: threeUnitSite({ security, alarms: [] }, named('Frost'), named('Smoke')),
      prepare: ({ page }) => page.clock.install(),
    })
    const { page, site } = app
    const [, annex, bakery = annex] = site.units
    const [list, { alarmWarning }] = [alarmList(page), mainLayout(page)]
    await list.row('Smoke').getByText('Unit: 2').waitFor()

    // The login unit learns of it later.
    const ports = [annex.port, bakery.port] as const
    annex.record.network = { port: String(ports[0]) }
    bakery.record.network = { port: String(ports[1]) }
    for (const unit of [annex, bakery]) unit.restart(outage)
    if (outage) await inTime(app, () => alarmWarning.count()).toBe(1)
    await annex.move()
    await bakery.move(ports[0])
    await annex.move(ports[1])
    for (const unit of [annex, bakery]) unit.recover()
    await inTime(app, () => list.warning.allInnerTexts()).toEqual([
      expect.stringMatching(/Unit 1: Annex, Unit 2: Bakery/),
    ])

    annex.record.network = {}
    bakery.record.network = {}
    await inTime(app, () => list.row('Frost').getByText('Unit: 1').count()).toBe(1)
    await list.row('Smoke').getByText('Unit: 2').waitFor()
    await alarmWarning.waitFor({ state: 'detached' })
  },
)

test.for([
  {
    opened: 'a sub-view',
    route: '/configuration/20091-6/20079-1/20071-0',
    action: 'write_list',
    async open({ page }: App) {
      await configurationRows(page).row('Rail heat').button.click()
      const { switch: override } = subView(page, 'Rail heat').row('Manual override')
      await override.waitFor()
      return () => override.click()
    },
  },
  {
    opened: 'a staging pattern',
    route: '/configuration/20091-5/20083-1/20059-0',
    action: 'write_patterns',
    async open({ page }: App) {
      await configurationRows(page).row('Staging pattern').button.click()
      const { button, ok } = stagingDialog(page)
      await button(1, 3).click()
      return () => ok.click()
    },
  },
  {
    opened: 'an alarm',
    route: '/alarms/active',
    action: 'write_alarm_ack',
    async open({ page }: App) {
      await alarmList(page).row('Ice cream').first().click()
      const acknowledge = page.getByRole('dialog').getByRole('button', { name: en.t14 })
      await acknowledge.waitFor()
      return () => acknowledge.click()
    },
  },
  {
    opened: 'the question before a layout',
    route: QUICK_SETUP,
    action: 'configure_devices',
    async open(app: App) {
      const { goOn, next, open, question } = layoutWizard(app)
      await open()
      await goOn(4)
      Object.assign(app.site.units[1]?.device('Annex cold room') ?? {}, { name: 'Fish room' })
      await next.click()
      await question.box.waitFor()
      return () => question.ok.click()
    },
  },
])(
  '$opened stays with its unit when that changes its address with another',
  async ({ route, open, action }, { enterApp }) => {
    // Without sessions: one that was lost would end the login.
    const site = menuSite({ security: 'compatible' }, { security: 'compatible' })
    site.units.push({ ...site.units[1], name: 'Bakery', alarms: [] })
    const app = await enterApp(route, { site, prepare: ({ page }) => page.clock.install() })
    const [main, annex, bakery = annex] = app.site.units
    if (route.startsWith('/configuration')) {
      await configurationPage(app.page).chooseUnit('Annex')
      await app.page.goto(`${app.url}#${route}`)
    }
    const save = await open(app)

    const [ports, loads] = [[annex.port, bakery.port] as const, countLoads(main)]
    const looks = () => main.commands('read_units').length
    const before = looks()
    for (const unit of [annex, bakery]) unit.restart(Infinity)
    await inTime(app, looks).toBeGreaterThan(before)
    await annex.move()
    await bakery.move(ports[0])
    await annex.move(ports[1])
    for (const unit of [annex, bakery]) unit.recover()
    await inTime(app, () => countLoads(main)).toBeGreaterThan(loads)
    for (let turn = 0; turn < 4; turn++) await app.page.clock.fastForward(6_000)

    await save()
    await expect
      .poll(() => [annex, bakery].map((unit) => unit.commands(action).length))
      .toEqual([1, 0])
  },
)

test('a hung sub-unit holds the login for ten seconds, and joins later', async ({ prepareApp }) => {
  const app = await prepareApp()
  const { page, site } = app
  const [, annex] = site.units
  annex.trouble('no-answer', { times: Infinity })
  await page.clock.install()
  await page.goto(app.url)
  await submitLogin(app)
  await expect.poll(() => annex.log.length).toBe(1)

  await page.clock.fastForward(10_000)
  const { tile, unreadUnits } = dashboardOf(page)
  await tile('alarms').row('Dairy 1').waitFor()
  await unreadUnits.getByText('Unit 1: Annex').waitFor()
  await loginPage(page).form.waitFor({ state: 'detached' })

  annex.recover()
  await inTime(app, () => tile('alarms').row('Ice cream').count()).toBe(1)
})

/** How often the site was loaded: no poll reads the login unit as a user's own command. */
function countLoads(main: App['site']['units'][0]) {
  return main.commands('read_units').filter(({ attributes }) => !attributes.session_update).length
}
