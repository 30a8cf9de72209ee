/** The device list that a read asks for. The last three members are aliases. */
export enum DeviceKind {
  ALL = 0,
  REFRIG = 1,
  HVAC = 2,
  LIGHTS = 3,
  MISC = 4,
  LEAK = 5,
  SCHED = 6,
  CALC = 7,
  PANEL = 8,
  OI = 9,
  RO = 10,
  SI = 11,
  VO = 12,
  METER = 13,
  GENERIC = 14,
  WQT = 15,
  DRIVE = 16,
  SUCTION = 17,
  EVAP = 18,
  COND = 19,
  T_EVAP = 20,
  T_RACK = 21,
  T_HVAC = 22,
  T_METER = 23,
  T_DRIVE = 24,
  T_FANS = 25,
  T_LIGHT = 26,
  T_LEAK = 27,
  T_CORE = 28,
  RACK = 29,
  ALARMS = 30,
  MONITORING = 31,
  OVERRIDES = 32,
  FANS = 33,
  MULSUCTION = 34,
  HPCO = 35,
  RECE = 36,
  HEAR = 37,
  HTWA = 38,
  VITALIS = 39,
  DEV_MULTI_SECT = REFRIG,
  DEV_TYPE_EVAP = REFRIG,
  DEV_TYPE_HVAC = PANEL,
}

/** A device record's `type`. */
export enum StrType {
  STR_TYPE_HVAC = 'HVAC',
  STR_TYPE_EVAP = 'EVAP',
  STR_TYPE_PACK = 'PACK',
  STR_TYPE_RACK = 'RACK',
  STR_TYPE_NOCOMP = 'NOCOMP',
  STR_TYPE_NOCOMPSUCT = 'NOCOMPSUCT',
  STR_TYPE_ECFAN = 'ECFAN',
  STR_TYPE_EVAPIO = 'EVAPIO',
  STR_TYPE_ZONE = 'ZONE',
  STR_TYPE_METER = 'METER',
  STR_TYPE_MISC = 'MISC',
  STR_TYPE_PANEL = 'PANEL',
  STR_TYPE_ZONEDIMMER = 'ZONEDIMMER',
  STR_TYPE_NULL = 'NULL',
  STR_TYPE_LIGHTING = 'LIGHTING',
  STR_TYPE_SCHED = 'SCHED',
  STR_TYPE_LEAK = 'LEAK',
  STR_TYPE_WQT = 'WQT',
  STR_TYPE_CALPT = 'CALPT',
  STR_TYPE_RO = 'RO',
  STR_TYPE_OI = 'OI',
  STR_TYPE_SI = 'SI',
  STR_TYPE_VO = 'VO',
  STR_TYPE_OVERRIDE = 'OVR',
  STR_TYPE_SI_RH = 'SI_RH',
  STR_TYPE_RO_RH = 'RO_RH',
  STR_TYPE_ALL_RO = 'ALL_RO',
  STR_TYPE_ALL_OI = 'ALL_OI',
  STR_TYPE_ALL_SI = 'ALL_SI',
  STR_TYPE_ALL_VO = 'ALL_VO',
  STR_TYPE_DRIVE = 'DRIVE',
  STR_TYPE_DRIVEPACK = 'DRIVEPACK',
  STR_TYPE_COND = 'COND',
  STR_TYPE_IOTYPES = 'IOTYPES',
  STR_TYPE_Monitoring = 'Monitoring',
  STR_TYPE_Monitoring_Defrost = 'MoniDefrost',
  STR_TYPE_Monitoring_Clean = 'MoniClean',
  STR_TYPE_Monitoring_Digital = 'MoniDigi',
  STR_TYPE_VITALIS = 'VITALIS',
  STR_TYPE_HEAR = 'HEAR',
  STR_TYPE_HTWA = 'HTWA',
  STR_TYPE_RECE = 'RECE',
  STR_TYPE_HPCO = 'HPCO',
}

/** A device record's `stype`. */
export enum SType {
  S_TYPE_COND = '21',
  S_TYPE_PACK = '3',
  S_TYPE_RACK = '4',
  S_TYPE_NOCOMP_PACK = '43',
  S_TYPE_NOCOMP_SUCTION = '44',
  S_TYPE_MULTISUCTION_PACK = '34',
  S_TYPE_EVAP = '2',
  S_TYPE_HPCO = '35',
  S_TYPE_RECE = '36',
  S_TYPE_HEAR = '37',
  S_TYPE_HTWA = '38',
  S_TYPE_VITALIS = '39',
  S_TYPE_WBX = '33',
  S_TYPE_METER = '7',
}

/** The device list that a record or a configuration menu belongs to (`combo`). */
export enum ComboCode {
  COMBO_NONE = '0',
  COMBO_COND = '1',
  COMBO_SUCTION = '2',
  COMBO_SUCTALL = '3',
  COMBO_CIRCUIT = '4',
  COMBO_EVAPS = '5',
  COMBO_HVAC = '6',
  COMBO_LIGHTS = '7',
  COMBO_SCHEDS = '8',
  COMBO_ENERGY = '9',
  COMBO_PANELS = '10',
  COMBO_WQT = '11',
  COMBO_GENERIC = '12',
  COMBO_LEAK = '13',
  COMBO_CALCS = '14',
  COMBO_MIS_OI = '15',
  COMBO_MIS_RO = '16',
  COMBO_MIS_SI = '17',
  COMBO_MIS_VO = '18',
  COMBO_OI = '19',
  COMBO_RO = '20',
  COMBO_SI = '21',
  COMBO_VO = '22',
  COMBO_IO_TYPES = '23',
  COMBO_DRIVES = '24',
  COMBO_MISC = '25',
  COMBO_SUCTION_RACK = '26',
  COMBO_RACK = '27',
  COMBO_COMPRESSOR = '28',
  COMBO_UNITS = '29',
  COMBO_RACKONLY = '30',
  COMBO_OVERRIDES = '31',
  COMBO_FANS = '32',
  COMBO_WBX = '33',
  COMBO_SENS = '34',
  COMBO_MULTI_SUCTION = '35',
  COMBO_VITALIS = '36',
  COMBO_CPT = '37',
}

/** The kind of network node a device sits on (`nodetype`); "255" is no node. */
export enum NodeType {
  NODETYPE_OI = '0',
  NODETYPE_RO = '1',
  NODETYPE_SI = '2',
  NODETYPE_VO = '3',
  NODETYPE_16 = '4',
  NODETYPE_RT = '5',
  NODETYPE_EM = '6',
  NODETYPE_LP = '7',
  NODETYPE_VL = '8',
  NODETYPE_CM = '9',
  NODETYPE_VR = '10',
  NODETYPE_DM = '11',
  NODETYPE_CT = '12',
  NODETYPE_DC = '13',
  NODETYPE_CH = '14',
  NODETYPE_CR = '15',
  NODETYPE_GN = '16',
  NODETYPE_RCO = '20',
  NODETYPE_CTRL = '21',
  NODETYPE_CALC = '22',
  NODETYPE_NA = '255',
}

/** The kind of a node in a device tree. */
export enum DeviceGroupType {
  /** A group that is no device: the screens do not open it. */
  GROUP_ONLY = 1,
  GROUP_DEVICE = 2,
  DEVICE_ONLY = 3,
}

export enum AddressField {
  NODE = 'node',
  MOD = 'mod',
  POINT = 'point',
}

export enum AddressFieldMax {
  NODE = 99,
  MOD = 9,
  POINT = 8,
}

export enum AddressFieldMin {
  MIN_LIMIT_VALUE = 0,
}

/** The I/O address of a point that has none. */
export const UNASSIGNED_IO_ADDRESS = '00-0.0'

/** The message that a data-point read fails with after its retries. */
export const DEVICE_PARAMS_ERROR = '1000'

/** Query key of a page address: the device kind of the equipment list. */
export const FILTER_KEY_DEVICE_TYPE = 'device_type'

/** Query key of a page address: the alarm kind of a device's alarm list. */
export const FILTER_KEY_ALARM_TYPE = 'alarm_type'
