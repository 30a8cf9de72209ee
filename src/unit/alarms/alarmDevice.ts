import { pause } from '@/lib/pause'
import { flattenItems } from '@/lib/trees'
import { fetchDevicesByType } from '../devices/deviceLists'
import { groupDevicesByType } from '../devices/deviceTrees'
import { DEVICE_TYPE_NAMES } from '../devices/deviceTypes'
import type { LoginUser } from '../session/user'
import { isSameAddress, type UnitRecord } from '../site/unitRecord'
import type { AlarmRecord } from './alarms'

/** Leaves the unit time for its other work between two long lists. */
const PAUSE_MS = 100

/**
 * The equipment id of the device that raised an alarm; empty for an alarm of the unit itself. Only
 * the alarm's unit is asked: no other can have the device, and none can hold up the search.
 */
export async function findAlarmDevice(
  url: string,
  unit: UnitRecord,
  user: LoginUser | null,
  alarm: Pick<AlarmRecord, 'deviceName' | 'addr'>,
): Promise<string> {
  const isSame = (a = '', b = '') => a.trim() === b.trim()
  for (const deviceType of DEVICE_TYPE_NAMES) {
    await pause(PAUSE_MS)
    const devices = await fetchDevicesByType([url, deviceType, user, [unit]])
    const device = flattenItems(groupDevicesByType(deviceType, devices)).find(
      ({ name, host, addr }) =>
        isSame(name, alarm.deviceName) &&
        isSameAddress(host, unit.unit_addr) &&
        isSame(addr, alarm.addr),
    )
    if (device) return `${device.deviceType}_${device.id}`
  }
  return ''
}
