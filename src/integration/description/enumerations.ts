// The numbers and letters are those of the files, and the members' names are what the selects show.

/** A value as a select holds it. One that was read from a file may have no label. */
export interface Option<Value = number> {
  value: Value
  label: string
}

/** What a cleared select holds is `null`. */
export type Choice<Value = number> = Option<Value> | null

/** A cleared number field holds the empty text, and one in which no number was typed that text. */
export type NumberEntry = number | string

export enum StorageType {
  U1 = 0,
  F16 = 1,
  F32 = 2,
  S16 = 3,
  S32 = 4,
  U16 = 5,
  U32 = 6,
}

export enum Rz2DataType {
  RZ2_INT8 = 'S',
  RZ2_UINT8 = 'C',
  RZ2_INT16 = 'I',
  RZ2_UINT16 = 'W',
  RZ2_INT32 = 'L',
  RZ2_UINT32 = 'D',
  RZ2_FLOAT = 'F',
  RZ2_IEEE754 = 'G',
  RZ2_BOOL = 'B',
  RZ2_STR16 = 'X',
  RZ2_STR32 = 'Y',
  RZ2_STR20 = 'Z',
  INT_FLOAT = 'R',
}

/** The Modbus function code that reads each kind. */
export enum ModbusMessageType {
  COILS = 1,
  DISCRETE_INPUT = 2,
  HOLDING_REGISTER = 3,
  INPUT_REGISTER = 4,
}

export enum SwapMode {
  NONE = 0,
  BYTE = 1,
  WORD = 2,
  BYTE_WORD = 3,
}

export enum WordOrderConversion {
  int16 = 0,
  uint16 = 1,
  int32_MSW_LSW = 2,
  int32_LSW_MSW = 3,
  uint32_MSW_LSW = 4,
  uint32_LSW_MSW = 5,
  float32_MSW_LSW = 6,
  float32_LSW_MSW = 7,
}

export enum EngineeringUnit {
  BLANK = 0,
  PSI = 1,
  BAR = 2,
  DEGF = 3,
  DEGC = 4,
  PERCENT = 5,
  PPM = 6,
  V = 7,
  AMP = 8,
  KW = 9,
  KWH = 10,
  HZ = 11,
  GPM = 12,
  FPS = 13,
  PH = 14,
  DEGFD = 15,
  DEGCD = 16,
  MIN = 17,
  HR = 18,
  SEC = 19,
  FC = 20,
  LPM = 21,
  LPS = 22,
  HP = 23,
  RPM = 24,
  LX = 25,
}

export enum DeviceCategory {
  General = 0,
  Evaporation = 1,
  Pack = 2,
  Display = 4,
  HVAC = 8,
  Meter = 16,
  Drive = 32,
  Fan = 64,
  Light = 128,
  Leak = 256,
}

type Enumeration = Record<string, string | number>

/** The members in the order in which they are declared. */
export function optionsOf(enumeration: Enumeration): Option[] {
  return Object.entries(enumeration).flatMap(([label, value]) =>
    typeof value === 'number' ? [{ value, label }] : [],
  )
}

/** The label is empty for a number that is no member. */
export function optionOf(enumeration: Enumeration, value: number): Option {
  return { value, label: String(enumeration[value] ?? '') }
}

/** How many bits of a parameter an alarm may use. */
export function bitWidthOf(storageType: number | undefined) {
  if (storageType === StorageType.S16 || storageType === StorageType.U16) return 16
  return storageType === StorageType.S32 || storageType === StorageType.U32 ? 32 : 1
}

/** "0", "1" and so on: the bits of a register, or the positions in a list. */
export function numberedOptions(count: number): Option<string>[] {
  return Array.from({ length: count }, (_, n) => ({ value: String(n), label: String(n) }))
}

/** The row that a reference to another list points at. "0" is the first; the empty text is none. */
export function positionOf(reference: Choice<string> | undefined) {
  return reference?.value ? Number(reference.value) : undefined
}
