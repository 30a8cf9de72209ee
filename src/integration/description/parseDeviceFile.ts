/*
 * Reads a description in the Files page's dialect into a single document that is filled step by
 * step: basic information, then parameters, then alarms. The row readers throw when a field is
 * missing, and `parseDeviceFile` turns that into a parse error beside whatever was stored before.
 * Only an unknown alarm kind also clears the parameters.
 */
import {
  ALARM_MESSAGE_TYPES,
  DEVICE_FILE_LETTERS,
  type DeviceFileAlarm,
  type DeviceFileDocument,
  type DeviceFileParameter,
  DeviceFileStorageType,
} from './deviceFile'
import { ModbusMessageType, optionOf } from './enumerations'
import {
  basicInfoOf,
  fieldAt,
  hasLayout3,
  hasParameterCount,
  isCutOffIn,
  readFlaggedName,
  readInteger,
  readNumber,
  readRows,
  readSharedFields,
  sectionLines,
  UNSUPPORTED_LAYOUT,
} from './reading'

/** The file is most likely of the other dialect, so its parameters are not to be trusted either. */
class UnknownAlarmKind extends Error {}

const FORMAT_ERROR = 'File format error.'

/** Never throws. After a fault among the alarms, the parameters are still given. */
export function parseDeviceFile(text: string | undefined): DeviceFileDocument {
  const document: DeviceFileDocument = {
    description: '',
    model: '',
    deviceGroup: '0',
    parameters: [],
    alarms: [],
    parseError: false,
    parseErrorMessage: '',
  }
  // Copies `document` when called, not when defined, so the result holds what has been filled in
  // by then.
  const failure = (parseErrorMessage: string) => ({
    ...document,
    parseError: true,
    parseErrorMessage,
  })
  if (text === undefined) return failure(FORMAT_ERROR)
  if (!hasLayout3(text)) return failure(UNSUPPORTED_LAYOUT)

  const after = basicInfoOf(text)
  document.model = after('<MODEL>')?.trim() ?? ''
  document.description = after('<INFO>')?.trim() ?? ''
  // A missing or unreadable group becomes "0", and the detour through a number strips blanks: " 2"
  // gives "2".
  document.deviceGroup = String(readNumber(after('<DEVICE_GROUP>')) ?? 0)
  try {
    const parameterLines = wholeSection(text, 'PARAMETER_SECTION')
    // A missing section is accepted as an empty list. One that exists must open with a line such
    // as "2,2,1", the count twice and then 1.
    if (parameterLines && !hasParameterCount(parameterLines)) return failure(FORMAT_ERROR)
    document.parameters = readRows(parameterLines, readParameter)
    document.alarms = readRows(wholeSection(text, 'ALARM_SECTION'), readAlarm)
    return document
  } catch (error) {
    if (error instanceof UnknownAlarmKind) document.parameters = []
    return failure(FORMAT_ERROR)
  }
}

function wholeSection(text: string, name: string) {
  if (isCutOffIn(text, name)) throw new Error('The file is cut off')
  return sectionLines(text, name)
}

function readParameter(fields: string[]): DeviceFileParameter {
  const shared = readSharedFields(fields)
  const letter = fieldAt(fields, 8)
  // The map is searched backwards, from letter to type: "L" gives S32. An unknown letter ends up
  // as STR.
  const storageType = [...DEVICE_FILE_LETTERS].find(([, own]) => own === letter)?.[0]
  return {
    ...shared,
    // Empty, not absent: a row without an address would be left out when the file is saved.
    address: shared.address ?? '',
    storageType: optionOf(DeviceFileStorageType, storageType ?? DeviceFileStorageType.STR),
  }
}

function readAlarm(fields: string[]): DeviceFileAlarm {
  // Reading the name first makes a short row fail as an ordinary error, which keeps the
  // parameters, before its kind is looked at.
  const { isSet, name } = readFlaggedName(fieldAt(fields, 5))
  // An empty kind counts as a coil, but a number outside 1 to 4 rejects the row.
  const kind = readInteger(fields[3]) ?? ModbusMessageType.COILS
  const messageType = ALARM_MESSAGE_TYPES.find(({ value }) => value === kind)
  if (!messageType) throw new UnknownAlarmKind()
  return {
    address: readNumber(fieldAt(fields, 2)) ?? '',
    name,
    messageType,
    bit: { value: fieldAt(fields, 4), label: '' },
    negated: isSet,
  }
}
