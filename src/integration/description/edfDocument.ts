import {
  type Choice,
  type NumberEntry,
  type Option,
  positionOf,
  Rz2DataType,
  StorageType,
} from './enumerations'

/** A device description: what tells a unit how to talk to another maker's Modbus device. */
export interface EdfDocument {
  basicInfo: { model: string; description: string; version: string; deviceCategory: Option }
  groups: EdfGroup[]
  parameters: EdfParameter[]
  alarms: EdfAlarm[]
  dynlists: EdfDynList[]
  parseError: boolean
  parseErrorMessage: string
}

export interface DeviceDefinitionForm
  extends Omit<EdfDocument, 'parseError' | 'parseErrorMessage'> {
  /** Without extension. */
  fileName: string
}

export interface EdfParameter {
  address?: NumberEntry
  description?: string
  storageType?: Choice
  unit?: Choice
  min?: NumberEntry
  max?: NumberEntry
  def?: NumberEntry
  readonly?: boolean
  logEnabled?: boolean
  /** The editor has no field for it, but carries it from file to file. */
  conversion?: Choice
  swapMode?: Choice
  messageType?: Choice
  /** A position in `dynlists`. */
  dynlistIndex?: Choice<string>
  /** A position in `groups`. Without one, the parameter stands in the first group. */
  groupIndex?: Choice<string>
  deviceSpecificTags?: Option[]
}

export interface EdfAlarm {
  /** A position in `parameters`. */
  parameterIdx?: Choice<string>
  bit?: Choice<string>
  negated?: boolean
  name?: string
}

export interface EdfDynList {
  name?: string
  /** "Off:0; On:1" */
  list?: string
}

export interface EdfGroup {
  name?: string
  invisible?: boolean
}

/** The two type letters of a parameter row. The first tells the types apart. */
export const TYPE_LETTERS = new Map<StorageType | undefined, [Rz2DataType, Rz2DataType]>([
  [StorageType.U1, [Rz2DataType.RZ2_BOOL, Rz2DataType.RZ2_BOOL]],
  [StorageType.F16, [Rz2DataType.RZ2_FLOAT, Rz2DataType.RZ2_FLOAT]],
  [StorageType.F32, [Rz2DataType.RZ2_IEEE754, Rz2DataType.RZ2_FLOAT]],
  [StorageType.S16, [Rz2DataType.RZ2_INT16, Rz2DataType.RZ2_INT16]],
  [StorageType.S32, [Rz2DataType.RZ2_INT32, Rz2DataType.RZ2_INT32]],
  [StorageType.U16, [Rz2DataType.RZ2_UINT16, Rz2DataType.RZ2_UINT16]],
  [StorageType.U32, [Rz2DataType.RZ2_UINT32, Rz2DataType.RZ2_UINT32]],
])

export function emptyEdfDocument(): EdfDocument {
  return {
    basicInfo: { model: '', description: '', version: '', deviceCategory: { value: 0, label: '' } },
    groups: [],
    parameters: [],
    alarms: [],
    dynlists: [],
    parseError: false,
    parseErrorMessage: '',
  }
}

export type ReferenceField = 'parameterIdx' | 'dynlistIndex' | 'groupIndex'

/**
 * The rows after a row has left the list that their `field` points into. References to later rows
 * follow those rows, and one to the removed row becomes unset.
 */
export function followRemoval<Row extends Partial<Record<ReferenceField, Choice<string>>>>(
  rows: readonly Row[],
  field: ReferenceField & keyof Row,
  removed: number,
): Row[] {
  return rows.map((row) => {
    const reference: Choice<string> | undefined = row[field]
    const position = positionOf(reference) ?? -1
    if (position === removed) return { ...row, [field]: null }
    if (position > removed)
      return { ...row, [field]: { ...reference, value: String(position - 1) } }
    return row
  })
}
