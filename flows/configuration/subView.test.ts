/*
 * Drives the sub-view dialogs of the configuration pages in a browser, with simulated units
 * answering. A test enters the app at a menu route, works with rows and dialogs through page
 * objects, and then compares what the page shows with what the unit received or stored. Replies
 * are held back or spoiled on the unit to fix the order of events, so a hold has to be in place
 * before the click whose request it should catch. The deletion question, the alarm badge under a
 * dialog, a lost session and read-only access are covered as well.
 */
import type { Page } from 'playwright'
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { ComboCode } from '@/unit/devices/enumerations'
import { menuSite } from '../../simulator/sites/smallSites'
import { USERS } from '../../simulator/sites/users'
import {
  all,
  integer,
  label,
  paged,
  subView as subViewRow,
} from '../../simulator/topics/menus/rows'
import { configurationPage } from '../pages/configuration'
import { subView } from '../pages/configurationDialogs'
import { configurationRows } from '../pages/configurationRows'
import { logIn } from '../pages/loginPage'
import { mainLayout } from '../pages/mainLayout'
import { type App, test } from '../support/fixtures'

const CALCULATIONS = '/configuration/20091-10/20081-5'
const RELAYS = '/configuration/20091-6/20079-1/20071-0'
/**
 * Given as `times`, it keeps a hold or a trouble in force over repeated reads, until release() or
 * recover() ends it.
 */
const ALWAYS = Number.POSITIVE_INFINITY

/**
 * Looks only at the first unit and reads its commands afresh on each call, so it can be polled.
 * The attributes are strings, which is why the expectations say '0' and not 0.
 */
const writesTo = ({ site }: App) =>
  site.units[0].commands('write_list').map(({ attributes }) => attributes)

/**
 * A name given as a string matches any part of the button's accessible name, so 'Calc 1' would
 * also find a 'Calc 10'.
 */
const binOf = (page: Page, name: string) =>
  page.getByRole('button', { name: `${en.t2215}: ${name}` })

/**
 * Returns without waiting for the dialog; the caller's first wait does that. The row is looked up
 * in the whole page, so this also opens a view from a row inside another view.
 */
async function open(page: Page, name: string) {
  await configurationRows(page).row(name).button.click()
  return subView(page, name)
}

test('two calculations are opened in turn, and one is deleted', async ({ enterApp }) => {
  const app = await enterApp(CALCULATIONS, { site: menuSite() })
  const { page } = app
  const [unit] = app.site.units
  const { row, question } = configurationRows(page)

  const first = await open(page, 'Calc 1')
  await first.box.getByText('Average case temp').waitFor()
  await first.tab('Inputs').click()
  await first.row('Function').line.waitFor()
  await first.close.click()

  // With the rows of Calc 2 held back, the dialog stands there with tabs only. That is the moment
  // in which rows left over from Calc 1 would show.
  const release = unit.hold({ action: 'read_list', tableaddress: 20082 })
  const second = await open(page, 'Calc 2')
  await second.tab('Setup').waitFor()
  // count() looks once and does not retry, so it has to come after the wait for the tab and before
  // the release.
  expect(await second.box.getByText('Average case temp').count()).toBe(0)
  release()
  await second.row('Description').enter('Door alarm')
  await second.row('Description').saved.waitFor()
  await second.close.click()
  await row('Calc 2').line.getByText('Door alarm').waitFor()

  // It opens on the tab that it was left on, whose first row is not the one that deletes.
  await (await open(page, 'Calc 1')).row('Reset result').line.waitFor()
  // Locators search anew at each use, so the object from the first opening closes the second one
  // too.
  await first.close.click()
  // The browser sends it again, which the unit refuses, since the calculation is gone.
  unit.trouble('lost-answer', { action: 'write_list' })
  await binOf(page, 'Calc 1').click()
  await question.ok.click()
  await row('Calc 1').line.waitFor({ state: 'detached' })
  // The refusal of the repeated command must not reach the user as a failed deletion.
  expect(await page.getByText(/^Delete calculation, /).count()).toBe(0)

  // Expected twice: once for the command whose answer was lost, once for its repetition. The
  // parentbnum of 1 is Calc 1; the write to Calc 2 carries 2.
  const deletion = { index: '0', enterfunc: '100302', parentbnum: '1', parentlistindex: '2' }
  expect(writesTo(app)).toMatchObject([
    { tableaddress: '20082', useparent: '1', parentbnum: '2', audit1: '', audit2: 'Description' },
    deletion,
    deletion,
  ])
  // toMatchObject ignores surplus attributes, so an absent one needs a check of its own.
  expect(writesTo(app)[1]).not.toHaveProperty('ival')
  expect(unit.row('20081-5', 'Calc 2').value).toBe('Door alarm')
})

test('one sub-view above another writes its own row, and Escape closes one thing', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp(CALCULATIONS, { site: menuSite() })
  const { question } = configurationRows(page)
  const outer = await open(page, 'Calc 2')
  await outer.tab('Inputs').click()
  const inner = await open(page, 'Input 1')

  // fill() only types, while enter() below also leads to a write. The unsaved 9 is what makes the
  // first Escape raise a question instead of closing the view.
  await inner.row('Offset').fill('9')
  await page.keyboard.press('Escape')
  await question.box.waitFor()
  // This one closes the question alone: the inner view must still be there for the next line to
  // use it.
  await page.keyboard.press('Escape')
  await inner.row('Factor').enter('2,5')
  await inner.row('Factor').saved.waitFor()
  // press() focuses the close button first, so this Escape does not come from an input.
  await inner.close.press('Escape')
  await inner.box.waitFor({ state: 'detached' })

  expect(await outer.box.isVisible()).toBe(true)
  // The parent picks the inputs of Calc 2, the outer view. Factor was typed as 2,5 and is stored
  // as 2.5; Offset is still 0, so the 9 was never sent.
  const stored = (name: string) => site.units[0].row('20086-0', name, { parent: 2 }).value
  expect([stored('Factor'), stored('Offset')]).toEqual([2.5, 0])
})

test("it starts at its row's device, and no write goes to the former one", async ({ enterApp }) => {
  const app = await enterApp(RELAYS, { site: menuSite() })
  const [unit] = app.site.units
  const railHeat = await open(app.page, 'Rail heat')
  await railHeat.row('Name').line.getByText('Rail heat').waitFor()
  expect(await railHeat.box.getByRole('tab').count()).toBe(0)

  // Set before the device changes, so that the rows of the new device cannot arrive until
  // release().
  const release = unit.hold({ action: 'read_list', tableaddress: 20072, times: ALWAYS })
  await railHeat.choose(en.t963, 'Door air curtain')
  const curtain = subView(app.page, 'Door air curtain')
  // and() wants one element that fits both locators: the row itself is inert while the title
  // already names the new device.
  await curtain.row('Name').line.and(app.page.locator('[inert]')).waitFor()
  release()
  await curtain.row('Name').enter('Entrance')

  // The title follows the name that has just been written.
  await subView(app.page, 'Entrance').box.waitFor()
  // The value sent along is the name from before the edit, which shows whose row was written. A
  // row reached through a device has useparent 0 and no parentbnum, unlike a calculation's.
  expect(writesTo(app)).toMatchObject([{ useparent: '0', value: 'Door air curtain' }])
  expect(writesTo(app)[0]).not.toHaveProperty('parentbnum')
  expect(unit.row('20072-0', 'Name', { device: 'Rail heat' }).value).toBe('Rail heat')
})

test('group and page are read and written as chosen; a bare tab says so', async ({ enterApp }) => {
  // One row to a page: First lies on page 0 and Second on page 1, which the page choice calls 2.
  const rows = paged([integer('First', 1), integer('Second', 2)], 1)
  const tab = { label: 'Limits', combo: ComboCode.COMBO_RO, groups: ['Day', 'Night'], rows }
  const opener = subViewRow('Rail heat', 'Limits', 20990, { fields: { combo: 1 } })
  // The outer key is the menu and the inner one its entry, as in the route 20091-12 below.
  const menus = {
    20091: { 12: { label: 'Test', rows: [opener] } },
    20990: { 0: tab, 1: { label: 'Bare', rows: [] } },
  }
  const app = await enterApp('/configuration/20091-12', { site: menuSite({ menus }) })
  const view = await open(app.page, 'Rail heat')

  await view.choose(en.t949, 'Night')
  await view.choose(en.t282, '2')
  await view.row('Second').enter('7')
  await view.row('Second').saved.waitFor()
  const place = { device: 'Rail heat', group: 1 }
  expect(app.site.units[0].row('20990-0', 'Second', place).value).toBe(7)
  // Both count from zero: Night is the second group and '2' the second page, so each is sent as 1.
  expect(writesTo(app)).toMatchObject([{ group: '1', page: '1' }])

  await view.tab('Bare').click()
  await view.box.getByText(en.t3402).waitFor()
})

// Each case gives the choice to change, the new option and the title afterwards. Only another
// device changes the title.
test.for([
  ['group', en.t949, 'Day', 'Rail heat'],
  ['device', en.t963, 'Door air curtain', 'Door air curtain'],
] as const)(
  'another %s starts at its first page',
  async ([, label, option, title], { enterApp }) => {
    // Only the Night group has two pages. Day has the single row Only on its first page, so a page
    // number kept from Night would lead to nothing.
    const night = all({ group: 1 }, paged([integer('First', 1), integer('Second', 2)], 1))
    const rows = [integer('Only', 3, { group: 0 }), ...night]
    const tab = { label: 'Limits', combo: ComboCode.COMBO_RO, groups: ['Day', 'Night'], rows }
    const opener = subViewRow('Rail heat', 'Limits', 20990, { fields: { combo: 1 } })
    const menus = { 20091: { 12: { label: 'Test', rows: [opener] } }, 20990: { 0: tab } }
    const app = await enterApp('/configuration/20091-12', { site: menuSite({ menus }) })
    const view = await open(app.page, 'Rail heat')

    await view.choose(en.t949, 'Night')
    await view.choose(en.t282, '2')
    await view.row('Second').line.waitFor()
    await view.choose(label, option)
    // The view is looked up by its new title, since `view` would still search for Rail heat in the
    // device case.
    await subView(app.page, title).row('Only').enter('7')
    // Polled because nothing has waited for the write yet. The group is 0 in the device case too,
    // although Night had been chosen before.
    await expect.poll(() => writesTo(app)).toMatchObject([{ group: '0', page: '0', ival: '7' }])
  },
)

test('each read that fails says so and can be tried again', async ({ enterApp }) => {
  const { page, site } = await enterApp(RELAYS, { site: menuSite() })
  const [unit] = site.units
  const view = subView(page, 'Rail heat')

  // The view needs all three reads, so each is spoiled alone. The reload gives every round a page
  // that has not read anything yet.
  for (const scope of [
    { action: 'read_table', tableaddress: 20072 },
    { action: 'read_points_ro' },
    { action: 'read_list', tableaddress: 20072 },
  ]) {
    await page.reload()
    // Without a limit on times, an automatic retry fails as well, and the message stays until
    // recover().
    unit.trouble('broken-xml', { ...scope, times: ALWAYS })
    await open(page, 'Rail heat')
    await view.box.getByText(en.t66).waitFor()
    unit.recover()
    await configurationPage(page).retryButton.click()
    await view.row('Name').line.getByText('Rail heat').waitFor()
  }

  // Typed but not sent, so that the failing polls that follow meet a draft. The warning must come
  // and go without a click and leave the draft alone.
  await view.row('Name').fill('Half typed')
  unit.trouble('broken-xml', { action: 'read_list', times: ALWAYS })
  await view.box.getByText(en.t4100).waitFor()
  unit.recover()
  await view.box.getByText(en.t4100).waitFor({ state: 'detached' })
  expect(await view.row('Name').input.inputValue()).toBe('Half typed')
})

test('a deletion waits for a fresh first row that has a function', async ({ enterApp }) => {
  // The first row is a mere label without a function, so there is nothing that a deletion could
  // send.
  const site = menuSite({ menus: { 20082: { 0: { label: 'Setup', rows: [label('Locked')] } } } })
  const app = await enterApp(CALCULATIONS, { site })
  const { question } = configurationRows(app.page)

  await binOf(app.page, 'Calc 1').click()
  await question.box.getByText(en.t4265).waitFor()
  expect(await question.ok.isDisabled()).toBe(true)
  await question.cancel.click()

  // Setup has been read a moment ago, but the question asks for it again and reports the failure
  // instead of relying on the earlier rows.
  app.site.units[0].trouble('broken-xml', { action: 'read_list', tableaddress: 20082 })
  await binOf(app.page, 'Calc 1').click()
  await question.box.getByText(en.t66).waitFor()
  expect(await question.ok.isDisabled()).toBe(true)
})

test('the question goes when its calculation has moved in the list', async ({ enterApp }) => {
  const app = await enterApp(CALCULATIONS, { site: menuSite() })
  const { row, question } = configurationRows(app.page)

  // Keeps the deletion of Calc 1 under way while the question about Calc 2 is opened.
  const release = app.site.units[0].hold({ action: 'write_list' })
  await binOf(app.page, 'Calc 1').click()
  await question.ok.click()
  await binOf(app.page, 'Calc 2').click()
  // A trial click waits until the button could be clicked but does not click. It proves that the
  // question was ready before the list moved.
  await question.ok.click({ trial: true })
  release()
  await question.box.waitFor({ state: 'detached' })

  await binOf(app.page, 'Calc 2').click()
  await question.ok.click()
  await row('Calc 2').line.waitFor({ state: 'detached' })
  // parentbnum belongs to the calculation, parentlistindex to its place. Once Calc 1 is gone, Calc
  // 2 stands at 2, so an answer based on its former place would have been wrong.
  expect(writesTo(app)).toMatchObject([
    { parentbnum: '1', parentlistindex: '2' },
    { parentbnum: '2', parentlistindex: '2' },
  ])
})

test('the bin reads the list again, which another user may have changed', async ({ enterApp }) => {
  const { page, site } = await enterApp(CALCULATIONS, { site: menuSite() })
  const { row, question } = configurationRows(page)
  await row('Calc 2').line.waitFor()

  // Changed on the unit itself, behind the page's back, after the list has been shown.
  site.units[0].row('20082-0', 'Description', { parent: 2 }).value = 'Frost guard'
  await binOf(page, 'Calc 2').click()
  await question.box.getByText('Frost guard').waitFor()
})

test("the alarm count rests under a sub-view, and goes on after the browser's Back", async ({
  enterApp,
}) => {
  const { page, site, url } = await enterApp('/configuration/20091-10/20081-0', {
    site: menuSite(),
    // The clock must be in place before the app sets its first timers, or fastForward() would not
    // move them.
    prepare: (app) => app.page.clock.install(),
  })
  const { alarmBadge } = mainLayout(page)
  const { row } = configurationRows(page)
  await row('Broadcast').line.waitFor()
  await alarmBadge.getByText('2').waitFor()
  // Only the part after # changes, so the page is not loaded again, and goBack() has an entry to
  // return to.
  await page.goto(`${url}#${CALCULATIONS}`)
  const outer = await open(page, 'Calc 1')
  await outer.tab('Inputs').click()
  // Closing the inner view must not set the count going while the outer one is still open.
  await (await open(page, 'Input 1')).close.click()

  site.units[0].raiseAlarm({ name: 'Power failure' })
  await page.clock.fastForward(20_000)
  await outer.tab('Setup').click()
  await outer.row('Description').line.waitFor()
  // The jump of 20 seconds and a freshly shown tab give a poll its chance; the third alarm must
  // still be unseen.
  expect(await alarmBadge.innerText()).toBe('2')

  await page.goBack()
  await outer.box.waitFor({ state: 'detached' })
  await alarmBadge.getByText('3').waitFor()
  // The list polls again, too.
  await row('Pre delay').line.getByText('0 s').waitFor()
  site.units[0].row('20081-0', 'Pre delay', { device: 'Door air curtain' }).value = 45
  await row('Pre delay').line.getByText('45 s').waitFor()
})

test('a lost session leaves no dialog, and the next login counts alarms', async ({ enterApp }) => {
  const app = await enterApp(CALCULATIONS, { site: menuSite() })
  const [unit] = app.site.units
  const view = await open(app.page, 'Calc 1')
  await view.row('Description').line.waitFor()

  // Nothing is clicked after this, so the dialog has to go through what the page asks of the unit
  // by itself.
  unit.sessions.clear()
  await view.box.waitFor({ state: 'detached' })
  unit.raiseAlarm({ name: 'Power failure' })
  await logIn(app)
  await mainLayout(app.page).alarmBadge.getByText('3').waitFor()
})

test.for([
  ['as Manager', { user: USERS.manager }],
  ['with writing switched off', { flags: { SystemConfigurationWrite: false } }],
] as const)('%s a calculation opens for reading only', async ([, options], { enterApp }) => {
  const { page } = await enterApp(CALCULATIONS, { site: menuSite(), ...options })
  expect(await binOf(page, 'Calc 1').isDisabled()).toBe(true)

  const view = await open(page, 'Calc 1')
  await view.box.getByText('Average case temp').waitFor()
  // Counted only after a value has appeared, since an empty view would have no enabled controls
  // either.
  const controls = view.box.getByRole('list').locator('button:enabled, input:enabled')
  expect(await controls.count()).toBe(0)
})
