import { expect } from 'vitest'
import { threeUnitSite, twoUnitSite } from '../simulator/sites/smallSites'
import { configurationPage } from './pages/configuration'
import { configurationList } from './pages/configurationList'
import { configurationRows } from './pages/configurationRows'
import { openDevice } from './pages/equipment'
import { mainLayout } from './pages/mainLayout'
import { type App, test } from './support/fixtures'

/** Enters while only the first unit is there. */
const ABSENT_UNITS = {
  site: threeUnitSite({ alarms: [] }, { alarms: [] }, { alarms: [] }),
  async prepare({ page, site }: App) {
    await page.clock.install()
    for (const unit of site.units.slice(1)) unit.restart(Infinity)
  },
}

async function joins({ page, site }: App, place: 1 | 2) {
  const unit = site.units[place]
  unit?.recover()
  const polls = () => unit?.commands('alarm_summary').length
  await expect
    .poll(() => page.clock.fastForward(5000).then(polls), { interval: 200, timeout: 20_000 })
    .toBeGreaterThan(1)
}

test.for([
  {
    editor: 'a configuration list',
    route: '/configuration/20091-5/20083-1/20059-0',
    async open({ page }: App) {
      const { group, row } = configurationList(page)
      await row('Setpoint').getByText('bar').waitFor()
      await group.choose('Emergency operation')
      await row('Setpoint').getByText('3.80 bar').waitFor()
    },
    written: { tableaddress: '20059', group: '1', ival: '1.5' },
  },
  {
    editor: "a device's settings",
    route: '/equipment',
    open: ({ page }: App) => openDevice(page, 'Dairy 1', 'Settings'),
    written: { tableaddress: '20018', ival: '1.5' },
  },
])(
  'an edit in $editor goes on while other units come, are renamed and go',
  async (example, { enterApp, allowErrors }) => {
    allowErrors(/net::ERR/)
    const app = await enterApp(example.route, ABSENT_UNITS)
    const { page, site } = app
    const [main, annex] = site.units
    await mainLayout(page).alarmWarning.waitFor()
    await example.open(app)
    const { row, question } = configurationRows(page)
    await row('Setpoint').fill('15')
    await page.keyboard.press('ArrowLeft')

    await joins(app, 1)
    main.record.name = 'Sales floor'
    annex.record.name = 'Cold store'
    annex.restart(Infinity)
    await joins(app, 2)
    await page.keyboard.type('.')
    expect(await question.box.count()).toBe(0)
    await page.keyboard.press('Enter')

    await expect
      .poll(() => main.commands('write_list').map(({ attributes }) => attributes))
      .toMatchObject([example.written])
  },
)

test('a page never goes on with another unit when its own leaves the site', async ({
  enterApp,
}) => {
  const app = await enterApp('/configuration', {
    site: twoUnitSite({ alarms: [] }, { alarms: [] }),
    prepare: ({ page }) => page.clock.install(),
  })
  const { page, site } = app
  const [main, annex] = site.units
  const { chooseUnit, unitSelect } = configurationPage(page)
  await chooseUnit('Annex')

  // With a new address at which it does not answer, it is no unit of the loaded site.
  await annex.move()
  annex.restart(Infinity)
  const polls = () => main.commands('alarm_summary').length
  const before = polls()
  await expect
    .poll(() => page.clock.fastForward(5000).then(polls), { interval: 200, timeout: 30_000 })
    .toBeGreaterThan(before + 8)
  expect(await unitSelect.innerText()).toMatch(/Annex addr: 1$/)
})
