import { type ConfigurationItem, toInteger } from './listItem'
import { ConfigurationMenuId } from './menuIds'

/** The number before the bar of a row's `token`. */
export enum ConfigurationValueType {
  STRING = 0,
  FIXED = 1,
  ICON = 2,
  MENU_ICON = 3,
  LIST = 4,
  DYNLIST = 5,
  INT = 6,
  FLOAT = 7,
  BDPT = 8,
  TIME = 9,
  DURATION = 10,
  ONOFF_STR = 11,
  SECRET = 12,
  DATETIME = 13,
  BAD = 14,
  COUNT = 15,
}

export enum ConfigurationEditType {
  Action = 'action',
  Address = 'address',
  DateTime = 'date',
  FloatNum = 'float',
  ModalSubView = 'modal-sub-view',
  None = 'none',
  Num = 'number',
  /** Never chosen for a row; a row renderer may ask for it. */
  Password = 'password',
  Permissions = 'permissions',
  Select = 'select',
  Text = 'text',
  Time = 'time',
  Toggle = 'toggle',
  CheckList = 'check-list',
  Browse = 'browse',
  StagingPatternStep = 'staging-pattern-step',
}

/** Values of `pnum` whose rows have an editor of their own. */
enum SpecialPnum {
  COPY_CONTROLLER = 4333,
  STAGING_PATTERN = 1263,
}

/** Values of `ef` on the rows of a list of files. */
enum ConfigurationPageId {
  LIST_FILES = '100080',
  LIST_DEVICE_MANAGEMENT = '100079',
}

const STRING_TYPE = 0
const TIME_TYPE = 256
const PERMISSIONS_SUBTYPE = '100'

export function getValueType(item: ConfigurationItem): ConfigurationValueType {
  return toInteger(item.token)
}

export function getConfigurationEditType(
  item: ConfigurationItem,
  isCopyControllerReady = false,
  menuId = '',
): ConfigurationEditType {
  const pnum = toInteger(item.pnum)
  const hasFunction = toInteger(item.ef) !== 0

  if (
    pnum === SpecialPnum.STAGING_PATTERN &&
    menuId === ConfigurationMenuId.COMPRESSOR_STAGING_PATTERN
  ) {
    return ConfigurationEditType.StagingPatternStep
  }
  if (pnum === SpecialPnum.COPY_CONTROLLER && isCopyControllerReady) {
    return ConfigurationEditType.Browse
  }
  if (toInteger(item.eda) === 0 && hasFunction) {
    return toInteger(item.toggle) ? ConfigurationEditType.Toggle : ConfigurationEditType.Action
  }
  if (!hasFunction && toInteger(item.lta)) return ConfigurationEditType.ModalSubView
  if (item.s_t === PERMISSIONS_SUBTYPE) return ConfigurationEditType.Permissions
  return getEditTypeOfValue(item)
}

function getEditTypeOfValue(item: ConfigurationItem): ConfigurationEditType {
  const dataType = toInteger(item.type)
  switch (getValueType(item)) {
    case ConfigurationValueType.LIST:
    case ConfigurationValueType.DYNLIST:
      return ConfigurationEditType.Select
    case ConfigurationValueType.STRING:
      return dataType === STRING_TYPE && isListItemEditable(item)
        ? ConfigurationEditType.Text
        : ConfigurationEditType.None
    case ConfigurationValueType.TIME:
    case ConfigurationValueType.DURATION:
      return dataType === TIME_TYPE ? ConfigurationEditType.Time : ConfigurationEditType.None
    case ConfigurationValueType.DATETIME:
      return ConfigurationEditType.DateTime
    case ConfigurationValueType.INT:
      return ConfigurationEditType.Num
    case ConfigurationValueType.FLOAT:
      return ConfigurationEditType.FloatNum
    case ConfigurationValueType.BDPT:
      return ConfigurationEditType.Address
    case ConfigurationValueType.ONOFF_STR:
      return ConfigurationEditType.CheckList
    default:
      return ConfigurationEditType.None
  }
}

export function isListItemEditable(item: ConfigurationItem): boolean {
  return toInteger(item.eda) >= 1 || item.ef !== '0'
}

/** The status tabs of a device are read-only unless they say otherwise. */
export function isTabEditable(tab: { id?: string; editable?: string } | null | undefined): boolean {
  const isStatusTab =
    tab?.id === ConfigurationMenuId.STATUS_TAB || tab?.id === ConfigurationMenuId.STATUS_HVAC
  return !isStatusTab || tab.editable === '1'
}

/** Whether the row shows its label and nothing else. */
export function isTextOnlyItem(item: ConfigurationItem, menuId = ''): boolean {
  if (item.eda !== '0' || item.ef !== '0') return false
  const isOverride = menuId.split('-')[0] === ConfigurationMenuId.CONTROL_OVERRIDE
  return isOverride ? Boolean(item.value) : !item.value
}

/** A file, or the heading of a list of files. */
export function isFileListItem({ ef, name = '', li }: ConfigurationItem): boolean {
  return (
    ef === ConfigurationPageId.LIST_FILES ||
    ef === ConfigurationPageId.LIST_DEVICE_MANAGEMENT ||
    (name.startsWith('Files') && li === '0')
  )
}
