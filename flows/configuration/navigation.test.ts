/*
 * Moves through the configuration menu by clicks, by address and with the browser's back button,
 * and checks that address, menu and list agree, on a wide screen and on a phone. screenOf joins
 * the page objects for menu, list and rows into one view, and its shows method is the usual
 * checkpoint after a step. Later tests change passwords, security levels and sessions in the
 * simulated units and follow the app to the login form and back. Troubles are set on a unit before
 * the step that is to meet them, and what the unit holds afterwards is compared with the screen.
 */
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { menuSite } from '../../simulator/sites/smallSites'
import { USERS } from '../../simulator/sites/users'
import { configurationPage } from '../pages/configuration'
import { configurationList } from '../pages/configurationList'
import { configurationRows } from '../pages/configurationRows'
import { dashboardOf } from '../pages/dashboard'
import { logIn, loginPage } from '../pages/loginPage'
import { mainLayout } from '../pages/mainLayout'
import { type App, test } from '../support/fixtures'

/**
 * Written without the leading part of the route, in the form that screen.path gives back, so they
 * can be compared with it directly.
 */
const SUCTION = '20091-5/20083-1/20059-0'
const LEAK = '20091-5/20083-4'
const ALWAYS = Number.POSITIVE_INFINITY
const PHONE = { viewport: { width: 390, height: 800 } }

function screenOf({ page, url }: App) {
  const screen = configurationPage(page)
  const list = configurationList(page)
  return {
    ...screen,
    list,
    rows: configurationRows(page),
    goTo: (path: string) => page.goto(`${url}#/configuration/${path}`),
    /** The address, and a text of the list that belongs to it. */
    async shows(path: string, text: string) {
      // The address may change before the rows have arrived, so the text is then looked for among
      // the live rows only; a stale row of the list before would not do.
      await expect.poll(screen.path).toBe(path)
      await list.liveRows.filter({ hasText: text }).first().waitFor()
    },
  }
}

test('the way down to a setting, and back with the browser', async ({ enterApp }) => {
  const app = await enterApp('/', { site: menuSite() })
  const screen = screenOf(app)
  const layout = mainLayout(app.page)

  await layout.goTo(en.t156)
  await app.page.getByText(en.t502, { exact: true }).waitFor()
  expect(screen.path()).toBe('20091-0')

  await screen.open('Miscellaneous')
  await screen.shows('20091-10/20081-0', 'Door air curtain')
  expect(await screen.current.allInnerTexts()).toEqual(['Relays'])
  // Opening the entry a second time folds it. The link below it goes, but the list on the screen
  // and its address stay.
  await screen.open('Miscellaneous')
  await screen.link('Relays').waitFor({ state: 'detached' })
  expect(screen.path()).toBe('20091-10/20081-0')

  await screen.open('Security')
  await screen.helpButton.click()
  await app.page.getByRole('dialog', { name: en.t3585 }).getByText(en.t3621).waitFor()

  // The help is still open here and is not closed by hand; going to another list has to take it
  // away.
  await screen.open('Refrigeration')
  await screen.shows(SUCTION, '3.30 bar')
  expect(await app.page.getByRole('dialog').count()).toBe(0)
  await screen.tab('Sensitivity').click()
  await screen.shows('20091-5/20083-1/20059-3', 'Step up delay')
  await app.page.goBack()
  await screen.shows(SUCTION, '3.30 bar')
  // A tab adds an entry to the history, while the choices in the menu do not: from Sensitivity one
  // step back leads to Control, and the next passes over Security and Relays to the start page.
  await app.page.goBack()
  await expect.poll(layout.route).toBe('/')
})

test('on a phone every list is reached, and left again', async ({ enterApp }) => {
  const app = await enterApp('/configuration/20091-1', { site: menuSite(), context: PHONE })
  const screen = screenOf(app)
  await screen.shows('20091-1', 'Opening time')
  // On a narrow screen menu and list take turns, so with a list open the menu is absent from the
  // page, not merely covered.
  expect(await screen.menu.count()).toBe(0)

  await screen.backButton.click()
  // Time is the list just left. Choosing it again has to bring it back although the chosen entry
  // stays the same.
  await screen.open('Time')
  await screen.shows('20091-1', 'Opening time')

  await screen.backButton.click()
  await screen.open('Refrigeration', 'Condenser')
  await screen.shows('20091-5/20083-3/20053-0', 'Number of fans')
  await screen.backButton.click()
  // The link is clicked without opening Refrigeration first, so the menu must have come back with
  // that branch unfolded.
  await screen.link('Suction').click()
  await screen.shows(SUCTION, '3.30 bar')

  await screen.backButton.click()
  await screen.link('Food groups').click()
  await expect.poll(() => screen.activeTab.innerText()).toBe('Food groups')
  // The tab has to be scrolled into view: its right edge must stay below 391 on a screen 390 wide,
  // which leaves less than a pixel for rounding. It is polled because scrolling may take a moment.
  const rightEdge = () => screen.activeTab.evaluate((tab) => tab.getBoundingClientRect().right)
  await expect.poll(rightEdge).toBeLessThan(PHONE.viewport.width + 1)

  await screen.backButton.click()
  await screen.open('System', 'Store')
  await screen.tab('Users').click()
  await screen.shows('20091-2/20085-1', 'Require Strong Password')

  await screen.backButton.click()
  await screen.open(en.t460)
  await app.page.getByText(en.t502, { exact: true }).waitFor()
  await screen.backButton.click()
  await screen.menu.waitFor()
  // Going back on a phone ends at the menu itself, with nothing chosen and so an empty path.
  expect(screen.path()).toBe('')
})

test('a detector of another make leads to its own tabs, and stays chosen', async ({ enterApp }) => {
  const app = await enterApp(`/configuration/${LEAK}`, { site: menuSite() })
  const screen = screenOf(app)
  await screen.list.device.shows('Plant room detector')
  await screen.tab('Setup').click()
  await screen.shows(`${LEAK}/20066-1`, 'Plant room detector')

  // The two detectors have tables of their own. The choice turns 20066-1 into 20067-1: another
  // table, but the same tab.
  await screen.list.device.choose('Cold room detector')
  await screen.shows(`${LEAK}/20067-1`, 'Enable')
  // After a reload nothing remains in the memory of the page, so detector and tab have to be found
  // again from what outlives it.
  await app.page.reload()
  await screen.shows(`${LEAK}/20067-1`, 'Cold room detector')
  expect(await screen.activeTab.innerText()).toBe('Setup')

  await screen.tab('Status').click()
  await expect.poll(screen.path).toBe(`${LEAK}/20067-0`)
  await screen.list.device.shows('Cold room detector')
  await app.page.goBack()
  await screen.shows(`${LEAK}/20067-1`, 'Cold room detector')
  // The redirect has left no entry of its own: before it comes the first tab.
  await app.page.goBack()
  await expect.poll(() => screen.activeTab.innerText()).toBe('Status')
})

test('each unit shows its own lists, from its first device, and its own warning', async ({
  enterApp,
}) => {
  // The second argument describes the second unit, so only Annex has its polling suspended and
  // only Annex may show the warning.
  const site = menuSite({}, { pollingSuspended: true })
  const app = await enterApp(`/configuration/${SUCTION}`, { site })
  const [, annex] = app.site.units
  const screen = screenOf(app)

  await screen.list.device.choose('Suction MT 2')
  await screen.list.group.choose('Emergency operation')
  await screen.tab('Sensitivity').click()
  await screen.list.device.shows('Level 1')
  await screen.list.device.choose('Level 3')
  await screen.tab('Control').click()
  // The same address shows 3.30 bar when it is first opened; 2.40 bar means that Control kept its
  // own choices while another device was chosen under Sensitivity.
  await screen.shows(SUCTION, '2.40 bar')
  expect(await screen.suspensionWarning.count()).toBe(0)

  await screen.chooseUnit('Annex')
  await screen.shows(SUCTION, '0.60 bar')
  await screen.list.device.shows('Suction LT')
  await screen.suspensionWarning.waitFor()
  // Changing the unit reads its lists, but the menu tables are not asked of Annex.
  expect(annex.commands('read_table')).toEqual([])

  await screen.open('System')
  await screen.rows.row('Unit Name').enter('Yard')
  await expect.poll(() => annex.record.name).toBe('Yard')
  // Leaving reads the site again.
  await mainLayout(app.page).goHome()
  await mainLayout(app.page).goTo(en.t156)
  await screen.chooseUnit('Yard')
})

test('a unit that refused the user is listed once, and cannot be chosen', async ({ enterApp }) => {
  // Annex knows the manager alone, so it refuses the user who logs in here, while the first unit
  // accepts him.
  const app = await enterApp('/configuration', { site: menuSite({}, { users: [USERS.manager] }) })
  const screen = screenOf(app)
  const layout = mainLayout(app.page)
  await screen.menu.waitFor()
  // Going home and returning reads the site a second time, so Annex refuses again; that must not
  // add a second option for it.
  await layout.goHome()
  await layout.goTo(en.t156)

  await screen.unitSelect.click()
  const options = app.page.getByRole('option')
  expect(await options.allInnerTexts()).toEqual(['Main addr: 0', 'Annex addr: 1'])
  expect(await options.last().isDisabled()).toBe(true)
})

test('a path with an unknown id leaves the menu usable', async ({ enterApp }) => {
  const app = await enterApp('/configuration/99999-9', { site: menuSite() })
  const screen = screenOf(app)
  await expect.poll(screen.path).toBe('20091-0')

  // In JavaScript a plain object inherits a property named constructor, so looking an id up by
  // bare key would find something that is no menu entry.
  await screen.goTo('20091-2/99999-9/constructor')
  await screen.nothingSelected.waitFor()
  await screen.goTo('20091-2/-1')
  await app.page.getByText(en.t3301).waitFor()
  await screen.link('Store').click()
  await screen.shows('20091-2/20085-0', 'Northfield')
})

test('a menu that cannot be read says so, and the retry reads it', async ({
  enterApp,
  allowErrors,
}) => {
  allowErrors(/500/)
  const app = await enterApp('/configuration/20091-2/20085-0', {
    site: menuSite(),
    // The cache's own retries would take the button's work away.
    async prepare({ page, site }) {
      // An init script runs before the scripts of the page, so the app meets this Math.random from
      // its very first call.
      await page.addInitScript('Math.random = () => 0.999')
      // The answer reports no error but holds no table. The app has to treat such an empty reply
      // as a failed read as well.
      site.units[0].trouble({ reply: '<resp error="0"/>' }, { action: 'read_table', times: ALWAYS })
    },
  })
  const [main] = app.site.units
  const screen = screenOf(app)
  await app.page.getByText(en.t66).waitFor()

  main.recover()
  // The menu tables can be read now, but the list at the top level cannot: the entries appear,
  // while the same message as before stays until the next retry.
  main.trouble('http-500', { action: 'read_list', tableaddress: 20091, times: ALWAYS })
  await screen.retryButton.click()
  await screen.entries.getByText('Archive').waitFor()
  await app.page.getByText(en.t66).waitFor()

  main.recover()
  await screen.retryButton.click()
  await screen.shows('20091-2/20085-0', 'Northfield')
  await screen.open('Refrigeration')
  await screen.shows(SUCTION, '3.30 bar')
})

test.for([
  ['migration', 'lost-answer'],
  ['compatible', 'lost-answer'],
  ['compatible', { repeatedAfter: 1000 }],
] as const)(
  'in %s mode, changing the own password logs out, and the new one lets in (%o)',
  async ([security, trouble], { enterApp }) => {
    const site = menuSite({ security }, { security })
    const app = await enterApp('/configuration/20091-2/20085-1', { site })
    const [main] = app.site.units
    const { rows } = screenOf(app)

    // Index 1 is the password of another user. Changing it is saved at once and must not end the
    // login.
    await rows.row('Password', 1).enter('Other-9753')
    await rows.row('Password', 1).saved.waitFor()

    await rows.row('Password').enter('Fresh-8642')
    await rows.question.box.getByText(en.t3316).waitFor()
    // The browser sends it again, perhaps with a password that the unit no longer knows.
    main.trouble(trouble, { action: 'write_list' })
    await rows.question.ok.click()
    await loginPage(app.page).form.waitFor()
    const endsSession = () => main.commands('session_cmd').length > 0
    // In migration mode the logout also tells the unit to end the session; in compatible mode no
    // session_cmd is expected.
    await expect.poll(endsSession).toBe(security === 'migration')
    const complaint = app.page.getByText(en.t2100).or(app.page.getByText(en.t2015))
    // This logout was announced beforehand, so it must not look like a lost session or a refused
    // login.
    expect(await complaint.count()).toBe(0)

    await logIn(app, { user: { user: USERS.supervisor.user, password: 'Fresh-8642' } })
    await app.page.getByText('Dairy 1').first().waitFor()
  },
)

test.for(['migration', 'compatible'] as const)(
  'in %s mode, the own password of another unit ends no login',
  async (security, { enterApp }) => {
    // Units without users of their own share the site's.
    const users = () => Object.values(structuredClone(USERS))
    const site = menuSite({ security, users: users() }, { security, users: users() })
    const app = await enterApp('/configuration/20091-2/20085-1', { site })
    const screen = screenOf(app)
    const { rows } = screen
    const warning = en.t4691.replace('{{unit}}', 'Unit 1: Annex')
    await screen.chooseUnit('Annex')
    await screen.shows('20091-2/20085-1', 'Supervisor')

    await rows.row('Password').enter('Fresh-8642')
    expect(await rows.question.box.innerText()).toContain(`${en.t965} ${warning}`)
    await rows.question.ok.click()
    await app.page.getByTestId('show-warning-notification').getByText(warning).waitFor()
    expect(app.site.units[1]?.row('20085-1', 'Password').value).toBe('Fresh-8642')

    // In this mode every command carries the password that the unit no longer knows.
    const isRefused = security === 'compatible'
    await mainLayout(app.page).homeButton.click()
    const dashboard = dashboardOf(app.page)
    await dashboard.tile('refrig').row('Dairy 1').waitFor()
    // The notice about an unread unit can be judged only once the dashboard is filled; before that
    // its absence would prove nothing.
    await dashboard.waitUntilFilled()
    const unread = app.page.getByText(en.t4110.replace('{{units}}', 'Unit 1: Annex'))
    // Boolean turns the number of notices into yes or no, as more than one of them may be on the
    // screen.
    await expect.poll(() => unread.count().then(Boolean)).toBe(isRefused)
  },
)

test('applying another security level warns, and then logs out', async ({ enterApp }) => {
  const app = await enterApp('/configuration/20091-4', { site: menuSite() })
  const { rows } = screenOf(app)

  await rows.row('Session control').choose('Strict')
  await rows.row('Session control').saved.waitFor()
  // The choice alone changes only the stored setting. The level takes effect with this action, and
  // so the warning belongs here.
  await rows.row('Press to apply changes').button.click()
  await rows.question.box.getByText(en.t3776).waitFor()
  await rows.question.ok.click()

  await loginPage(app.page).form.waitFor()
  // The unit's own name for the level shown as Strict.
  expect(app.site.units[0].record.security).toBe('enforcing')
  await logIn(app)
})

test('a lost session leaves no dialog, and the next login counts the alarms', async ({
  enterApp,
  allowErrors,
}) => {
  allowErrors(/401/)
  const site = menuSite({ security: 'enforcing' })
  const app = await enterApp('/configuration/20091-4', { site })
  const [main] = app.site.units
  const { rows } = screenOf(app)
  await rows.row('Press to apply changes').button.click()
  await rows.question.box.waitFor()

  // The unit forgets its sessions while the question is still open, so the loss is noticed with a
  // dialog on the screen.
  main.sessions.clear()
  await app.page.getByText(en.t2100).first().waitFor()
  await loginPage(app.page).form.waitFor()
  expect(await app.page.getByRole('dialog').count()).toBe(0)
  expect(main.commands('write_list')).toEqual([])

  // Raised between the two logins: the 3 on the badge must come from a new read and cannot be a
  // number kept from the old session.
  main.raiseAlarm({ name: 'Door open' })
  await logIn(app)
  await mainLayout(app.page).alarmBadge.getByText('3').waitFor()
})
