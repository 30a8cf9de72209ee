import type { Locator, Page } from 'playwright'
import { describe, expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { menuSite } from '../../simulator/sites/smallSites'
import type { RunningUnit } from '../../simulator/startSite'
import { Access, action, integer, select, toggle } from '../../simulator/topics/menus/rows'
import { configurationPage } from '../pages/configuration'
import { configurationList } from '../pages/configurationList'
import { configurationRows } from '../pages/configurationRows'
import { dashboardOf } from '../pages/dashboard'
import { listenForSounds, mainLayout } from '../pages/mainLayout'
import { type App, test } from '../support/fixtures'

const SUCTION = '/configuration/20091-5/20083-1/20059-0'
const STORE = '/configuration/20091-2/20085-0'
const ALWAYS = { times: Number.POSITIVE_INFINITY }

function screenOf({ page }: App) {
  return {
    ...configurationPage(page),
    ...configurationRows(page),
    list: configurationList(page),
    layout: mainLayout(page),
  }
}

describe('leaving the page while a unit is in trouble', () => {
  test.for([
    { place: 1, trouble: 'no-answer' },
    { place: 1, trouble: 'closed-connection' },
    { place: 0, trouble: 'closed-connection' },
  ] as const)(
    'unit $place, $trouble: the next screen opens, and no alarm is missed',
    async ({ place, trouble }, { enterApp, allowErrors }) => {
      allowErrors(/net::ERR/)
      let heard = { count: 0 }
      const app = await enterApp(STORE, {
        site: menuSite({ alarms: [] }, { alarms: [] }),
        async prepare({ page }) {
          heard = await listenForSounds(page)
          await page.clock.install()
        },
      })
      const { list, layout } = screenOf(app)
      const troubled = app.site.units[place] as RunningUnit
      const other = app.site.units[1 - place] as RunningUnit
      const badge = () =>
        expect.poll(
          () => app.page.clock.fastForward(6000).then(() => layout.alarmBadge.allInnerTexts()),
          { interval: 200, timeout: 20_000 },
        )
      await list.row('City').waitFor()

      troubled.trouble(trouble, ALWAYS)
      await layout.homeButton.click()
      // Sooner than any time limit.
      await dashboardOf(app.page).tile('alarms').title.waitFor({ timeout: 5000 })
      other.raiseAlarm({ name: 'Door open' })
      await badge().toEqual(['1'])
      await expect.poll(() => heard.count).toBeGreaterThan(0)

      troubled.recover()
      troubled.raiseAlarm({ name: 'High temperature' })
      await badge().toEqual(['2'])
    },
  )
})

test('without its devices a list cannot be written, until they have been read', async ({
  enterApp,
  allowErrors,
}) => {
  allowErrors(/500/)
  const app = await enterApp(STORE, { site: menuSite() })
  const [main] = app.site.units
  const screen = screenOf(app)
  await screen.list.row('City').waitFor()

  main.trouble('http-500', { action: 'read_devices', ...ALWAYS })
  await screen.open('Refrigeration')
  await screen.retryButton.waitFor()
  expect(await screen.list.liveRows.count()).toBe(0)

  main.recover()
  await screen.retryButton.dispatchEvent('click')
  await screen.list.device.shows('Suction MT')
  await screen.list.row('Setpoint').waitFor()
})

test('groups and pages come back with the rows, however long the unit was away', async ({
  enterApp,
  allowErrors,
}) => {
  allowErrors(/500/)
  const app = await enterApp(SUCTION, {
    site: menuSite(),
    async prepare({ page, site }) {
      // The cache's own retries, which soon lie minutes apart, never come.
      await page.addInitScript('Math.random = () => 1000')
      site.units[0].trouble('http-500', { tableaddress: 20059, ...ALWAYS })
    },
  })
  const { list, retryButton } = screenOf(app)
  await retryButton.waitFor()

  app.site.units[0].recover()
  await list.row('Setpoint').waitFor()
  await list.group.shows('Normal operation')
})

test('rows from before an excursion are locked until the unit has answered again', async ({
  enterApp,
}) => {
  const app = await enterApp(SUCTION, { site: menuSite() })
  const { list } = screenOf(app)
  await list.row('Setpoint').waitFor()

  const release = app.site.units[0].hold({ tableaddress: 20059, ...ALWAYS })
  await list.device.choose('Suction MT 2')
  await list.device.choose('Suction MT')
  await list.device.shows('Suction MT')
  expect(await list.liveRows.count()).toBe(0)
  release()
  await list.row('Setpoint').waitFor()
})

test('a failure names its unit, and a write that fails out of sight its row too', async ({
  enterApp,
  allowErrors,
}) => {
  allowErrors(/500/)
  // The unit refuses what this row's limits allow.
  const rows = [integer('Delay', 5, { max: 10, fields: { max: 100 } })]
  const menus = { 20091: { 12: { label: 'Case', rows } } }
  const app = await enterApp('/configuration/20091-12', { site: menuSite({ menus }, { menus }) })
  const [main, annex] = app.site.units
  const screen = screenOf(app)

  const release = main.hold({ action: 'write_list' })
  await screen.row('Delay').enter('50')
  await screen.chooseUnit('Annex')
  await screen.list.row('Delay').waitFor()
  release()
  await app.page.getByText('Delay, Unit 0: Main').waitFor()

  annex.trouble('http-500', { action: 'read_list', ...ALWAYS })
  await screen.list.staleWarning.filter({ hasText: 'Annex' }).waitFor()
})

test("a changed security level ends the session only by its own list's action", async ({
  enterApp,
}) => {
  const app = await enterApp('/configuration/20091-4', { site: menuSite() })
  const screen = screenOf(app)
  await screen.row('Session control').choose('Strict')
  await screen.row('Session control').saved.waitFor()

  await screen.open('Miscellaneous', 'Calculations')
  await screen.row('New Calc').button.click()
  await screen.row('New Calc').saved.waitFor()

  await screen.open('Security')
  await screen.list.row('Session control').getByText('Strict').waitFor()
  await screen.row('Press to apply changes').button.click()
  await screen.question.box.getByText(en.t3776).waitFor()
})

describe('the second click of a double click', () => {
  const rows = [
    select('Mode', ['Off', 'Auto', 'On']),
    toggle('Night blind'),
    action('Reset', { authtype: Access.CONFIGURE + Access.CONFIRM }),
  ]
  const options = () => ({ site: menuSite({ menus: { 20091: { 12: { label: 'Case', rows } } } }) })

  /** Whatever has come to lie under the pointer since the first click gets it. */
  async function clickAgainOn(page: Page, target: Locator) {
    await target.hover()
    await page.mouse.down({ clickCount: 2 })
    await page.mouse.up({ clickCount: 2 })
  }

  test('flips no switch under a menu, and answers no question', async ({ enterApp }) => {
    const app = await enterApp('/configuration/20091-12', options())
    const { row, question } = screenOf(app)

    await clickAgainOn(app.page, row('Night blind').switch)
    await row('Reset').button.click()
    await clickAgainOn(app.page, question.ok)
    await question.cancel.click({ timeout: 3000 })
    await row('Mode').choose('On')
    await row('Mode').saved.waitFor()
    expect(app.site.units[0].commands('write_list')).toHaveLength(1)
  })
})
