import { describe, expect, it, onTestFinished, test, vi } from 'vitest'
import type { UnitRecord } from '../../../simulator/records'
import { siteForTest } from '../../../simulator/siteForTest'
import { twoUnitSite } from '../../../simulator/sites/smallSites'
import { openPage, withSilence } from '../../../testing/openPage'
import { takePlace } from '../../../testing/takePlace'
import { ackUnitAlarm } from '../alarms/alarms'
import { uploadFileChunks } from '../files/upload'
import { isSessionLost } from '../wire/xmlError'
import { watchSite } from './siteWatch'
import { readUnits } from './unitRecord'

const OTHER_MAC = '00:00:5E:00:53:99'
const COMPATIBLE: Partial<UnitRecord> = { security: 'compatible' }

/** A user works in a store whose login unit keeps no session. */
async function openStore(annexChanges = COMPATIBLE) {
  const own = await siteForTest(twoUnitSite(COMPATIBLE, annexChanges))
  const page = openPage()
  const user = await page.enter(own.units[0])
  const [mainUnit, annexUnit = mainUnit] = page.units.getState().units
  if (!annexUnit) throw page.units.getState().loadError
  const [main, annex] = own.units
  const { url } = main
  for (const unit of own.units) unit.log.length = 0
  return {
    page,
    main,
    read: (unit = main) => readUnits(unit.url, user),
    acknowledge: () => ackUnitAlarm(url, annexUnit, { ref: '2001' }, user),
    upload: (onNext?: () => void) =>
      uploadFileChunks(url, user, ['YWJj', 'ZGVm'], 'a.txt', 6, onNext),
    answerAs: (macAddr: string) => Object.assign(main.record, { fields: { macAddr } }),
    /** Gives the units of another store of the chain, which answer at the same addresses from then on. */
    async changeVpn() {
      const fields = { macAddr: OTHER_MAC }
      const other = await siteForTest(twoUnitSite({ ...COMPATIBLE, fields }, annexChanges))
      const annexUrl = annex.url
      await takePlace(other, own)
      return { others: other.units, readAnnex: () => readUnits(annexUrl, user) }
    },
  }
}

describe('what is written for one store never reaches another at its addresses', () => {
  it('where no unit keeps a session', async () => {
    const { changeVpn, acknowledge, upload } = await openStore()
    const { others } = await changeVpn()

    await expect(acknowledge()).rejects.toSatisfy(isSessionLost)
    await expect(upload()).rejects.toSatisfy(isSessionLost)
    const sent = others.flatMap((unit) => unit.log.map(({ action }) => action))
    expect(sent).toEqual(['read_units'])
  })

  it('where a unit there has opened a new session for the user', async () => {
    const store = await openStore({ security: 'enforcing' })
    const { others, readAnnex } = await store.changeVpn()
    await readAnnex()

    await expect(store.acknowledge()).rejects.toSatisfy(isSessionLost)
    expect(others[1].commands('write_alarm_ack')).toEqual([])
  })
})

test.each([
  ['another address ends the login', OTHER_MAC, true],
  ['the same in another form does not', '00-00-5e-00-53-01', false],
  ['none does not', '', false],
  ['all zeros does not', '00:00:00:00:00:00', false],
  ['no address at all does not', 'N/A', false],
])('a login unit that tells %s', async (_, macAddr, isEnded) => {
  const { page, read, answerAs } = await openStore()
  answerAs(macAddr)
  const isLost = () => read().then(() => false, isSessionLost)
  expect(await isLost()).toBe(isEnded)

  // A site that is read again is still the one that was loaded first.
  const otherStore = vi.fn()
  onTestFinished(watchSite({ renewed() {}, otherStore, expiredToken() {} }))
  await page.load(true)
  expect(otherStore).toHaveBeenCalledTimes(Number(isEnded))
  answerAs(OTHER_MAC)
  expect(await isLost()).toBe(true)

  // A reloaded page starts anew, with what the one before has stored.
  await page.load()
  expect([page.units.getState().loadError, await isLost()]).toEqual([null, false])
})

describe('before a write, the login unit', () => {
  it('is asked once for all that are sent within a second, and once for a file', async () => {
    const { main, acknowledge, upload } = await openStore()
    vi.useFakeTimers({ toFake: ['Date'] })
    onTestFinished(() => void vi.useRealTimers())
    const passSecond = () => void vi.setSystemTime(Date.now() + 1000)
    const looks = () => main.commands('read_units').map(({ attributes }) => attributes)

    await Promise.all([acknowledge(), acknowledge()])
    await upload(passSecond)
    expect(looks()).toMatchObject([{ session_update: 'no' }])
    await acknowledge()
    expect(looks()).toHaveLength(2)
  })

  it('holds nothing up for long, nor by its own refusal', async () => {
    const { main, acknowledge } = await openStore()
    await withSilence(main, 'read_units', async () => void (await acknowledge()), 5000)
    main.trouble('http-500', { action: 'read_units' })
    await acknowledge()
  })
})
