import { ListRefreshInterval, PageKey } from './enumerations'
import type { ConfigurationItem } from './listItem'
import { ConfigurationMenuId } from './menuIds'

enum ConfigurationListPath {
  TIME = '20091-1',
  CALCULATIONS = '20105-1',
  POINTS = '20079-1',
  SENSORS = '20071-1',
}

export function isEquipmentPath(pathname: string): boolean {
  return pathname.includes(PageKey.EQUIPMENT)
}

/** In milliseconds; 0 for a list that is not polled. */
export function getListRefreshInterval(pathname: string, isNewerGeneration: boolean): number {
  const { TIME, CALCULATIONS, POINTS, SENSORS } = ConfigurationListPath
  if (pathname.endsWith(TIME)) return ListRefreshInterval.SINGLE_PAGE
  if (pathname.endsWith(CALCULATIONS) || pathname.endsWith(`${POINTS}/${SENSORS}`)) return 0
  if (!isEquipmentPath(pathname)) return ListRefreshInterval.DEFAULT
  return isNewerGeneration
    ? ListRefreshInterval.HM60A_EQUIPMENT_PAGE
    : ListRefreshInterval.HM60_EQUIPMENT_PAGE
}

/** The tokens of rows that hold the name of a device. */
export const NAME_TOKENS: readonly (string | undefined)[] = [
  '0',
  '0|',
  '0|{Name}',
  '0|{User_defined_name}',
  '4|{Zone_name}',
]

const NAME_TABS: readonly string[] = [
  ConfigurationMenuId.MISC_RELAY_TAB,
  ConfigurationMenuId.MISC_SENSORS_TAB,
  ConfigurationMenuId.MISC_ONOFFINPUTS_TAB,
  ConfigurationMenuId.MISC_VARIABLE_OUTPUTS_TAB,
  ConfigurationMenuId.ENERGY_SETUP_TAB,
  ConfigurationMenuId.LEAK_SETUP_TAB_LEAK_TYPE,
  ConfigurationMenuId.LEAK_SETUP_TAB_HGM_TYPE,
  ConfigurationMenuId.LEAK_SETUP_TAB_ZWS_TYPE,
  ConfigurationMenuId.MANAGE_OVERRIDE_TAB,
  ConfigurationMenuId.FAN_SETUP_TAB,
  ConfigurationMenuId.LIGHTING_TAB,
  ConfigurationMenuId.HVAC_SETUP_TAB,
]

/** Whether writing the row changes what the device selector lists. */
export function isDeviceNameItem(menuId: string, { token }: ConfigurationItem): boolean {
  return (
    (NAME_TABS.includes(menuId) && NAME_TOKENS.includes(token)) ||
    (menuId === ConfigurationMenuId.LEAK_SETUP_TAB_HGM_TYPE && token === '4|{Enable}')
  )
}

const HOME_SCREEN_TOKEN = '4|{Home_Screen}'

/** Older units give the row no token; there it is the tenth of the store's settings. */
export function isHomeScreenItem(
  menuId: string,
  item: ConfigurationItem,
  list: readonly ConfigurationItem[],
): boolean {
  if (item.token === HOME_SCREEN_TOKEN) return true
  return (
    menuId === `${ConfigurationMenuId.HOME_SCREEN}-0` &&
    item.li === '9' &&
    !list.some(({ token }) => token === HOME_SCREEN_TOKEN)
  )
}

/** The id of a row's editor, such as "storename-0". */
export function getListItemTestKey({ name = '' }: ConfigurationItem, suffix: string | number) {
  return `${name.replace(/[^\p{L}\p{N}]/gu, '').toLowerCase()}-${suffix}`
}

export function getPageIndexes(count: number): string[] {
  return Array.from({ length: count }, (_, index) => String(index))
}
