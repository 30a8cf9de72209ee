import { expect, it, onTestFinished, vi } from 'vitest'
import type { UnitRecord } from '../../../simulator/records'
import { siteForTest } from '../../../simulator/siteForTest'
import {
  olderSite,
  oneUnitSite,
  threeUnitSite,
  twoUnitSite,
} from '../../../simulator/sites/smallSites'
import { USERS } from '../../../simulator/sites/users'
import {
  holdBack,
  openPage,
  slowLine,
  summarise,
  untilReceived,
  withSilence,
} from '../../../testing/openPage'
import { needsKeepAlive } from '../session/keepAlive'
import { getMetadataMap, listSecurityModeUnits } from '../wire/metadata'
import { getSessionTokens } from '../wire/tokens'
import { getInitialUnit } from './storedUnits'
import { getUnitUrl } from './unitUrls'

vi.setConfig({ testTimeout: 20_000 })

it('keeps list order, whichever sub-units are slow, refusing, expired or dead', async () => {
  const record = oneUnitSite()
  const security = 'migration'
  record.units.push(
    { name: 'Slow', security },
    { name: 'Refusing', security, users: [] },
    { name: 'Dead', security },
    { name: 'Expired', security, users: [{ ...USERS.supervisor, expired: true }] },
    { name: 'Unset', security, network: { ip: '0' } },
    { name: 'Older' },
  )
  const [main, slow, refusing, dead, expired, , older] = (await siteForTest(record)).units
  slow.trouble({ delay: 100 }, { times: Number.POSITIVE_INFINITY })
  dead?.restart(Number.POSITIVE_INFINITY)
  expired?.trouble('http-500', { action: 'read_units' })
  const page = openPage()
  await page.enter(main)

  expect(page.unitNames()).toEqual(['Main', 'Slow', 'Older'])
  expect(page.units.getState()).toMatchObject({
    loadError: null,
    unauthorizedNetworks: [{ name: 'Refusing' }],
    unitInfo: { invalidUnitNetworks: [{ name: 'Unset' }] },
    failedNetworks: [
      { index: 1, network: { name: 'Refusing' }, error: { code: 15 } },
      { index: 2, network: { name: 'Dead' } },
      { index: 3, network: { name: 'Expired' } },
    ],
  })
  expect(page.notices.map(({ key, values }) => [key, values.unit])).toEqual([
    ['t3658', refusing?.baseUrl],
    ['t3657', expired?.baseUrl],
    ['t3659', refusing?.baseUrl],
  ])
  expect(older?.commands('getauth')).toEqual([])
})

it('reads a sub-unit whose login failed, and does not ask it again on a reload', async () => {
  const [main, annex] = (await siteForTest(twoUnitSite())).units
  annex.trouble('http-500', { action: 'getauth' })
  const page = openPage()
  await page.enter(main)
  await page.load()
  expect(page.unitNames()).toEqual(['Main', 'Annex'])
  expect(page.notices).toMatchObject([
    { values: { unit: annex.baseUrl }, error: { message: 'Internal Server Error' } },
    { key: 't3659' },
  ])
  expect(annex.commands('getauth')).toHaveLength(1)
})

it('says of a sub-unit why it cannot be sent a name that the login unit takes', async () => {
  const lukasz = { ...USERS.supervisor, user: 'Łukasz' }
  const site = twoUnitSite({ security: undefined }, { security: 'migration' })
  const [main, annex] = (await siteForTest({ ...site, users: [lukasz] })).units
  const page = openPage()
  await page.enter(main, lukasz)
  expect(page.unitNames()).toEqual(['Main'])
  expect(page.notices).toMatchObject([
    { key: 't4099', values: { unit: annex.baseUrl }, error: { message: 't5344' } },
  ])
})

it.each([
  { action: 'getauth', isReread: false, limit: 10 },
  { action: 'read_units', isReread: false, limit: 10 },
  { action: 'getauth', isReread: true, limit: 60 },
  { action: 'read_units', isReread: true, limit: 60 },
])(
  'fails a sub-unit that is silent on $action after $limit s, reread: $isReread',
  async ({ action, isReread, limit }) => {
    const [main, annex] = (await siteForTest(twoUnitSite())).units
    const page = openPage()
    await page.logIn(main)
    await withSilence(annex, action, () => page.load(isReread))
    expect(page.unitNames()).toEqual(['Main'])
    expect(page.units.getState().failedNetworks).toMatchObject([
      { error: { message: `No answer within ${limit} s` } },
    ])
  },
)

it('takes a strict sub-unit in at a re-read, however slow its metadata comes', async () => {
  const [main, annex] = (await siteForTest(twoUnitSite({}, { security: 'enforcing' }))).units
  annex.trouble({ delay: 400 }, { action: 'metadata.json', times: Number.POSITIVE_INFINITY })
  slowLine()
  const page = openPage()
  await page.enter(main)
  expect(page.unitNames()).toEqual(['Main'])
  await page.load(true)
  expect(page.unitNames()).toEqual(['Main', 'Annex'])
})

it("takes the login unit's metadata in when it comes too late for the login", async () => {
  const network = { ip: '10.0.0.5', port: '443' }
  const site = await siteForTest(oneUnitSite({ security: 'migration', network }))
  const [main] = site.units
  main.trouble({ delay: 500 }, { action: 'metadata.json', times: Number.POSITIVE_INFINITY })
  slowLine()
  const page = openPage(site.proxy)
  await page.enter(main, { address: '10.0.0.5', user: '', password: '' })
  // Without it the user's work would not keep the session open, nor reach the security level.
  expect(needsKeepAlive('https://10.0.0.5/xml.cgi')).toBe(true)
  expect(listSecurityModeUnits()).toEqual(['https://10.0.0.5:443'])
})

it('asks a login unit that has no metadata for it at the first load, and not at a re-read', async () => {
  const [main] = (await siteForTest(olderSite())).units
  const page = openPage()
  await page.logIn(main)
  const fetchSpy = vi.spyOn(globalThis, 'fetch')
  onTestFinished(() => fetchSpy.mockRestore())
  for (const isReread of [false, true, true]) await page.load(isReread)
  const asked = fetchSpy.mock.calls.filter(([url]) => `${url}`.endsWith('metadata.json'))
  expect(asked).toHaveLength(1)
})

it.each<UnitRecord['listsItself']>([false, { ip: '0' }, { port: '' }, { ip: '127.0.0.2' }])(
  'reaches a sub-unit where it answered, also when it lists itself as %j',
  async (listsItself) => {
    const { units } = await siteForTest(threeUnitSite({}, { listsItself }))
    const page = openPage()
    await page.enter(units[0])
    const urls = page.units.getState().units.map((unit) => getUnitUrl(units[0].url, unit))
    expect(urls).toEqual(units.map(({ url }) => url))
  },
)

it('fails a unit for which another one answers, also when it was read before', async () => {
  const [main, annex, bakery] = (await siteForTest(threeUnitSite())).units
  const page = openPage()
  await page.enter(main)
  expect(page.unitNames()).toEqual(['Main', 'Annex', 'Bakery'])

  // The table stays as it is, as when two units have been given one IP address.
  annex.trouble({ reply: '<resp error="0" unit_addr="02"/>' }, { action: 'read_units' })
  await page.load(true)
  expect(page.unitNames()).toEqual(['Main', 'Bakery'])
  expect(page.units.getState().failedNetworks).toMatchObject([{ network: { name: 'Annex' } }])

  // One that is only silent at its address is kept, but not one that has left it.
  bakery?.trouble('http-500', { action: 'read_units' })
  await page.load(true)
  expect(page.unitNames()).toEqual(['Main', 'Annex', 'Bakery'])
  await bakery?.move()
  bakery?.trouble('http-500', { action: 'read_units' })
  await page.load(true)
  expect(page.unitNames()).toEqual(['Main', 'Annex'])
})

it('sends nothing to the address that a unit has outside the store, and leaves it as told', async () => {
  const internet = { ip: 'localhost' }
  const [main, annex] = (await siteForTest(twoUnitSite({}, { internet }))).units
  const page = openPage()
  await page.enter(main)
  expect(summarise(annex)).toEqual(['getauth Basic user password', 'read_units token'])
  expect(page.units.getState().units[1]?.unit_internet).toMatchObject([{}, internet])
})

it('takes units that write their numbers otherwise than the table', async () => {
  const writing = (unit_addr: string) => ({ fields: { unit_addr } })
  const [main, annex] = (await siteForTest(twoUnitSite(writing('00'), writing('01')))).units
  const page = openPage()
  await page.enter(main)
  expect(page.unitNames()).toEqual(['Main', 'Annex'])

  // Known by the table, it is also kept while it is silent.
  annex.trouble('http-500', { action: 'read_units' })
  await page.load(true)
  expect(page.unitNames()).toEqual(['Main', 'Annex'])
  expect(main.commands('read_units')).toHaveLength(2)
})

it.each(['empty-body', { reply: '<resp error="0" unit_addr="0"/>' }] as const)(
  'keeps the site it has when the login unit answers %j',
  async (trouble) => {
    const [main] = (await siteForTest(oneUnitSite())).units
    const page = openPage()
    await page.enter(main)
    main.trouble(trouble)
    await page.load()
    expect(page.units.getState()).toMatchObject({ loadState: 'done', loadError: expect.any(Error) })
    expect(page.unitNames()).toEqual(['Main'])
  },
)

it.each([
  [0, 'read_units'],
  [1, 'getauth'],
  [1, 'read_units'],
] as const)(
  'does nothing more after a logout while unit %i was slow on %s',
  async (address, action) => {
    const { units } = await siteForTest(twoUnitSite())
    const release = holdBack(units[address], action)
    const page = openPage()
    await page.logIn(units[0])
    const load = page.load()
    await untilReceived(units[address], action)

    await page.logOut()
    const sentSoFar = units.map(summarise)
    release()
    await load
    expect(units.map(summarise)).toEqual(sentSoFar)
    expect([getSessionTokens(), getMetadataMap(), getInitialUnit()]).toEqual([{}, {}, null])
    expect(page.units.getState()).toMatchObject({ loadState: 'pending', units: [] })
  },
)
