import { parseLeadingNumber } from '@/lib/parseLeadingNumber'
import { fetchDevicesByType } from '@/unit/devices/deviceLists'
import type { DeviceRecord } from '@/unit/devices/deviceRecord'
import { groupDevicesByType } from '@/unit/devices/deviceTrees'
import type { DeviceTypeName } from '@/unit/devices/deviceTypes'
import { resolveEquipmentRecord } from '@/unit/devices/equipment'
import { fetchPointHistory, type HistorySeries, NoHistoryError } from '@/unit/history/pointHistory'
import type { LoginUser } from '@/unit/session/user'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { isSessionLost, isXmlError } from '@/unit/wire/xmlError'

/** Whose history is read. Part of cache keys, so the device is its address without its values. */
export interface HistorySource {
  url: string
  unit: UnitRecord
  device: DeviceRecord
  user: LoginUser | null
  vid?: string
  name?: string
}

/** The air temperatures of sections B and C of a case with several. */
const SECTION_VIDS = ['2737', '2746']

/** The newest page of the main series. A refusal is final, a unit's silence is worth another try. */
export async function probeHistory(source: HistorySource): Promise<HistorySeries[]> {
  try {
    return await readSeries(source, source.vid, 0, false)
  } catch (error) {
    if (isXmlError(error) && !isSessionLost(error)) return []
    throw error
  }
}

/** The main series and those of the further sections. Only the main one can fail the page. */
export async function readHistoryPage(source: HistorySource, page: number, isPoll: boolean) {
  const reads = await Promise.all([
    readSeries(source, source.vid, page, isPoll),
    ...SECTION_VIDS.map((vid) => readSeries(source, vid, page, isPoll).catch(() => [])),
  ])
  const series = reads.flatMap((read) => read.slice(0, 1))
  return series.filter((one) => one === series.find(({ histIndex }) => histIndex === one.histIndex))
}

/** Not-a-number for a device that has left its unit's list. */
export async function readCurrentValue(
  { url, unit, user }: HistorySource,
  deviceType: DeviceTypeName,
  id: string | undefined,
) {
  const records = await fetchDevicesByType([url, deviceType, user, [unit], true])
  const device = resolveEquipmentRecord(id, groupDevicesByType(deviceType, records))
  return parseLeadingNumber(device?.value)
}

async function readSeries(
  { url, unit, device, user, name }: HistorySource,
  vid: string | undefined,
  page: number,
  isPoll: boolean,
) {
  try {
    return (await fetchPointHistory(url, unit, device, user, page, vid, name, isPoll)).data
  } catch (error) {
    if (error instanceof NoHistoryError) return []
    throw error
  }
}
