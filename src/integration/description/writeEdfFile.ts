/*
 * Writes the edited device definition as description text of file version 10. The parameters are
 * filtered once, and both their rows and the tag lines are made from that same list, so that the
 * numbers in the tags meet the right rows. Groups and parameters always get a section; alarms,
 * label lists and tags get one only if there are any. Rows refer to each other by number, which
 * numberOf derives from the choices in the form.
 */
import {
  type DeviceDefinitionForm,
  type EdfAlarm,
  type EdfDynList,
  type EdfGroup,
  type EdfParameter,
  TYPE_LETTERS,
} from './edfDocument'
import { type Choice, positionOf, Rz2DataType } from './enumerations'
import { toCommaFields } from './labelLists'
import { COUNTED_DEVICE_SPECIFIC_TAGS, DeviceSpecificTag } from './tags'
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

/**
 * Stands directly above the parameter section, on a line of its own.
 */
const COLUMN_TITLES =
  'FPN  U  X  L scaling  CID   VID m 2          def          min          max gp exp RW name'

/** The text of an .ed3 file. Check the description first: a comma in a name would break its row. */
export function writeEdfFile(
  document: Partial<DeviceDefinitionForm>,
  category?: Choice<number | string>,
) {
  const { fileName = '', basicInfo, groups = [], alarms = [], dynlists = [] } = document
  // Alarms refer to positions in the form's unfiltered list. The two agree as long as each
  // parameter has an address, which the validation demands.
  const parameters = document.parameters?.filter(({ address }) => address !== undefined) ?? []
  const tags = tagLines(parameters)

  const blocks = [
    section('BASICINFO_SECTION', [
      `<MODEL> ${basicInfo?.model ?? ''}`,
      `<NAME> ${fileName}`,
      '<BOARD_TYPE> 86',
      `<VERSION> ${basicInfo?.version || 1}`,
      `<INFO> ${basicInfo?.description ?? ''}`,
      `<CATEGORY> ${category?.value ?? 0}`,
      '<SUBCATEGORY> 0',
      '<SER> 0',
    ]),
    countedSection('GROUPTEXT_SECTION', groups.map(groupRow)),
    `${COLUMN_TITLES}\n${parameterSection(parameters.map(parameterRow))}`,
  ]
  // An empty list gives no section at all, not one with a count of 0.
  if (alarms.length > 0) blocks.push(countedSection('ALARM_SECTION', alarms.map(alarmRow)))
  if (dynlists.length > 0) blocks.push(countedSection('DYN_LIST', dynlists.map(labelListRow)))
  if (tags.length > 0) blocks.push(section('DEVICE_SPECIFIC', tags))
  return descriptionFile(10, blocks)
}

function groupRow({ name = '', invisible }: EdfGroup, position: number) {
  return joinRow([rowNumber(position, 2), `${invisible ? 1 : 0}| ${name}`])
}

/**
 * The type takes two columns, so the fallback is a pair as well; a single letter would shift the
 * fields behind it. The name must stay the fifteenth field, where joinParameterRow changes the
 * separator.
 */
function parameterRow(parameter: EdfParameter, position: number) {
  const { unit, logEnabled, storageType, swapMode, messageType } = parameter
  return joinParameterRow([
    rowNumber(position, 3),
    unit?.value ?? 0,
    logEnabled ? 6 : 0,
    numberOf(parameter.dynlistIndex),
    0,
    0,
    writeNumber(parameter.address),
    ...(TYPE_LETTERS.get(storageType?.value) ?? [Rz2DataType.RZ2_UINT16, Rz2DataType.RZ2_UINT16]),
    ...writeRange(parameter),
    parameter.groupIndex?.value || 0,
    1,
    writeNameField(parameter),
    swapMode?.value ?? 0,
    messageType?.value ?? 0,
    writeFunctionOf(messageType),
  ])
}

/**
 * Points to its parameter by row number: the choice "0" is written as 1, and no choice as 0.
 */
function alarmRow(alarm: EdfAlarm, position: number) {
  return joinRow([
    rowNumber(position, 3),
    0,
    numberOf(alarm.parameterIdx),
    alarm.bit?.value ?? 0,
    alarm.negated ? 1 : 0,
    `0|${alarmNameOf(alarm, position)}`,
  ])
}

/**
 * Unlike the other rows, this one is joined by bare commas. The first list, "Mode" with "Off:0;
 * On:1", begins "01,e,Mode,2," and its labels follow. A list without a name in that place would be
 * called Dyn_01.
 */
function labelListRow({ name, list = '' }: EdfDynList, position: number) {
  const number = rowNumber(position, 2)
  const entryCount = list.split(';').length
  return [number, 'e', name || `Dyn_${number}`, entryCount, toCommaFields(list).trim()].join(',')
}

/** Label lists and parameters count from 1 in the file, and 0 is none. Groups count from 0. */
function numberOf(reference: Choice<string> | undefined) {
  return (positionOf(reference) ?? -1) + 1
}

function tagLines(parameters: readonly EdfParameter[]) {
  // A map keeps the order of insertion, so the lines follow the order in which the tags are first
  // met.
  const carriers = new Map<number, number[]>()
  for (const [position, { deviceSpecificTags = [] }] of parameters.entries()) {
    for (const { value: tag } of deviceSpecificTags) {
      carriers.set(tag, [...(carriers.get(tag) ?? []), position + 1])
    }
  }
  return [...carriers].map(([tag, numbers]) => {
    // A counted tag puts the number of its parameters first. Tag 1 on parameters 1 and 3 gives the
    // values "2 1 3", while tag 105 on parameter 4 gives just "4".
    const values = COUNTED_DEVICE_SPECIFIC_TAGS.includes(tag)
      ? [numbers.length, ...numbers]
      : numbers
    // The name comes from the enum and not from the chosen label, which differs for one tag.
    return `<${String(tag).padStart(4, '0')}_${DeviceSpecificTag[tag]}> ${values.join(' ')} `
  })
}
