import { expect, test } from 'vitest'
import { twoUnitSite } from '../../../simulator/sites/smallSites'
import { commandsOf, logInToSite } from '../../../testing/logInToSite'
import { fetchDevicesByType } from '../devices/deviceLists'
import {
  AlarmState,
  ackUnitAlarm,
  fetchDeviceAlarms,
  readAlarmDetails,
  readAlarmRefs,
  readAlarmRefsByKind,
} from './alarms'

const { ACTIVE, ACKED, CLEARED } = AlarmState

test('an alarm of the second unit is acknowledged on the second unit', async () => {
  const { main, annex, url, user, annexUnit } = await logInToSite(twoUnitSite())
  await ackUnitAlarm(url, annexUnit, { ref: '2001' }, user)

  expect(commandsOf(main)).toEqual([])
  expect(commandsOf(annex)).toEqual([
    'lang=eng ref=2001 action=write_alarm_ack quillary_only=1 version=C',
  ])
  expect(await readAlarmRefsByKind(annex.url, [ACTIVE, ACKED], user)).toEqual({
    active: [],
    acked: ['2001'],
  })
})

test('one reference and many are both lists, and a poll is marked', async () => {
  const { main, url, user } = await logInToSite(twoUnitSite())
  expect(await readAlarmRefs(url, ACTIVE, user)).toEqual(['1043'])
  main.raiseAlarm({ name: 'Power failure' })
  expect((await readAlarmRefs(url, ACTIVE, user, true)).sort()).toEqual(['1043', '1044'])

  expect(main.log.map(({ attributes }) => attributes.session_update)).toEqual([undefined, 'no'])
})

test.each([
  [
    ['1041', '1043'],
    ['1041', '1043'],
  ],
  [['1043', '9'], ['1043']],
  [['9'], []],
])('the details of %j are those of %j', async (refs, known) => {
  const { url, user } = await logInToSite(twoUnitSite())
  expect((await readAlarmDetails(url, refs, user)).map(({ ref }) => ref)).toEqual(known)
})

test("a device's alarms come from its unit, with details only where there are any", async () => {
  const { annex, url, user, units, annexUnit } = await logInToSite(twoUnitSite())
  const devices = await fetchDevicesByType([url, 'refrig', user, units])
  const iceCream = devices.find(({ name }) => name === 'Ice cream') ?? {}

  expect(await fetchDeviceAlarms([url, annexUnit, CLEARED, user, iceCream])).toEqual([])
  expect(annex.commands('alarm_detail_group')).toEqual([])
  expect(await fetchDeviceAlarms([url, annexUnit, ACTIVE, user, iceCream])).toMatchObject([
    { ref: '2001', deviceName: 'Ice cream' },
  ])
})
