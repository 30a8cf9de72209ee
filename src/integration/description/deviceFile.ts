// The Files page's own dialect of layout 3. Many of its fields mean something else than in an EDF file.
import {
  type Choice,
  ModbusMessageType,
  type NumberEntry,
  optionsOf,
  Rz2DataType,
} from './enumerations'

/** Not `StorageType`, which gives the same names other numbers. */
export enum DeviceFileStorageType {
  STR = 11,
  U1 = 13,
  F32 = 7,
  S16 = 4,
  S32 = 5,
  U8 = 1,
  U16 = 2,
  U32 = 3,
}

export enum DeviceFileGroup {
  Refrigeration = 1,
  HVAC = 2,
  Lighting = 3,
  Miscellaneous = 4,
}

export enum AlarmPriority {
  Low = 1,
  Medium = 2,
  High = 3,
}

export interface DeviceFileContent {
  description: string
  model: string
  /** A `DeviceFileGroup`. */
  deviceGroup?: string
  parameters: DeviceFileParameter[]
  alarms: DeviceFileAlarm[]
}

export interface DeviceFileDocument extends DeviceFileContent {
  parseError: boolean
  parseErrorMessage: string
}

export interface DeviceFileParameter {
  address?: NumberEntry
  description?: string
  storageType?: Choice<DeviceFileStorageType>
  unit?: Choice
  min?: NumberEntry
  max?: NumberEntry
  readonly?: boolean
  logEnabled?: boolean
  messageType?: Choice
  conversion?: Choice
}

export interface DeviceFileAlarm {
  /** Of the register that holds the bit. */
  address?: NumberEntry
  name?: string
  messageType?: Choice
  /** Shown, but neither chosen nor written. */
  priority?: Choice
  bit?: Choice<string>
  negated?: boolean
}

export const DEVICE_FILE_LETTERS = new Map<DeviceFileStorageType | undefined, Rz2DataType>([
  [DeviceFileStorageType.STR, Rz2DataType.RZ2_STR16],
  [DeviceFileStorageType.U1, Rz2DataType.RZ2_BOOL],
  [DeviceFileStorageType.F32, Rz2DataType.RZ2_FLOAT],
  [DeviceFileStorageType.S16, Rz2DataType.RZ2_INT16],
  [DeviceFileStorageType.S32, Rz2DataType.RZ2_INT32],
  [DeviceFileStorageType.U8, Rz2DataType.RZ2_UINT8],
  [DeviceFileStorageType.U16, Rz2DataType.RZ2_UINT16],
  [DeviceFileStorageType.U32, Rz2DataType.RZ2_UINT32],
])

export const ALARM_MESSAGE_TYPES = optionsOf(ModbusMessageType).map(({ value, label }) => ({
  value,
  label: label.replaceAll('_', ' '),
}))

/** The paths of the names that hold a comma or a bar, which would shift the fields of their row. */
export function findUnwritableNames({
  parameters,
  alarms,
}: Omit<DeviceFileContent, 'deviceGroup'>) {
  const names = [
    ...parameters.map((row, position) => [`parameters[${position}].description`, row.description]),
    ...alarms.map((row, position) => [`alarms[${position}].name`, row.name]),
  ]
  return names.flatMap(([path = '', name = '']) => (/[,|]/.test(name) ? [path] : []))
}
