/*
 * Puts the configuration lists through failing, late and malformed replies of simulated units, and
 * through awkward use such as double clicks and a narrow screen. Troubles and holds are set on a
 * running unit, or in `prepare` when the first load should already meet them, and are ended by
 * recover() or release(). The checks then ask whether rows are live or locked, whether messages
 * name the right unit, and which writes arrived.
 */
import type { Locator, Page } from 'playwright'
import { describe, expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { menuSite } from '../../simulator/sites/smallSites'
import type { RunningUnit } from '../../simulator/startSite'
import {
  Access,
  action,
  file,
  integer,
  label,
  paged,
  select,
  toggle,
} from '../../simulator/topics/menus/rows'
import { configurationPage } from '../pages/configuration'
import { configurationList } from '../pages/configurationList'
import { configurationRows } from '../pages/configurationRows'
import { dashboardOf } from '../pages/dashboard'
import { listenForSounds, mainLayout } from '../pages/mainLayout'
import { type App, test } from '../support/fixtures'

const SUCTION = '/configuration/20091-5/20083-1/20059-0'
const STORE = '/configuration/20091-2/20085-0'
/**
 * An object, to be spread into a filter or passed as a whole. Alone it names no action, so the
 * trouble is not narrowed to one kind of command.
 */
const ALWAYS = { times: Number.POSITIVE_INFINITY }

/**
 * The list stays under its own key because it has a `row` too, which would otherwise replace the
 * one from configurationRows.
 */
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
      // `prepare` replaces this object, so the poll further down has to read the count through the
      // variable.
      let heard = { count: 0 }
      const app = await enterApp(STORE, {
        site: menuSite({ alarms: [] }, { alarms: [] }),
        // Both have to be in place before the app starts, to catch its first sound and its first
        // timers.
        async prepare({ page }) {
          heard = await listenForSounds(page)
          await page.clock.install()
        },
      })
      const { list, layout } = screenOf(app)
      const troubled = app.site.units[place] as RunningUnit
      const other = app.site.units[1 - place] as RunningUnit
      // Every attempt moves the page's clock on by 6 seconds and then reads the badge, so polls
      // come due without real waiting. allInnerTexts() gives an empty list when there is no badge,
      // which simply leads to the next attempt.
      const badge = () =>
        expect.poll(
          () => app.page.clock.fastForward(6000).then(() => layout.alarmBadge.allInnerTexts()),
          { interval: 200, timeout: 20_000 },
        )
      await list.row('City').waitFor()

      troubled.trouble(trouble, ALWAYS)
      await layout.homeButton.click()
      // Sooner than any time limit.
      await dashboardOf(app.page).tile('alarms').title.waitFor({ timeout: 8000 })
      // Both units start without alarms, so the 1 can only come from the unit that still answers.
      other.raiseAlarm({ name: 'Door open' })
      await badge().toEqual(['1'])
      await expect.poll(() => heard.count).toBeGreaterThan(0)

      troubled.recover()
      troubled.raiseAlarm({ name: 'High temperature' })
      // One alarm from each unit: the recovered one must be polled again without a reload.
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

  // Only the devices fail. The list must not offer rows to write while it is unknown which device
  // they belong to.
  main.trouble('http-500', { action: 'read_devices', ...ALWAYS })
  await screen.open('Refrigeration')
  await screen.retryButton.waitFor()
  expect(await screen.list.liveRows.count()).toBe(0)

  main.recover()
  // dispatchEvent() skips the checks that click() makes, such as whether the button is visible,
  // stable and uncovered.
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
      // Set before the page is entered, so the list has never had any rows, groups or pages when
      // it fails.
      site.units[0].trouble('http-500', { tableaddress: 20059, ...ALWAYS })
    },
  })
  const { list, retryButton } = screenOf(app)
  await retryButton.waitFor()

  // Nobody presses the retry button after this; the list has to find out by itself that the unit
  // is back.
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

  // Going to the other device and back brings up rows that were read earlier. While the new reply
  // is held, they may be shown but not be live.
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
  // Both units get the same menu, so the row's name alone would not tell whose write had failed.
  const menus = { 20091: { 12: { label: 'Case', rows } } }
  const app = await enterApp('/configuration/20091-12', { site: menuSite({ menus }, { menus }) })
  const [main, annex] = app.site.units
  const screen = screenOf(app)

  // Holds the refusal back until the other unit's list is on the screen.
  const release = main.hold({ action: 'write_list' })
  // 50 is within the 100 that the row announces but above the 10 that the unit accepts, so the
  // page sends it and the unit refuses.
  await screen.row('Delay').enter('50')
  await screen.chooseUnit('Annex')
  await screen.list.row('Delay').waitFor()
  release()
  await app.page.getByText('Delay, Unit 0: Main').waitFor()

  annex.trouble('http-500', { action: 'read_list', ...ALWAYS })
  await screen.list.staleWarning.filter({ hasText: 'Annex' }).waitFor()
})

test('a phone says whose list it shows, which a reload changes', async ({ enterApp }) => {
  // Narrow enough for the phone layout, where the test goes back from the list before it picks a
  // unit.
  const context = { viewport: { width: 390, height: 800 } }
  const app = await enterApp(STORE, { site: menuSite(), context })
  const screen = screenOf(app)
  await screen.backButton.click()
  await screen.chooseUnit('Annex')
  await screen.open('Time')
  await app.page.getByText('Unit 1: Annex').waitFor()

  // The choice of unit does not outlast a reload, so the label has to change back to Unit 0 along
  // with the list.
  await app.page.reload()
  await app.page.getByText('Unit 0: Main').waitFor()
})

test('replies with every field twice still lead to the right row', async ({ enterApp }) => {
  const app = await enterApp(SUCTION, {
    site: menuSite(),
    // Only the reading is bent; the write below goes through as usual.
    prepare: ({ site }) =>
      site.units[0].trouble({ bend: 'twice' }, { action: 'read_list', ...ALWAYS }),
  })
  const { list } = screenOf(app)
  await list.device.choose('Suction MT 2')
  await list.row('Setpoint').getByText('2.40 bar').waitFor()
  await list.editor('Setpoint').enter('1,5')
  // The second device is named on purpose: a misread reply could send the write to the first
  // device's row of the same name.
  const setpoint = app.site.units[0].row('20059-0', 'Setpoint', { device: 'Suction MT 2' })
  await expect.poll(() => setpoint.value).toBe(1.5)
})

test("a changed security level ends the session only by its own list's action", async ({
  enterApp,
}) => {
  const app = await enterApp('/configuration/20091-4', { site: menuSite() })
  const screen = screenOf(app)
  // Saving the new level alone must leave the session running, since the next steps still need it.
  await screen.row('Session control').choose('Strict')
  await screen.row('Session control').saved.waitFor()

  await screen.open('Miscellaneous', 'Calculations')
  // An action as well, but in another list, so it must be saved without any question about the
  // session.
  await screen.row('New Calc').button.click()
  await screen.row('New Calc').saved.waitFor()

  await screen.open('Security')
  await screen.list.row('Session control').getByText('Strict').waitFor()
  await screen.row('Press to apply changes').button.click()
  await screen.question.box.getByText(en.t3776).waitFor()
})

/** Whatever has come to lie under the pointer since the first click gets the second. */
async function clickAgainOn(page: Page, target: Locator) {
  await target.hover()
  // A click count of 2 makes this the second half of a double click, although no first half was
  // sent to this element.
  await page.mouse.down({ clickCount: 2 })
  await page.mouse.up({ clickCount: 2 })
}

test('the end of a double click flips no switch and answers no question', async ({ enterApp }) => {
  const rows = [
    select('Mode', ['Off', 'Auto', 'On']),
    toggle('Night blind'),
    action('Reset', { authtype: Access.CONFIGURE + Access.CONFIRM }),
  ]
  const site = menuSite({ menus: { 20091: { 12: { label: 'Case', rows } } } })
  const app = await enterApp('/configuration/20091-12', { site })
  const { row, question } = screenOf(app)

  await clickAgainOn(app.page, row('Night blind').switch)
  await row('Reset').button.click()
  // The question must survive this, or the cancel button on the next line could not be found.
  await clickAgainOn(app.page, question.ok)
  await question.cancel.click()
  await row('Mode').choose('On')
  await row('Mode').saved.waitFor()
  // The one write is that of Mode. Waiting for it to be saved first gives a stray write from the
  // switch or from Reset time to arrive and be counted.
  expect(app.site.units[0].commands('write_list')).toHaveLength(1)
})

test('relays start at the first on every tab, and a page that is gone gives way', async ({
  enterApp,
}) => {
  // One row to a page, so Off delay is only on the second.
  const rows = paged([integer('On delay', 1), integer('Off delay', 2)], 1)
  const site = menuSite({ menus: { 20081: { 2: { label: 'Delays', combo: '16', rows } } } })
  const app = await enterApp('/configuration/20091-10/20081-0', { site })
  const { list, link } = screenOf(app)
  // Rail heat is not the first device, so the next tab shows whether the choice was carried over.
  await list.device.choose('Rail heat')
  await link('Delays').click()
  await list.device.shows('Door air curtain')

  await list.page.choose('2')
  await list.row('Off delay').waitFor()
  // An empty reply that speaks of a single page. It answers only requests for page 1, the second
  // one, so the first page still brings its row.
  const onePageLeft = { reply: '<resp error="0" multipage="1"><items/></resp>' }
  app.site.units[0].trouble(onePageLeft, { attributes: { page: 1 }, ...ALWAYS })
  await list.row('On delay').waitFor()
})

test('a file is removed after a question, and a WBX list names its own combo', async ({
  enterApp,
}) => {
  const files = [label('Files', '2'), file('plan.cfz', '12 kB'), file('settings.json', '1 kB')]
  const menus = {
    20091: { 12: { label: 'Files', opens: 'internetfiles' }, 13: { label: 'WBX', opens: 20108 } },
    internetfiles: { 0: { label: 'Internet', rows: files } },
    20108: { 0: { label: 'Setup', rows: [integer('Level', 3)] } },
  }
  const app = await enterApp('/configuration/20091-12', { site: menuSite({ menus }) })
  const [main] = app.site.units
  const { list, question, open } = screenOf(app)
  // Searches live rows only, so a locked row is not found. The button of settings.json is disabled
  // although its row is live.
  const remove = (name: string) => list.liveRows.filter({ hasText: name }).getByRole('button')

  expect(await remove('settings.json').isDisabled()).toBe(true)
  await remove('plan.cfz').click()
  await question.ok.click()
  await remove('plan.cfz').waitFor({ state: 'detached' })

  await open('WBX')
  await list.editor('Level').enter('7')
  // The removal sends the file's own value along. The menu above gives no combo for 20108, yet its
  // write must carry 33.
  await expect
    .poll(() => main.commands('write_list').map(({ attributes }) => attributes))
    .toMatchObject([
      { value: '12 kB', ival: '1', fval: '' },
      { combo: '33', ival: '7' },
    ])
  // The first read of this list that has session_update set. If there is none, the optional access
  // below passes undefined on, and the expectation fails instead of a property access throwing.
  const firstPoll = main
    .commands('read_list')
    .find(({ attributes }) => attributes.tableaddress === '20108' && attributes.session_update)
  expect(firstPoll?.attributes).toMatchObject({ combo: '33', old_cfgtype: '29' })
})
