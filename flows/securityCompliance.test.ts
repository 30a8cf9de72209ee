import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { twoUnitSite } from '../simulator/sites/smallSites'
import { deferred } from '../testing/deferred'
import { logIn, loginPage } from './pages/loginPage'
import { test } from './support/fixtures'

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
