import { toArray } from '@/lib/lists'
import { fetchDeviceStatus } from '../menus/deviceStatus'
import { readListAt } from '../menus/lists'
import type { LoginUser } from '../session/user'
import { endsIdleLogin } from '../site/storedUnits'
import type { UnitRecord } from '../site/unitRecord'
import { getUnitUrl } from '../site/unitUrls'
import { type TextRecord, toRecord } from '../wire/reply'
import type { DeviceRecord } from './deviceRecord'

/** The rows of a device's first status tab; none when the unit has no table for it. */
export async function fetchRackDeviceStatusList(
  [device, unit, url, user]: readonly [
    device: DeviceRecord,
    unit: UnitRecord,
    url: string,
    user: LoginUser | null,
  ],
  isPoll = false,
): Promise<{ name?: string; value?: string }[]> {
  const isMarked = isPoll && endsIdleLogin(unit)
  const { items, ...reply } = await fetchDeviceStatus([url, unit, device, user], isMarked)
  const { tableaddress, bpidx, stype, nodetype, node, arg1, arg2, arg3 } = toRecord<TextRecord>(
    reply,
    {},
  )
  if (!tableaddress) return []

  const { combo, configuretype } = toRecord<TextRecord>(items?.tabitem ?? undefined, {})
  const context = {
    ...{ useparent: '0', isconfigure: '0', group: '0', subgroup: '0', page: '0', old_cfgtype: '0' },
    ...{ bpidx, stype, nodetype, node, arg1, arg2, arg3, combo, configuretype },
  }
  const page = await readListAt([getUnitUrl(url, unit), tableaddress, '0', user, context], isMarked)
  return toArray(page.items?.l).map((row) => {
    const { name, value } = toRecord<TextRecord>(row, {})
    return { name, value }
  })
}
