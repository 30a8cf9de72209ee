import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { storedIdOf } from '../simulator/graphics/storedViews'
import { threeUnitSite, twoUnitSite } from '../simulator/sites/smallSites'
import { stillSupermarket } from '../simulator/sites/supermarket'
import { buildPackage } from '../simulator/updates/packages'
import { deferred } from '../testing/deferred'
import { editRoute, graphicEditor } from './pages/graphicEditor'
import { logIn, loginPage } from './pages/loginPage'
import { mainLayout } from './pages/mainLayout'
import { systemPage, updateWizard } from './pages/system'
import { test } from './support/fixtures'
import { passTimeUntil } from './support/passTime'

const askingSite = () => twoUnitSite({}, { asksForSecurityLevel: true })

test.for(['enforcing', 'compatible'])(
  'the choice "%s" reaches every unit and ends the session',
  async (choice, { openApp }) => {
    const app = await openApp({ site: askingSite() })
    await logIn(app)

    await app.page.getByTestId(`security-select-${choice}-button`).click()
    await loginPage(app.page).form.waitFor()

    for (const unit of app.site.units) {
      expect(unit.record.security).toBe(choice)
      expect(unit.commands('write_list').map(({ attributes }) => attributes.user)).toEqual([
        undefined,
        undefined,
      ])
    }
    await logIn(app)
    await app.page.getByTestId('appLayout-header').waitFor()
  },
)

const asking = { asksForSecurityLevel: true }

test.for([
  { name: 'over HTTP', site: { ...askingSite(), protocol: 'http:' as const }, annex: 'compatible' },
  {
    name: 'with compatible units',
    site: twoUnitSite({ security: 'compatible' }, { ...asking, security: 'compatible' }),
    annex: 'compatible',
  },
  {
    name: 'beside a unit that refuses the user',
    site: twoUnitSite(asking, { ...asking, users: [] }),
    annex: 'migration',
  },
])('without a token, $name, the choice lets the user in', async ({ site, annex }, { openApp }) => {
  const app = await openApp({ site })
  await logIn(app)

  await app.page.getByTestId('security-select-compatible-button').click()
  await loginPage(app.page).form.waitFor()

  expect(app.site.units.map(({ record }) => record.security)).toEqual(['compatible', annex])
  await logIn(app)
  await app.page.getByTestId('appLayout-header').waitFor()
})

test('a unit that is late with its metadata holds nobody up, and still asks', async ({
  openApp,
}) => {
  const app = await openApp({ site: twoUnitSite(asking) })
  const { promise: until, resolve: answer } = deferred()
  // The login gives up on the first request.
  app.site.units[0].trouble({ until }, { action: 'metadata.json', times: 2 })
  await logIn(app)
  await app.page.getByTestId('appLayout-header').waitFor()
  answer()
  await app.page.getByTestId('security-select-compatible-button').waitFor()
})

test('a unit that joins late takes no unsaved edit away by its question', async ({ openApp }) => {
  const site = stillSupermarket()
  Object.assign(site.units[1] ?? {}, asking)
  const app = await openApp({ site, settings: { SCADA_STORAGE: 'xml' } })
  const { page, url } = app
  const [, annex] = app.site.units
  const editor = graphicEditor(page)
  annex.restart(Infinity)
  await page.clock.install()
  await logIn(app)
  await page.goto(`${url}#${editRoute(storedIdOf('Sales floor'))}`)
  await editor.remove(editor.label(/Freezer room door/))

  annex.recover()
  await page.clock.fastForward(21_000)
  await mainLayout(page).alarmWarning.waitFor({ state: 'detached' })
  await page.evaluate(() => location.assign('#/'))
  await editor.leaveQuestion.getByRole('button', { name: en.t4131 }).click()
  await page.getByTestId('security-select-compatible-button').waitFor()
})

test('nor does it break off an update, or hide how that has ended', async ({ openApp }) => {
  const app = await openApp({ site: threeUnitSite({}, {}, asking) })
  const { page, site } = app
  const [, annex, bakery] = site.units
  const wizard = updateWizard(page)
  bakery?.restart(Infinity)
  await page.clock.install()
  await logIn(app)
  await mainLayout(page).goTo(en.t2261)
  await systemPage(page).tile(en.t2260).click()
  await wizard.tick(1)
  const release = annex?.hold({ action: 'load_file' })
  await wizard.fromComputer(buildPackage({ kind: 'spk' }))
  await wizard.row(1).getByText(en.t3010).waitFor()

  bakery?.recover()
  await page.clock.fastForward(21_000)
  await mainLayout(page).alarmWarning.waitFor({ state: 'detached' })
  release?.()
  await passTimeUntil(app, wizard.button(en.t430))
  // The page hears of its new session, and that it counts other devices.
  Object.assign(bakery?.record ?? {}, { fields: { hvac: '7' } })
  bakery?.restart(0)
  const known = bakery?.commands('read_units').length ?? 0
  await page.clock.fastForward(21_000)
  await expect.poll(() => bakery?.commands('read_units').length).toBeGreaterThan(known)
  await wizard.button(en.t430).waitFor()

  await page.goBack()
  await page.getByTestId('security-select-compatible-button').waitFor()
  expect(await wizard.dialog.count()).toBe(0)
})

test('the choice reaches a slow unit after a fast one has ended its session', async ({
  openApp,
}) => {
  const app = await openApp({ site: askingSite() })
  const [main, annex] = app.site.units
  await app.page.clock.install()
  await logIn(app)
  const answer = annex.hold({ action: 'read_list' })
  await app.page.getByTestId('security-select-enforcing-button').click()

  await expect.poll(() => main.record.security).toBe('enforcing')
  const refused = () => main.log.filter(({ error }) => error === '100')
  const pollAlarms = () => app.page.clock.fastForward(20_000).then(refused)
  await expect.poll(pollAlarms, { interval: 500 }).not.toEqual([])
  answer()
  await loginPage(app.page).form.waitFor()
  expect(annex.record.security).toBe('enforcing')
})

test('a unit that fails is reported, and the choice can be made again', async ({ openApp }) => {
  const app = await openApp({ site: askingSite() })
  const [, annex] = app.site.units
  const strict = app.page.getByTestId('security-select-enforcing-button')
  const notice = app.page.getByTestId('security-compliance-notification')
  await logIn(app)

  annex.trouble({ reply: '<resp error="0"><items/></resp>' }, { action: 'read_list', times: 1 })
  await strict.click()
  await notice.getByText(en.t4015).waitFor()
  expect(annex.commands('write_list')).toEqual([])

  await app.page.clock.install()
  annex.trouble('no-answer', { action: 'write_list', times: 1 })
  await strict.click()
  await expect.poll(() => annex.commands('write_list')).toHaveLength(1)
  await app.page.clock.fastForward(60_000)
  await notice.getByText(`${annex.baseUrl}: ${en.t2259}`).waitFor()

  await strict.click()
  await loginPage(app.page).form.waitFor()
  expect(annex.record.security).toBe('enforcing')

  await app.page.evaluate(() => location.assign('#/security-compliance'))
  await app.page.waitForURL(/#\/login$/)
})
