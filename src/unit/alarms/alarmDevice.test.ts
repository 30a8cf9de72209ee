import { expect, test } from 'vitest'
import { twoUnitSite } from '../../../simulator/sites/smallSites'
import { logInToSite } from '../../../testing/logInToSite'
import { fetchDevicesByType } from '../devices/deviceLists'
import { groupDevicesByType } from '../devices/deviceTrees'
import { findAlarmDevice } from './alarmDevice'
import { readAlarmDetails } from './alarms'

test("an alarm's device has the id of the site's tree, and only its own unit is asked", async () => {
  const site = twoUnitSite({}, { hvac: [{ name: 'Office RTU' }, { name: 'Sales floor RTU' }] })
  const { main, annex, url, user, units, annexUnit } = await logInToSite(site)
  const tree = groupDevicesByType('hvac', await fetchDevicesByType([url, 'hvac', user, units]))
  const namesake = tree.findLast(({ name }) => name === 'Sales floor RTU')
  main.trouble('no-answer', { times: Infinity })

  const refs = [
    annex.raiseAlarm({ name: 'Filter blocked', device: 'Sales floor RTU' }),
    annex.raiseAlarm({ name: 'Power failure' }),
  ]
  const alarms = await readAlarmDetails(annex.url, refs.map(String), user)
  const ids = await Promise.all(alarms.map((alarm) => findAlarmDevice(url, annexUnit, user, alarm)))
  expect(ids).toEqual([`hvac_${namesake?.id}`, ''])
})
