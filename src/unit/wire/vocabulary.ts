/** The `action` attribute of a command. */
export enum XmlAction {
  /**
   * The keys are names for the code; the values are the words that go to the unit, so renaming a
   * key is harmless while changing a value changes the command. The value also decides how
   * `isRead` classes an action: by its `read_` prefix, or by an entry in `OTHER_READS`.
   */
  ABORT_QUERY = 'abort_query',
  ACK_ALARM = 'write_alarm_ack',
  ALARM_DETAIL_GROUP = 'alarm_detail_group',
  ALARM_SUMMARY = 'alarm_summary',
  /**
   * Counts as no read: 'getauth' has no `read_` prefix and no entry in `OTHER_READS`, so `isRead`
   * returns false for it.
   */
  AUTH = 'getauth',
  BD_COMMANDS = 'bd_commands',
  CLEAR_ALARM = 'write_alarm_clear',
  CONFIGURE_DEVICE = 'configure_devices',
  CONFIGURE_HVAC_DEVICES = 'configure_hvac_devices',
  COPY_EDF_FILES = 'copy_edf_files',
  DELETE_FFS_FILES = 'delete_ffs_files',
  DELETE_FILES = 'delete_files',
  /**
   * Not in `OTHER_READS`, unlike the two version exports that follow, so `isRead` treats this
   * export like a write.
   */
  EXPORT_DIAGNOSTIC = 'export_diagnostic_log',
  EXPORT_EDF_VERSIONS = 'export_EDF_versions',
  EXPORT_SW_VERSIONS = 'export_software_versions',
  FORCE_RESET = 'force_reset',
  G3P_FILE_EXIST = 'g3p_does_device_file_exist',
  G3P_LOAD_FILE = 'g3p_load_device_file',
  GENERATE_CSR_FILE = 'gen_csr',
  GENERATE_SSC_FILE = 'gen_ssc',
  GET_DATABASE = 'get_database',
  GET_FILE = 'get_file',
  GET_PATTERNS = 'get_patterns',
  GET_USERS = 'get_users',
  INSTALL_EDF_VERSIONS = 'install_EDF_files_from_list',
  LOAD_CONFIG_FILE = 'load_config_file',
  LOAD_DATABASE = 'load_database',
  LOAD_FILE = 'load_file',
  LOG_OUT = 'log_out',
  NETWORK_RESCAN = 'start_network_scan',
  /**
   * Needs its entry in `OTHER_READS`, since the value lacks the prefix. 'start_network_scan' has
   * no entry, because it sets work going on the unit.
   */
  NETWORK_SCAN_STATUS = 'network_scan_status',
  /**
   * From the prefix alone, `isRead` lets this and each other `read_` value be sent twice. An
   * action that changes something on the unit must therefore not get a value that begins with
   * `read_`.
   */
  READ_BRANCH = 'read_branch',
  READ_CERT_FILE = 'read_cert',
  /**
   * Its reply can carry the error code twice, as an attribute and as a child element. `readReply`
   * has to cope with the pair, which a test pins down.
   */
  READ_CONFIGURE_STATUS = 'read_configure_status',
  READ_CONFIG_FILE = 'read_config_file',
  READ_CS_DEVICE_VALUE = 'read_cs_device_value',
  READ_DEVICE = 'read_device',
  READ_DEVICES = 'read_devices',
  READ_DEVICE_ALARMS = 'read_device_alarms',
  READ_DEVICE_HISTORY = 'read_device_history',
  READ_DEVICE_HISTORY_CFG = 'read_device_history_cfg',
  READ_DEVICE_PARAMS = 'read_device_params',
  READ_DEVICE_SUMMARY = 'read_device_summary',
  READ_DEVICE_TYPE_CSMD = 'read_device_type_csmd',
  READ_DEVICE_TYPE_DRIVE = 'read_device_type_drive',
  READ_DEVICE_TYPE_ECFAN = 'read_device_type_ecfan',
  READ_DEVICE_TYPE_EVAP = 'read_device_type_evap',
  READ_DEVICE_TYPE_HVAC = 'read_device_type_hvac',
  READ_DEVICE_TYPE_LEAK = 'read_device_type_leak',
  READ_DEVICE_TYPE_LIGHT = 'read_device_type_light',
  READ_DEVICE_TYPE_METER = 'read_device_type_meter',
  READ_DEVICE_TYPE_RACK = 'read_device_type_rack',
  READ_DIRECTORY = 'read_directory',
  READ_DPJ_FILE = 'read_dpj_file',
  READ_EDF_COPY_STATUS = 'read_edf_copy_status',
  READ_FLP_VALUE = 'read_flp_value',
  READ_GENERIC = 'read_generic',
  READ_HISTORY = 'read_history',
  READ_HISTORY_CFG = 'read_history_cfg',
  READ_HOLIDAYS = 'read_holidays',
  READ_HVAC = 'read_hvac',
  READ_HVACS = 'read_hvacs',
  READ_HVAC_SCAN = 'read_hvac_cfg_scan',
  READ_HVAC_UNIT = 'read_hvac_unit',
  READ_INFO = 'read_info',
  READ_INPUT = 'read_input',
  READ_INPUTS = 'read_inputs',
  READ_LIGHTING = 'read_lighting',
  READ_LIGHTING_SCHEDULE = 'read_lighting_zone',
  READ_LIST = 'read_list',
  READ_METER = 'read_meter',
  READ_METERS = 'read_meters',
  READ_MISC = 'read_misc',
  READ_OTHERS = 'read_others',
  READ_PARMETER_INFO = 'read_parm_info',
  READ_PHRASE_LIST = 'read_phrase_list',
  READ_POINTS_OI = 'read_points_oi',
  READ_POINTS_RO = 'read_points_ro',
  READ_POINTS_SI = 'read_points_si',
  READ_POINTS_VO = 'read_points_vo',
  READ_POLLING_SUSPENSION = 'read_polling_suspension',
  READ_QUERY_DATA = 'read_query_data',
  READ_QUERY_STATUS = 'read_query_status',
  READ_REFRIG_SCAN = 'read_refrig_cfg_scan',
  READ_RELAY = 'read_relay',
  READ_RELAYS = 'read_relays',
  READ_REPORT = 'read_report',
  READ_SCHEDULE = 'read_schedule',
  /**
   * The key begins with READ_ but the value does not, and `isRead` looks at the value. Without its
   * entry in `OTHER_READS` this action would count as a write.
   */
  READ_SCHEDULE_SUMMARY = 'schedule_summary',
  READ_SENSOR = 'read_sensor',
  READ_SENSORS = 'read_sensors',
  READ_STATUS = 'read_status',
  READ_STORE_SCHEDULE = 'read_store_schedule',
  READ_SUCTION_GROUP = 'read_suction_group',
  READ_SYSTEM = 'read_system',
  READ_TABLE = 'read_table',
  READ_UNITS = 'read_units',
  READ_VAL = 'read_val',
  READ_VALUE = 'read_value',
  READ_VAR_OUT = 'read_var_out',
  READ_VAR_OUTS = 'read_var_outs',
  READ_VIZ_FILE = 'read_viz_file',
  SET_DEFROST = 'set_defrost',
  SET_DIALOGBOX = 'set_dialogbox',
  /**
   * Starting a query counts as a write, while 'read_query_status' and 'read_query_data' count as
   * reads. Only those two may be repeated freely.
   */
  START_HISTORY_QUERY = 'start_history_query',
  TIME_FORMAT = 'time_format',
  UPDATE_PASSWORD = 'change_password',
  UPDATE_SW = 'update_software',
  UPLOAD_CERT_FILE = 'load_cert',
  WRITE_LIST = 'write_list',
  WRITE_PATTERNS = 'write_patterns',
  WRITE_VALUE = 'write_value',
}

/**
 * The reads whose names do not begin with `read_`. `G3P_FILE_EXIST` is left out on purpose: it
 * begins the upload of that file, so it is checked like a write.
 */
const OTHER_READS = new Set<unknown>([
  XmlAction.ALARM_DETAIL_GROUP,
  XmlAction.ALARM_SUMMARY,
  XmlAction.EXPORT_EDF_VERSIONS,
  XmlAction.EXPORT_SW_VERSIONS,
  XmlAction.GET_DATABASE,
  XmlAction.GET_FILE,
  XmlAction.GET_PATTERNS,
  XmlAction.GET_USERS,
  XmlAction.NETWORK_SCAN_STATUS,
  XmlAction.READ_SCHEDULE_SUMMARY,
])

/** Whether the action changes nothing on the unit, and so may be sent twice. */
export function isRead(action: unknown): boolean {
  // The set is compared by value, so a plain string such as 'get_file' matches as well as the enum
  // member. A missing action becomes the text 'undefined', matches neither test and gives false,
  // so whatever is unknown is treated as a write.
  return String(action).startsWith('read_') || OTHER_READS.has(action)
}

/** The `sw_upgrade_cmd` attribute, sent with the action "update_software". */
export enum SwUpgradeCmd {
  /**
   * As with the actions, the values are sent as they stand, including the mixed case of
   * 'backup_EDFs' and 'Orbos_upgrade'.
   */
  BACKUP_FILES = 'backup_files',
  BACKUP_FILES_EDF = 'backup_EDFs',
  /**
   * Even the checks travel under the action 'update_software'. `isRead` sees only that action, so
   * it returns false for them too.
   */
  CHECK_LPK_VERSION = 'check_lpk_version',
  CHECK_PREREQUISITES = 'check_prerequisites',
  DB_Q47_LOAD = 'db_q47_load',
  DB_SECURITY_CHECK = 'db_security_check',
  EDF_ROLLBACK = 'EDF_rollback',
  LOAD_VERIFIED_DATABASE = 'load_verified_database',
  REMOVE_BACKUP_EDFS = 'remove_backup_EDFs',
  RESTART_APP = 'restart_app',
  SECURITY_CHECK = 'security_check',
  SOFTWARE_ROLLBACK = 'software_rollback',
  SOFTWARE_UPGRADE = 'software_upgrade',
  SOFTWARE_UPGRADE_ORBOS = 'Orbos_upgrade',
  UNZIP_DATABASE = 'unzip_database',
  UNZIP_FILE = 'unzip_file',
  EXPORT_ALARMS = 'export_alarms',
}

/** The `session_cmd` attribute of the one command that has no action. */
export enum SessionCmd {
  /**
   * With no action to pass on, `isRead` gets undefined and returns false, for `list` just as for
   * `clear`.
   */
  CLEAR = 'clear',
  LIST = 'list',
}

/** Element names inside commands and replies. */
export enum XmlTag {
  CMD = 'cmd',
  ALARM = 'alm',
  POINT = 'pt',
  POINTS = 'points',
  HISTORY_POINT = 'hist_point',
  /**
   * The root element of a reply. `readReply` rejects a document with another root, such as
   * `<html/>`, as an unexpected response.
   */
  RESP = 'resp',
  ORGANIZATION = 'organization',
  DOMAIN = 'domain',
  COUNTRY = 'country',
  B64 = 'b64',
  IP = 'ip',
  VALUE = 'value',
  FILE = 'file',
  VAL = 'val',
  SENSOR = 'sensor',
  SETPOINT = 'setpoint',
  INPUT = 'input',
  VAR_OUTPUT = 'var_output',
  RELAY = 'relay',
  METER = 'meter',
  INDEX = 'index',
  SCHEDULE = 'schedule',
  START = 'start',
  STOP = 'stop',
  WEEKDAYS = 'weekdays',
  HOLIDAYS = 'holidays',
  HVAC = 'hvac',
  SUCTION = 'suction',
  CIRCUIT = 'circuit',
  PATTERN = 'ptrn',
}

/** The scheme words of the authentication headers. */
export enum AuthScheme {
  /**
   * The scheme word only, without the space that separates it from the credentials; whoever builds
   * the header has to add that space.
   */
  BASIC = 'Basic',
  BEARER = 'Bearer',
}

/** The attributes by which a command tells the unit which client, and which dialect, is asking. */
export const CLIENT_MARKS = { quillary_only: '1', version: 'C' } as const

/** Marks a background poll, which must not keep the unit's session alive. */
export function pollMark(isPoll: boolean | undefined) {
  // An attribute that is undefined is left out of the command, so the mark appears only on polls;
  // false and undefined give the same command text.
  return { session_update: isPoll ? 'no' : undefined }
}

/** The same marks in the order in which the history and file commands write them. */
export const CLIENT_MARKS_VERSION_FIRST = {
  version: CLIENT_MARKS.version,
  quillary_only: CLIENT_MARKS.quillary_only,
} as const
