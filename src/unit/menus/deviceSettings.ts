import { toCommandIndex } from '../devices/deviceAddress'
import type { DeviceRecord } from '../devices/deviceRecord'
import type { LoginUser } from '../session/user'
import { isLoginUnit } from '../site/storedUnits'
import type { UnitRecord } from '../site/unitRecord'
import { sendXmlCommand } from '../wire/command'
import { CLIENT_MARKS_VERSION_FIRST, XmlAction } from '../wire/vocabulary'
import { fetchDeviceStatusTabs } from './deviceStatus'
import { PageKey } from './enumerations'
import { type ConfigurationListPage, deviceContextOf, fetchConfigurationList } from './listPage'
import { ConfigurationMenuId } from './menuIds'
import type { ConfigurationMenuItem } from './menuItem'

/** The first page of one tab of a device's settings. */
export async function fetchDeviceConfigurationList(
  key: readonly [
    url: string,
    unit: UnitRecord,
    device: DeviceRecord | undefined,
    user: LoginUser | null,
    tab: ConfigurationMenuItem,
    pathname: string,
    group?: string,
    subgroup?: string,
  ],
  isPoll = false,
): Promise<ConfigurationListPage> {
  const [url, unit, device, user, tab, pathname, group = '0', subgroup = '0'] = key
  if (tab.id === ConfigurationMenuId.SETTINGS_TAB && pathname.includes(PageKey.EQUIPMENT)) {
    const told = setDialogBox(url, user, device).catch((error) => {
      console.warn('The unit was not told which settings are shown', error)
    })
    if (isLoginUnit(unit)) await told
  }
  const context = {
    useparent: '0',
    isconfigure: '0',
    ...deviceContextOf(device),
    group,
    subgroup,
    page: '0',
    combo: tab.combo,
    configuretype: tab.configuretype || '0',
  }
  return fetchConfigurationList([url, unit, tab.id, user, new Map(), isPoll, context])
}

/** A device's lists are read with the combo of its second tab, the settings. Never fails. */
export async function resolveDeviceListCombo(
  key: Parameters<typeof fetchDeviceStatusTabs>[0],
  tab: ConfigurationMenuItem | undefined,
  fallback: string,
): Promise<string> {
  const [, settings] = await fetchDeviceStatusTabs(key).catch(() => [])
  if (settings?.combo === undefined) return fallback
  return settings.combo === tab?.combo ? settings.combo : settings.combo || fallback
}

/** Goes to the login unit, whichever unit holds the device. */
function setDialogBox(url: string, user: LoginUser | null, device: DeviceRecord = {}) {
  const { nodetype = '0', combo = '0', arg1 = '0', arg2 = '0', arg3 = '0' } = device
  return sendXmlCommand({
    url,
    attributes: {
      action: XmlAction.SET_DIALOGBOX,
      ...CLIENT_MARKS_VERSION_FIRST,
      lang: user?.language,
      user: user?.user,
      password: user?.password,
      set: '0',
      value: '1',
      nodetype,
      combo,
      arg1,
      arg2,
      arg3,
      bpidx: toCommandIndex(device.bpidx) ?? 0,
      type: '1',
    },
  })
}
