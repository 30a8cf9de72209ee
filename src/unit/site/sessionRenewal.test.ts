import { expect, it } from 'vitest'
import { siteForTest } from '../../../simulator/siteForTest'
import { twoUnitSite } from '../../../simulator/sites/smallSites'
import { USERS } from '../../../simulator/sites/users'
import { holdBack, openPage, summarise, untilReceived } from '../../../testing/openPage'
import { ackUnitAlarm } from '../alarms/alarms'
import { readSoftwareList } from '../updates/installedSoftware'
import { XmlErrorCode } from '../wire/errorCodes'
import { getSessionTokens } from '../wire/tokens'
import { isSessionLost, isXmlError } from '../wire/xmlError'
import { renewLoginSession, withoutRenewal } from './sessionRenewal'
import { removeSelectedUnit, setSelectedUnit } from './storedUnits'
import { readUnits } from './unitRecord'

/** A site whose second unit has forgotten its session since the login. */
async function forgetfulSite({ isProxied = false } = {}) {
  const security = 'enforcing'
  const site = await siteForTest(twoUnitSite({ security }, { security, users: [USERS.supervisor] }))
  const [main, annex] = site.units
  const page = openPage(isProxied ? site.proxy : {})
  // The proxy vouches for the user.
  const user = await page.enter(main, isProxied ? { user: '', password: '' } : {})
  const annexUnit = page.units.getState().units[1] ?? expect.unreachable()
  annex.sessions.clear()
  for (const unit of site.units) unit.log.length = 0
  return {
    page,
    main,
    annex,
    annexUnit,
    read: (unit = annex) => readUnits(unit.url, user),
    readVersions: () => readSoftwareList(main.url, user),
    acknowledge: () => ackUnitAlarm(main.url, annexUnit, { ref: '2001' }, user),
  }
}

const LOGIN = 'getauth Basic user password'

it.each([
  [false, LOGIN],
  [true, 'getauth user password'],
])(
  'all reads share one login, and what comes meanwhile waits (proxy: %s)',
  async (isProxied, login) => {
    const { annex, read, acknowledge } = await forgetfulSite({ isProxied })
    const release = holdBack(annex, 'getauth')
    const reads = Promise.all([read(), read(), read()])
    await untilReceived(annex, 'getauth')
    const write = acknowledge()
    release()

    expect(await reads).toMatchObject([{ unit_name: 'Annex' }, {}, {}])
    await write
    await expect.poll(() => annex.commands('read_units')).toHaveLength(7)
    // The last one asks who has answered the login.
    expect(summarise(annex).toSorted()).toEqual([
      login,
      ...Array(7).fill('read_units token'),
      'write_alarm_ack token',
    ])
  },
)

it('never repeats a write, whose first sending may have been carried out', async () => {
  const { annex, acknowledge } = await forgetfulSite()

  await expect(acknowledge()).rejects.toThrow('t4321')
  expect(summarise(annex).slice(0, 2)).toEqual(['write_alarm_ack token', LOGIN])
  expect(annex.commands('write_alarm_ack')).toHaveLength(1)
  await acknowledge()
})

it('leaves the lost session to those whom it concerns', async () => {
  const { main, annex, annexUnit, read } = await forgetfulSite()

  main.sessions.clear()
  await expect(read(main)).rejects.toSatisfy(isSessionLost)
  await expect(withoutRenewal(annex.url, () => read())).rejects.toSatisfy(isSessionLost)
  setSelectedUnit(annexUnit)
  await expect(read()).rejects.toSatisfy(isSessionLost)
  expect([...main.commands('getauth'), ...annex.commands('getauth')]).toEqual([])

  removeSelectedUnit()
  await read()
})

it('opens a new session at the login unit, too, while an update keeps the user in', async () => {
  const { main, read, readVersions } = await forgetfulSite()

  main.sessions.clear()
  const endRenewal = renewLoginSession()
  await read(main)
  main.sessions.clear()
  expect(await readVersions()).not.toEqual([])
  endRenewal()
  main.sessions.clear()
  await expect(read(main)).rejects.toSatisfy(isSessionLost)
})

it.each([
  ['asks a unit that refuses the login only once', 'refused', 1],
  ['tries again after a login that failed', 'http-500', 2],
] as const)('%s', async (_, trouble, logins) => {
  const { annex, read } = await forgetfulSite()
  if (trouble === 'refused') Object.assign(annex.record.users?.[0] ?? {}, { password: 'new' })
  else annex.trouble(trouble, { action: 'getauth' })
  const isSilence = (error: unknown) => !isXmlError(error)

  await expect(read()).rejects.toSatisfy(isSilence)
  if (trouble === 'refused') await expect(read()).rejects.toSatisfy(isSilence)
  else await read()
  expect(annex.commands('getauth')).toHaveLength(logins)
})

it('a unit that goes on refusing does not end the login', async () => {
  const { annex, read } = await forgetfulSite()
  annex.trouble({ error: XmlErrorCode.INVALID_USER_REQUEST }, { action: 'read_units', times: 3 })
  await expect(read()).rejects.toThrow('t4320')
  expect(annex.commands('getauth')).toHaveLength(1)
})

it('sends nothing more after a logout', async () => {
  const { page, annex, read } = await forgetfulSite()
  const release = holdBack(annex, 'getauth')
  const reads = Promise.allSettled([read(), read()])
  await untilReceived(annex, 'getauth')
  await page.logOut()
  const sentSoFar = summarise(annex)
  release()

  expect((await reads).map(({ status }) => status)).toEqual(['rejected', 'rejected'])
  expect(summarise(annex)).toEqual(sentSoFar)
  expect(getSessionTokens()).toEqual({})
})
