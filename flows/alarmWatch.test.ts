import type { Route } from 'playwright'
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { twoUnitSite } from '../simulator/sites/smallSites'
import { dashboardOf } from './pages/dashboard'
import { logIn, loginPage, submitLogin } from './pages/loginPage'
import { alarmPreferences, listenForSounds, mainLayout } from './pages/mainLayout'
import { enter } from './support/enter'
import { type App, test } from './support/fixtures'

const MINUTE = 60_000
const ALARM_SUMMARIES = { action: 'alarm_summary', times: Infinity }

/** Logs in and leaves the dashboard, whose own polls would mix with those of the header. */
async function watchAlarms(app: App) {
  const { page } = app
  const layout = mainLayout(page)
  const heard = await listenForSounds(page)
  await page.clock.install()
  await page.goto(app.url)
  await logIn(app)
  await layout.alarmBadge.waitFor()
  await layout.muteButton.waitFor()
  await layout.goTo('History')

  return { layout, heard, inTime: pollsOf(app) }
}

/** Enters the dashboard of a site that may have no alarms yet. */
async function watchDashboard(app: App) {
  const { page } = app
  const heard = await listenForSounds(page)
  await page.clock.install()
  await enter(app)
  const tile = dashboardOf(page).tile('alarms')
  // A page may only play sounds once the user has touched it.
  await tile.title.click()
  return { layout: mainLayout(page), tile, heard, inTime: pollsOf(app) }
}

/** Lets the polls come round until the expectation holds. */
function pollsOf({ page }: App) {
  return <Value>(read: () => Value) =>
    expect.poll(
      async () => {
        await page.clock.fastForward(6_000)
        return read()
      },
      { interval: 200, timeout: 20_000 },
    )
}

test('the badge follows the site, also after a poll has failed', async ({ prepareApp }) => {
  const app = await prepareApp()
  const [main, annex] = app.site.units
  const { layout, inTime } = await watchAlarms(app)
  const badge = () => layout.alarmBadge.allInnerTexts()
  expect(await badge()).toEqual(['2'])

  main.trouble('http-500', { times: Infinity })
  const sent = main.log.length
  await inTime(() => main.log.length).toBeGreaterThan(sent + 6)
  expect(await badge()).toEqual(['2'])

  main.recover()
  main.clearAlarm(1043)
  annex?.clearAlarm(2001)
  await inTime(badge).toEqual(['0'])
  await inTime(() => layout.alarmWarning.count()).toBe(0)
  main.clearAlarm(1042)
  await inTime(badge).toEqual([])
  annex?.raiseAlarm({ name: 'Power failure' })
  await inTime(badge).toEqual(['1'])
  // Each new number is read out, with the name of what it counts.
  const told = await layout.header.getByRole('status').ariaSnapshot()
  expect(told).toMatch(/Active alarms.*1/s)
})

test('the sound repeats, is muted across pages, and returns by itself', async ({ prepareApp }) => {
  const app = await prepareApp()
  const { page } = app
  const { layout, heard, inTime } = await watchAlarms(app)
  await inTime(() => heard.count).toBeGreaterThan(1)

  await layout.muteButton.click()
  await layout.goTo('Schedules')
  await layout.goTo('Reports')
  const before = heard.count
  await page.clock.fastForward(15 * MINUTE)
  await layout.goTo('History')
  expect(await layout.muteButton.isVisible()).toBe(false)
  expect(await alarmPreferences(page).stored()).toMatchObject([{ muteAlarm: 'true' }])
  expect(heard.count).toBe(before)

  await page.clock.fastForward(5 * MINUTE)
  await layout.muteButton.waitFor()
  await inTime(() => heard.count).toBeGreaterThan(before + 1)
})

test('a login starts unmuted, also after a muted window that was merely closed', async ({
  openApp,
}) => {
  const app = await openApp()
  const { page } = app
  await submitLogin(app, { user: { user: 'Supervisor', password: 'wrong' } })
  await loginPage(page).error.waitFor()
  expect(await page.evaluate('localStorage.alarmPref')).toBeUndefined()
  await logIn(app)
  await mainLayout(page).muteButton.click()
  expect(await alarmPreferences(page).stored()).toMatchObject([{ muteAlarm: 'true' }])

  const next = await page.context().newPage()
  await page.close()
  await next.goto(app.url)
  await logIn({ ...app, page: next })
  await mainLayout(next).muteButton.waitFor()
})

const load = (route: Route) => route.continue()
const fail = (route: Route) => route.abort()
const hang = () => {}
test.for<{ when: string; answers: [(route: Route) => unknown, (route: Route) => unknown] }>([
  // As for a page that is hidden from then on.
  { when: 'only until the login', answers: [load, fail] },
  { when: 'only after the login', answers: [fail, load] },
  { when: 'only after a hung request', answers: [hang, load] },
])(
  'the sound is heard when its file can be loaded $when',
  async ({ answers }, { prepareApp, allowErrors }) => {
    const app = await prepareApp({ site: twoUnitSite({ alarms: [] }, { alarms: [] }) })
    allowErrors(/\.mp3/)
    const heard = await listenForSounds(app.page)
    let [answer] = answers
    await app.page.route('**/*.mp3', (route) => answer(route))
    await app.page.clock.install()
    await app.page.goto(app.url)
    await logIn(app)
    await mainLayout(app.page).header.waitFor()

    answer = answers[1]
    app.site.units[0].raiseAlarm({ name: 'Power failure' })
    await pollsOf(app)(() => heard.count).toBeGreaterThan(1)
  },
)

test('a unit that dies hides neither the alarms of the other nor a lost session', async ({
  prepareApp,
}) => {
  const app = await prepareApp()
  const [main, annex] = app.site.units
  const { layout, heard, inTime } = await watchAlarms(app)
  annex.restart(Infinity)
  const before = heard.count
  await inTime(() => heard.count).toBeGreaterThan(before + 2)

  // The dead unit's own alarm stays counted: nothing says that it has ended.
  main.raiseAlarm({ name: 'Power failure' })
  await inTime(() => layout.alarmBadge.innerText()).toBe('3')
  expect(await layout.alarmWarning.getAttribute('aria-label')).toContain('Unit 1: Annex')

  main.trouble({ error: XmlErrorCode.INVALID_USER_REQUEST }, ALARM_SUMMARIES)
  await inTime(layout.route).toBe('/login')
})

test('a unit that gives no details does not silence the other', async ({ prepareApp }) => {
  const app = await prepareApp({ site: twoUnitSite({ alarms: [] }) })
  const [main, annex] = app.site.units
  annex.trouble('http-500', { action: 'alarm_detail_group', times: Infinity })
  const { layout, tile, heard, inTime } = await watchDashboard(app)

  main.raiseAlarm({ name: 'Power failure' })
  await inTime(() => heard.count).toBeGreaterThan(0)
  await tile.row('Power failure').waitFor()
  await tile.staleWarning.getByText('Unit 1: Annex').waitFor()

  // Its alarms are counted, but without their details none of them sounds.
  await layout.goTo('History')
  expect(await layout.alarmBadge.innerText()).toBe('2')
  expect(await layout.alarmWarning.getAttribute('aria-label')).toContain('Unit 1: Annex')
  annex.recover()
  await inTime(() => layout.alarmWarning.count()).toBe(0)
})

test('a unit that was away at login does not pass for a quiet one', async ({ prepareApp }) => {
  const app = await prepareApp({ site: twoUnitSite({ alarms: [] }) })
  app.site.units[1].restart(Infinity)
  const { layout, tile } = await watchDashboard(app)

  await tile.box.getByText('Unit 1: Annex could not be read').waitFor()
  expect(await tile.placeholder.textContent()).toBe('Loading failed')
  expect(await layout.alarmWarning.getAttribute('aria-label')).toContain('Unit 1: Annex')
})

test.for([
  { trouble: 'away', action: undefined },
  { trouble: 'failing its login', action: 'getauth' },
  { trouble: 'failing to say how to log in', action: 'metadata.json' },
])('a unit that was $trouble joins when it is back', async ({ action }, { prepareApp }) => {
  const app = await prepareApp({
    site: twoUnitSite({ alarms: [], security: 'enforcing' }, { security: 'enforcing' }),
  })
  const [, annex] = app.site.units
  annex.trouble('http-500', { action, times: Infinity })
  if (!action) annex.restart(Infinity)
  const { layout, tile, heard } = await watchDashboard(app)
  await layout.alarmWarning.waitFor()

  annex.recover()
  await app.page.clock.fastForward(21_000)

  await tile.row('Ice cream').waitFor()
  await layout.alarmWarning.waitFor({ state: 'detached' })
  await expect.poll(() => heard.count).toBeGreaterThan(0)
})

test('a hung unit does not delay the alarm of the other', async ({ prepareApp }) => {
  const app = await prepareApp({ site: twoUnitSite({ alarms: [] }, { alarms: [] }) })
  const [main, annex] = app.site.units
  const { layout, tile, heard } = await watchDashboard(app)
  await tile.placeholder.getByText('No alarms').waitFor()

  annex.trouble('no-answer', ALARM_SUMMARIES)
  main.log.length = 0
  await app.page.clock.fastForward(18_500)
  await expect.poll(() => main.commands('alarm_summary').length).toBeGreaterThan(1)
  main.raiseAlarm({ name: 'Power failure' })
  for (let second = 0; second < 25; second++) await app.page.clock.fastForward(1000)

  // A poll that waited for the hung unit would take 45 s more.
  await Promise.all([tile.row('Power failure').waitFor(), layout.alarmBadge.waitFor()])
  await expect.poll(() => heard.count).toBeGreaterThan(0)
})

test('the alarm of a unit that falls silent sounds on, and stays listed', async ({
  prepareApp,
}) => {
  const app = await prepareApp({ site: twoUnitSite({ alarms: [] }) })
  const [, annex] = app.site.units
  const { layout, tile, heard, inTime } = await watchDashboard(app)
  await tile.row('Ice cream').waitFor()

  annex.trouble('no-answer', ALARM_SUMMARIES)
  await inTime(() => tile.staleWarning.allInnerTexts()).toEqual([expect.stringMatching(/Annex/)])
  await layout.goTo('History')
  const before = heard.count
  await inTime(() => heard.count).toBeGreaterThan(before + 2)
  await layout.homeButton.click()
  await tile.row('Ice cream').waitFor()

  annex.recover()
  annex.clearAlarm(2001)
  await inTime(() => tile.placeholder.allInnerTexts()).toEqual(['No alarms or events'])
  await layout.muteButton.waitFor({ state: 'hidden' })
})

test('the preferences take effect at once and outlast the login', async ({ openApp }) => {
  const app = await openApp()
  const { muteButton, alarmBadge, logOut } = mainLayout(app.page)
  const preferences = alarmPreferences(app.page)
  await logIn(app)
  await muteButton.waitFor()
  await alarmBadge.getByText('2').waitFor()

  await preferences.open()
  await preferences.flip(3)
  // The count is not read under a dialog, and stays as it was.
  expect(await alarmBadge.innerText()).toBe('2')
  await preferences.flip(1)
  await muteButton.waitFor({ state: 'hidden' })
  await preferences.flip(1)
  await muteButton.waitFor()
  await preferences.switchSound('No')
  await muteButton.waitFor({ state: 'hidden' })
  expect(await preferences.stored()).toEqual([
    {
      ip: app.site.units[0].host,
      alarmSoundEnable: { value: '0', label: 'No' },
      actionCodes: '251',
    },
  ])

  await preferences.close()
  await logOut()
  expect(await preferences.stored()).toMatchObject([{ muteAlarm: 'false' }])
  await logIn(app)
  await preferences.open()
  expect(await preferences.actionSwitch(3).isChecked()).toBe(false)
  expect(await preferences.actionSwitch(4).isDisabled()).toBe(true)
})

test("two windows choose the sound's action numbers side by side", async ({ enterApp }) => {
  const app = await enterApp()
  const other = await app.page.context().newPage()
  await enter({ ...app, page: other })
  const windows = [app.page, other].map(alarmPreferences)
  for (const preferences of windows) await preferences.open()
  for (const [place, preferences] of windows.entries()) await preferences.flip(place + 1)

  expect(await windows[0]?.stored()).toMatchObject([{ actionCodes: '252' }])
  expect(await windows[1]?.actionSwitch(1).isChecked()).toBe(false)
})

test('polls that bring the same alarms draw nothing', async ({ prepareApp }) => {
  const app = await prepareApp()
  const { page } = app
  // React reports each drawing to the developer tools, in a production build too.
  await page.addInitScript(`{
    window.drawings = 0
    window.__REACT_DEVTOOLS_GLOBAL_HOOK__ = {
      supportsFiber: true,
      inject: () => 1,
      onCommitFiberRoot: () => drawings++,
    }
  }`)
  const { heard, inTime } = await watchAlarms(app)
  await inTime(() => heard.count).toBeGreaterThan(0)
  const [drawings, sounds] = [await page.evaluate<number>('drawings'), heard.count]
  expect(drawings).toBeGreaterThan(0)

  await inTime(() => heard.count).toBeGreaterThan(sounds + 3)
  expect(await page.evaluate('drawings')).toBe(drawings)
})

test('who comes by a link, and so without a press, is told that the alarm is silent', async ({
  prepareApp,
}) => {
  const app = await prepareApp()
  const { page, site, url } = app
  const heard = await listenForSounds(page)
  const inTime = pollsOf(app)
  const notice = page.getByText(en.t5346)
  await page.clock.install()
  await page.goto(`${url}#/${site.proxyQuery}`)
  await inTime(() => notice.count()).toBe(1)

  site.expireProxyToken()
  await inTime(() => loginPage(page).form.count()).toBe(1)
  await inTime(() => notice.count()).toBe(0)

  site.renewProxyToken()
  await page.goto(`${url}#/${site.proxyQuery}`)
  await inTime(() => notice.count()).toBe(1)
  expect(heard.count).toBe(0)
  await dashboardOf(page).tile('alarms').title.click()
  await inTime(() => notice.count()).toBe(0)
  await inTime(() => heard.count).toBeGreaterThan(0)
})
