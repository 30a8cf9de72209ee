/** What a scan calls a device. The "gen_" kinds are controllers on a bus; the others are the unit's own I/O. */
export enum LayoutDeviceType {
  HVAC = 'hvac',
  UNKNOWN = 'unknown',
  /** A pack without compressor control. */
  NO_COMP = 'nocomp',
  RACK = 'rack',
  RACKSUCT = 'racksuct',
  CIRCUIT = 'circuit',
  NO_COMP_SUCT = 'nocomp_suction',
  /** An IP gateway. */
  QD300 = 'pi',
  GEN_SUCT = 'gen_suction',
  GEN_PACK = 'gen_pack',
  GEN_CIRCUIT = 'gen_circuit',
  GEN_DRIVE = 'gen_drive',
  GEN_HVAC = 'gen_hvac',
}

export enum DeviceBusType {
  UNKNOWN = 0,
  LON = 1,
  SNMP = 2,
  MODBUS = 3,
  QD300 = 4,
  EXT_MODBUS = 5,
  RZ2_IP = 6,
}

export enum DeviceBusLabel {
  LON = 'LON',
  SNMP = 'IP',
  MODBUS = 'MODBUS 1',
  QD300 = 'PI',
  EXT_MODBUS = 'MODBUS 2',
  RZ2_IP = 'RZ2 IP',
}

export enum DiscoveryStatusColor {
  /** Its address is used twice. */
  ORANGE = 'orange',
  GREEN = 'green',
  /** Offline. */
  RED = 'red',
  RED_ORANGE = 'red orange',
}

export enum NetworkScanStatus {
  SCANNING = 1,
  /** The scan has ended. */
  IONET_NORM = 255,
  /** Above it, the node with the rest as its number is being verified. */
  IONET_VERIFY_MIN = 1000,
}

export enum DeviceModelClass {
  EVAP = 20,
  RACK = 21,
  HVAC = 22,
}

export enum ModelListReadAction {
  EVAP = 'read_device_type_evap',
  RACK = 'read_device_type_rack',
  HVAC = 'read_device_type_hvac',
}

export enum LayoutDeviceCategory {
  PACK = 2,
}

export const SuctionGroupLimit = { MAX_SG_PACK: 2, MAX_SG_RACK: 5, MAX_SG_NOCOMP: 5 } as const

export enum HvacUnitKind {
  AHU = 'AHU',
  RTU = 'RTU',
}

/** The lists of a scan table. */
export enum ScanTableListIndex {
  NETWORK = '1',
  QD300 = '2',
}

export enum LayoutGroupingLevel {
  PACK_RACK_NOCOMP = '0',
  SUCTION = '1',
  CASE = '2',
  MULTI_CASE = '3',
}

/** Of a generic pack's first to fourth suction group. */
export const GEN_SUCTION_NAME_SUFFIXES = ['MT', 'LT', '', ''] as const

export const DIGITS_ONLY_PATTERN = /^[0-9]+$/

export const DEVICE_ONLINE = '1'
