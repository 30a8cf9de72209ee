import { expect, it, onTestFinished, vi } from 'vitest'
import { siteForTest } from '../../../simulator/siteForTest'
import { twoUnitSite } from '../../../simulator/sites/smallSites'
import { openPage } from '../../../testing/openPage'
import { ackUnitAlarm } from '../alarms/alarms'
import { setProxyConfig } from '../wire/proxy'
import { isSessionLost } from '../wire/xmlError'
import { answersKnock } from './absentUnits'
import { watchSite } from './siteWatch'
import { readUnits } from './unitRecord'

const PROXIED = { user: '', password: '' }

/** A user has come in by a link of the cloud proxy, whose token can expire. */
async function enterByLink() {
  const site = await siteForTest(twoUnitSite({ security: 'enforcing' }))
  const [main, annex] = site.units
  const page = openPage(site.proxy)
  const user = await page.enter(main, PROXIED)
  const [, annexUnit = expect.unreachable()] = page.units.getState().units
  const expiredToken = vi.fn()
  onTestFinished(watchSite({ renewed() {}, otherStore() {}, expiredToken }))
  return {
    site,
    page,
    main,
    expiredToken,
    readMain: () => readUnits(main.url, user, undefined, true),
    readAnnex: () => readUnits(annex.url, user),
    acknowledge: () => ackUnitAlarm(main.url, annexUnit, { ref: '2001' }, user),
    knock: () => answersKnock(annex.url),
  }
}

it.each([
  ['readMain', true],
  ['readAnnex', false],
  ['acknowledge', false],
] as const)(
  '%s fails like any command that no unit has answered, and tells of the token: %s',
  async (name, isTold) => {
    const { site, expiredToken, [name]: command } = await enterByLink()
    site.expireProxyToken()
    for (const unit of site.units) unit.log.length = 0

    await expect(command()).rejects.toSatisfy((error) => !isSessionLost(error))
    expect(expiredToken).toHaveBeenCalledTimes(Number(isTold))
    expect(site.units.flatMap(({ log }) => log)).toEqual([])
  },
)

it('is told once for a login, whatever was under way and whatever its end still sends', async () => {
  const { site, page, expiredToken, ...commands } = await enterByLink()
  const { readMain, readAnnex, acknowledge, knock } = commands
  let loggedOut: Promise<void> | undefined
  expiredToken.mockImplementation(() => {
    loggedOut = page.logOut()
  })
  site.expireProxyToken()

  await Promise.allSettled([readMain, readAnnex, acknowledge, knock].map((send) => send()))
  await loggedOut
  expect(expiredToken).toHaveBeenCalledOnce()
})

it.each<[string, (given: Awaited<ReturnType<typeof enterByLink>>) => Promise<unknown>]>([
  [
    'the refusal of a unit',
    ({ main, readMain }) => {
      main.trouble('http-401', { action: 'read_units' })
      return readMain()
    },
  ],
  [
    "another machine at a sub-unit's address",
    ({ site, readAnnex }) => {
      site.units[1].trouble('foreign-401', { action: 'read_units' })
      return readAnnex()
    },
  ],
  [
    'a user who may not reach the unit',
    ({ site, readMain }) => {
      setProxyConfig({ ...site.proxy, token: "another company's" })
      return readMain()
    },
  ],
  [
    'the answer to a former login',
    ({ site, page, readMain }) => {
      site.expireProxyToken()
      const read = readMain()
      void page.logOut()
      return read
    },
  ],
  [
    'a login that is refused',
    async ({ site, page, main }) => {
      site.expireProxyToken()
      await page.logIn(main, PROXIED)
      throw page.auth.getState().loginError
    },
  ],
])('%s tells of no expired token', async (_, fail) => {
  const given = await enterByLink()
  await expect(fail(given)).rejects.toBeTruthy()
  expect(given.expiredToken).not.toHaveBeenCalled()
})
