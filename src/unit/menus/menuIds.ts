/** A configuration menu or one of its tabs: the table address, for a tab with "-" and its index. */
export enum ConfigurationMenuId {
  AUDIT_TRAIL = '20105-5',
  COMPRESSOR_STAGING_PATTERN = '20059-0',
  CONFIGURATION = '20091',
  CONTROL_OVERRIDE = '20092',
  HISTORY_SENSORS = '20001-3',
  INFO = '20105',
  INFO_CALCULATIONS = '20105-1',
  /** The one entry of the information menu that has no list to ask. */
  INFO_SOFTWARE = '20105-2',
  MISC_CALCULATIONS = '20081-5',
  NETWORK_NODES = '20079',
  NETWORK_NODES_DOWNLOAD_PAGE = '20079-7',
  NETWORK_NODES_UPLOAD = NETWORK_NODES,
  NETWORK_POINTS_RELAY = '20071-0',
  NODE_OVERVIEW = '20079-0',
  QUICKSETUP = '20091-0',
  SECURITY_TAB = '20091-4',
  SETTINGS_TAB = '20018-1',
  STATUS_ALARMS = '20027',
  STATUS_HVAC = '20022-0',
  STATUS_TAB = '20018-0',
  SYSTEM_USERS = '20085-2',
  UNIT_INFO = '20105-0',
  ALARM_RELAYS = '20030',
  CONSUMPTION = '20025-3',
  HOME_SCREEN = '20085',
  LEAK = '20084-4',
  HISTORY_ARCHIVE = '20034',
  WBX = '20108',
  CONDENSER = '20053',
  REFRIG_COND = '20083-3',
  REFRIG_RACK = '20084-1',
  MISC = '20081',
  REFRIG_SUCTION = '20059',
  COMPRESSOR_SENSITIVITY = '20059-3',
  MISC_RELAY_TAB = '20081-0',
  MISC_SENSORS_TAB = '20081-1',
  MISC_ONOFFINPUTS_TAB = '20081-2',
  MISC_VARIABLE_OUTPUTS_TAB = '20081-3',
  ENERGY_SETUP_TAB = '20046-1',
  LEAK_SETUP_TAB_LEAK_TYPE = '20066-1',
  LEAK_SETUP_TAB_HGM_TYPE = '20067-1',
  LEAK_SETUP_TAB_ZWS_TYPE = '20113-1',
  MANAGE_OVERRIDE_TAB = '20092-0',
  FAN_SETUP_TAB = '20102-1',
  LIGHTING_TAB = '20068-0',
  HVAC_SETUP_TAB = '20065-1',
  CONTROLLERS_TAB = '20001-1',
}

/** The middle part of the name of a downloaded file. */
export enum ConfigurationFileName {
  HISTORY_ARCHIVE = 'HistoryArchive',
}

/** Values of `configuretype` and `old_cfgtype`. */
export enum ConfigureType {
  WBX = '29',
}
