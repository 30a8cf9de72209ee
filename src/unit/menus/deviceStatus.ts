import { addressOf } from '../devices/deviceAddress'
import type { DeviceRecord } from '../devices/deviceRecord'
import { credentialsOf, type LoginUser } from '../session/user'
import type { UnitRecord } from '../site/unitRecord'
import { getUnitUrl } from '../site/unitUrls'
import { sendXmlCommand } from '../wire/command'
import type { XmlRecord } from '../wire/parseXml'
import { textOf } from '../wire/reply'
import { pollMark, XmlAction } from '../wire/vocabulary'
import type { TableReply } from './lists'
import { type ConfigurationMenuItem, toMenuItems } from './menuItem'

/** Names the table whose tabs hold a device's values and settings. */
type DeviceStatusReply = TableReply & XmlRecord

export type DeviceStatusKey = readonly [
  url: string,
  unit: UnitRecord,
  device: DeviceRecord,
  user: LoginUser | null,
]

export function fetchDeviceStatus([url, unit, device, user]: DeviceStatusKey, isPoll = false) {
  return sendXmlCommand<DeviceStatusReply>({
    url: getUnitUrl(url, unit),
    attributes: {
      ...credentialsOf(user),
      action: XmlAction.READ_STATUS,
      ...addressOf(device),
      iotype: device.iotype,
      ...pollMark(isPoll),
    },
  })
}

export async function fetchDeviceStatusTabs(
  key: DeviceStatusKey,
  isPoll = false,
): Promise<ConfigurationMenuItem[]> {
  const { items, tableaddress } = await fetchDeviceStatus(key, isPoll)
  return toMenuItems(items?.tabitem, textOf(tableaddress) ?? '')
}
