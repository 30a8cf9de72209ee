/*
 * Turns the content of a device file into description text of file version 1 and saves it as an
 * .ed3 file. Parameters and alarms without an address are left out, and the rest become numbered
 * rows between fixed sections. The columns are positional, so each row function has to keep its
 * fields in order and fill the unused ones. saveDescription takes any finished text and serves the
 * other writer's output too.
 */
import { saveFile } from '@/lib/saveFile'
import {
  DEVICE_FILE_LETTERS,
  type DeviceFileAlarm,
  type DeviceFileContent,
  DeviceFileGroup,
  type DeviceFileParameter,
} from './deviceFile'
import { Rz2DataType } from './enumerations'
import {
  alarmNameOf,
  countedSection,
  descriptionFile,
  joinParameterRow,
  joinRow,
  parameterSection,
  rowNumber,
  section,
  writeFunctionOf,
  writeNameField,
  writeNumber,
  writeRange,
} from './writing'

type NamedDeviceFile = Partial<DeviceFileContent> & { fileName?: string }

const GROUP_NAMES = ['Alarms', 'Writable Parameters', 'Read only Parameters']
/**
 * There are 16 rows whatever the file holds: the first is "01,    0|Alarms", and from the fourth
 * on they read "1|Not used".
 */
const GROUP_ROWS = Array.from({ length: 16 }, (_, position) => {
  const name = GROUP_NAMES[position]
  return `${rowNumber(position, 2)},    ${name ? `0|${name}` : '1|Not used'}`
})

export function writeDeviceFile(file: NamedDeviceFile) {
  saveDescription(deviceFileText(file), file.fileName)
}

/** Of either dialect. */
export function saveDescription(text: string, fileName: string | undefined) {
  // An empty name falls back to "file" just as an absent one does.
  saveFile(new Blob([text], { type: 'text/plain;charset=utf-8' }), `${fileName || 'file'}.ed3`)
}

export function deviceFileText(file: NamedDeviceFile) {
  const { fileName = '', model = '', description = '', parameters = [], alarms = [] } = file
  // Filtering comes before the rows are numbered, so the numbers have no gaps and agree with the
  // count above them. An address of 0 stays in.
  const hasAddress = (row: { address?: unknown }) => row.address !== undefined
  return descriptionFile(1, [
    section('BASICINFO_SECTION', [
      `<MODEL> ${model}`,
      `<NAME> ${fileName}`,
      '<CATEGORY> 1',
      '<SUBCATEGORY> 0',
      '<BOARD_TYPE> 86',
      '<VERSION> 1',
      `<INFO> ${description}`,
      `<DEVICE_GROUP> ${file.deviceGroup ?? DeviceFileGroup.Miscellaneous}`,
    ]),
    countedSection('GROUPTEXT_SECTION', GROUP_ROWS),
    countedSection('XMLNAME_SECTION', []),
    parameterSection(parameters.filter(hasAddress).map(parameterRow)),
    countedSection('ALARM_SECTION', alarms.filter(hasAddress).map(alarmRow)),
    countedSection('DYN_LIST', []),
    section('DEVICE_SPECIFIC', []),
  ])
}

/**
 * The name must remain the fifteenth field, because joinParameterRow changes the separator after
 * it. The default is cut from the range and a 0 stands in its place. A read-only parameter goes to
 * group 2 and gets write function 0, a writable one goes to group 1; counted from 0, these are the
 * places in GROUP_NAMES.
 */
function parameterRow(parameter: DeviceFileParameter, position: number) {
  const { unit, readonly, logEnabled, storageType, conversion, messageType } = parameter
  const address = writeNumber(parameter.address)
  const letter = DEVICE_FILE_LETTERS.get(storageType?.value) ?? Rz2DataType.RZ2_STR16
  return joinParameterRow([
    rowNumber(position, 3),
    unit?.value ?? 0,
    readonly || logEnabled ? 6 : 0,
    0,
    0,
    address,
    address,
    letter,
    letter,
    0,
    ...writeRange(parameter).slice(1),
    readonly ? 2 : 1,
    0,
    writeNameField(parameter),
    conversion?.value ?? 0,
    messageType?.value ?? 0,
    readonly ? 0 : writeFunctionOf(messageType),
  ])
}

/**
 * The alarm carries its own address and message type instead of pointing to a parameter row. An
 * absent message type leaves an empty field, so the later ones keep their places.
 */
function alarmRow(alarm: DeviceFileAlarm, position: number) {
  return joinRow([
    rowNumber(position, 3),
    0,
    writeNumber(alarm.address),
    alarm.messageType?.value ?? '',
    alarm.bit?.value ?? 0,
    `${alarm.negated ? 1 : 0}| ${alarmNameOf(alarm, position)}`,
  ])
}
