import { describe, expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { SessionKey } from '@/unit/wire/sessionEntries'
import {
  olderSite,
  oneUnitSite,
  threeUnitSite,
  twoUnitSite,
} from '../../simulator/sites/smallSites'
import { USERS } from '../../simulator/sites/users'
import { configurationPage } from '../pages/configuration'
import { configurationList } from '../pages/configurationList'
import { aboutPage, siteInformation } from '../pages/information'
import { systemPage } from '../pages/system'
import { enter } from '../support/enter'
import { test } from '../support/fixtures'

const VERSION = 'Current SW version'
const PHONE = { viewport: { width: 390, height: 800 } }

describe('site information', () => {
  test('tells a loaded, a dead and a misconfigured unit apart', async ({ enterApp }) => {
    const { page, site } = await enterApp('/info/site', {
      site: threeUnitSite({}, {}, { network: { ip: '0' } }),
      async prepare({ page, site }) {
        site.units[1]?.restart(Infinity)
        await page.clock.install()
      },
    })
    const panel = siteInformation(page)
    const [main, annex, bakery] = [
      panel.section('Unit 0: Main'),
      panel.section('Unit 1: Annex'),
      panel.section('Unit 2: Bakery'),
    ]

    await expect.poll(main.status).toBe('success: Online')
    expect(await main.values()).toEqual({
      [VERSION]: '4.1.2',
      'Operating system version': '5.3',
      'Unit name': 'Main',
      Model: 'RZ-HM60A',
      'Model name': 'RZ-HM60A',
      'MAC address': '00:00:5E:00:53:01',
      'Internal IP address': '127.0.0.1',
      'Internal port': new URL(site.units[0].url).port,
      'External IP address': '-',
      'External port': '-',
    })
    expect(await panel.connected.values()).toEqual({
      'Store name': 'Store 7',
      'MAC address': '00:00:5E:00:53:01',
      'IP address': '127.0.0.1',
    })
    expect(await page.getByRole('img', { name: en.t3311 }).count()).toBe(0)

    const address = site.units[1]?.baseUrl
    expect(await annex.status()).toBe(`error: Offline - ${en.t3324} ${address}, ${en.t3325}`)
    expect(await annex.root.getByRole('link').getAttribute('href')).toBe(address)
    expect(await bakery.status()).toBe('warning: Warning')
    expect(await bakery.values()).toMatchObject({ [VERSION]: 'N/A', 'Internal IP address': '0' })

    site.units[1]?.recover()
    await page.clock.fastForward(30_000)
    await expect.poll(annex.status).toBe('success: Online')
  })

  test('says of each unit that is not loaded what has answered for it', async ({ enterApp }) => {
    const site = oneUnitSite()
    const security = 'enforcing'
    site.units.push(
      { name: 'Moved', security },
      { name: 'Strict', security, users: [] },
      { name: 'Broken', security },
      { name: 'Dead', security },
    )
    const { page } = await enterApp('/info/site', {
      site,
      prepare({ site: { units } }) {
        const [main, moved, , broken, dead] = units
        Object.assign(moved?.record ?? {}, { network: { port: String(main.port) } })
        broken?.trouble('http-500', { action: 'read_units', times: Infinity })
        dead?.restart(Infinity)
      },
    })
    const answers = {
      Moved: en.t4322.replace('{{unit}}', 'Unit 0: Main'),
      Strict: en.t2015,
      Broken: en.t2259,
    }
    const { section } = siteInformation(page)
    for (const [name, answer] of Object.entries(answers))
      await expect.poll(section(name).status).toBe(`error: ${answer}`)
    expect(await section('Dead').status()).toContain(en.t3324)

    await page.goto('#/system')
    const { card } = systemPage(page)
    for (const [name, answer] of Object.entries({ ...answers, Dead: en.t3474 }))
      await card(name).getByText(answer).waitFor()
  })

  test('blames no certificate for a unit that the cloud proxy does not reach', async ({
    prepareApp,
  }) => {
    const { page, site, url } = await prepareApp()
    site.units[1].trouble({ status: 502 }, { times: Infinity })
    await page.goto(`${url}#/${site.proxyQuery}`)
    await page.getByTestId('appLayout-header').waitFor()

    await page.goto('#/info/site')
    await expect.poll(siteInformation(page).section('Annex').status).toBe(`error: ${en.t2259}`)
    await page.goto('#/system')
    await systemPage(page).card('Annex').getByText(en.t2259).waitFor()
  })

  test('marks the three faults of a network, each at its rows', async ({ prepareApp }) => {
    const fields = { macAddr: '00:00:5E:00:53:99' }
    const app = await prepareApp({ site: twoUnitSite({ fields }, { fields }) })
    const [main] = app.site.units
    main.url = main.url.replace('127.0.0.1', 'localhost')
    await enter(app, '/info/site')
    const panel = siteInformation(app.page)

    expect(await panel.connected.warnedOf(en.t3297).innerText()).toBe('IP address\nlocalhost')
    for (const section of [panel.section('Main'), panel.section('Annex')]) {
      expect(await section.warnedOf(en.t3311).innerText()).toContain('MAC address')
      expect(await section.warnedOf(en.t3295).innerText()).toContain('Internal IP address')
    }
    await panel.connected.root.getByRole('img').focus()
    expect(await app.page.getByRole('tooltip').innerText()).toBe(en.t3297)
  })

  test('names the unit that is due for an update, and leads there', async ({ enterApp }) => {
    const { page } = await enterApp('/info/site', {
      site: twoUnitSite({ installationVersion: '4.2.1' }),
      prepare: ({ site }) => Object.assign(site.updateServer.latest, { spk: 'HM60A-4.2.1.spk' }),
    })
    const panel = siteInformation(page)
    const annex = panel.section('Annex')

    await expect.poll(panel.section('Main').status).toBe('success: Online')
    await expect.poll(annex.status).toBe('warning: Warning')
    expect(await annex.warnedOf('Software version 4.2.1 is available.').innerText()).toBe(
      `${VERSION} (update available)\n4.1.2`,
    )
    await page.getByRole('link', { name: en.t3115 }).click()
    await page.waitForURL(/#\/system\/software-management$/)
  })

  test('does without the update server, and says which unit could not be read', async ({
    enterApp,
  }) => {
    const { page, site } = await enterApp('/', {
      prepare: ({ site }) => site.updateServer.trouble('no-answer', { times: Infinity }),
    })
    await page.getByText('Ice cream').first().waitFor()
    site.units[1]?.trouble('http-500', { action: 'export_software_versions' })
    await page.goto('#/info/site')
    const panel = siteInformation(page)

    await expect.poll(panel.section('Annex').status).toBe(`error: ${en.t4580}`)
    await expect.poll(panel.section('Main').status).toBe('null: Online')
    expect(await panel.section('Main').values()).toMatchObject({ [VERSION]: '4.1.2' })
    expect(site.units[0].commands('export_software_versions')).toHaveLength(2)
    await expect.poll(panel.section('Annex').status, { timeout: 30_000 }).toBe('null: Online')
  }, 60_000)

  test('asks for no versions for a user without system access', async ({ enterApp }) => {
    const { page, site } = await enterApp('/info/site', { user: USERS.manager })
    const main = siteInformation(page).section('Main')

    expect(await main.warnedOf(en.t3483).innerText()).toBe(`${VERSION}\nN/A`)
    expect(await main.status()).toBe('warning: Warning')
    expect(site.units[0].commands('export_software_versions')).toEqual([])
  })

  test('of an older site has no versions, and calls only a loaded unit online', async ({
    enterApp,
  }) => {
    const record = olderSite()
    record.units.push({ name: 'Annex', software: 'G08.095.012', network: { ip: '0' } })
    const { page, site } = await enterApp('/info/site', { site: record })
    const panel = siteInformation(page)

    expect(await panel.section('Main').status()).toBe('success: Online')
    expect(await panel.section('Main').values()).not.toHaveProperty([VERSION])
    expect(await panel.section('Annex').status()).toBe('warning: Warning')
    expect(site.units[0].commands('export_software_versions')).toEqual([])
  })

  test.for([
    ['attributes', { 'Unit name': 'Main', Model: 'RZ-HM60A' }],
    ['twice', { 'Unit name': 'Main', Model: 'RZ-HM60A' }],
    ['missing', {}],
  ] as const)('stands fields in the form "%s"', async ([bend, expected], { enterApp }) => {
    const fields = ['unit_name', 'store_name', 'sys_model_name', 'macAddr', 'external_internet']
    const { page } = await enterApp('/info/site', {
      site: oneUnitSite(),
      prepare: ({ site }) =>
        site.units[0].trouble({ bend, fields }, { action: 'read_units', times: Infinity }),
    })
    const main = siteInformation(page).section('Unit 0')

    await expect.poll(main.values).toMatchObject({ [VERSION]: '4.1.2', ...expected })
    expect('Model' in (await main.values())).toBe(bend !== 'missing')
  })
})

test('unit information browses the menu of the selected unit', async ({ enterApp }) => {
  const { page, site } = await enterApp('/info/unit', {
    site: twoUnitSite({}, { pollingSuspended: true }),
  })
  const screen = configurationPage(page)
  const list = configurationList(page)
  const panel = siteInformation(page)

  await list.row('Main').waitFor()
  expect(page.url()).toMatch(/#\/info\/unit\/20105-0$/)
  await page.getByTestId('configuration-Item-updated-time').waitFor()
  expect(await screen.suspensionWarning.count()).toBe(0)

  await screen.open('Calculations')
  const cells = page
    .getByTestId(/^infoPage-.*-label$/)
    .first()
    .locator('> div')
  await expect.poll(() => cells.count()).toBe(3)
  const widths = await cells.evaluateAll((all) => all.map((cell) => cell.clientWidth))
  expect(Math.max(...widths) - Math.min(...widths)).toBeLessThan(2)

  await screen.open('Software')
  await screen.chooseUnit('Annex')
  await screen.suspensionWarning.waitFor()
  await expect.poll(panel.section('Annex').status).toBe('success: Online')
  expect(await panel.sections.count()).toBe(1)
  expect(JSON.stringify(site.units.map(({ log }) => log))).not.toContain('20105-2')

  const storedUnit = () =>
    page.evaluate((key) => sessionStorage.getItem(key), SessionKey.SELECTED_UNIT)
  expect(await storedUnit()).toContain('Annex')
  await page.goto('#/information')
  await expect.poll(storedUnit).toBeNull()
})

describe('About', () => {
  test('shows its three texts, and a failure in the place of one', async ({
    enterApp,
    allowErrors,
  }) => {
    allowErrors(/privacy\.json/)
    const { page } = await enterApp('/information')
    const about = aboutPage(page)

    await about.text
      .getByRole('heading', { name: /^Version \d/ })
      .first()
      .waitFor()
    expect(await about.current.innerText()).toBe(en.t3083)

    await page.route('**/privacy.json', (route) => route.fulfill({ status: 404, json: {} }))
    await about.entry(en.t3084).click()
    expect(await about.failure.innerText()).toBe(en.t3801)
    await page.unroute('**/privacy.json')

    await about.entry(en.t3085).click()
    await about.text.getByRole('cell', { name: /^react@\d/ }).waitFor()
    expect(await about.text.locator('a[href^="mailto:"], a:not([target=_blank])').count()).toBe(0)

    await about.entry(en.t3084).click()
    await about.text.getByRole('heading', { name: 'Disclaimer' }).waitFor()
  })

  test('shows a phone the list or a text, never both', async ({ enterApp }) => {
    const { page } = await enterApp('/information', { context: PHONE })
    const about = aboutPage(page)

    await about.list.waitFor()
    expect(await about.text.count()).toBe(0)
    await about.entry(en.t3085).click()
    await about.text.getByRole('table').waitFor()
    expect(await about.list.count()).toBe(0)
    expect(await about.text.evaluate((box) => box.scrollWidth - box.clientWidth)).toBe(0)
    await about.dismissButton.click()
    expect(await about.current.innerText()).toBe(en.t3085)
    await about.current.click()
    await about.text.getByRole('table').waitFor()
  })

  test('opens a text for a phone whose link names it', async ({ enterApp }) => {
    const { page } = await enterApp('/information/privacy', { context: PHONE })
    const about = aboutPage(page)
    const disclaimer = about.text.getByRole('heading', { name: 'Disclaimer' })
    await disclaimer.waitFor()
    await about.dismissButton.click()
    await about.entry(en.t3085).click()
    await about.text.getByRole('table').waitFor()

    await page.goto('#/information')
    await about.list.waitFor()
    await page.goto('#/information/privacy')
    await disclaimer.waitFor()
    await page.goBack()
    await about.list.waitFor()
  })
})
