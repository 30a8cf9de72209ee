/*
 * Parses an EDF text into a document whose rows refer to each other by position in their lists.
 * The layout is checked first, then the basic information is read, then the lists, with parameters
 * before alarms because an alarm takes its label and highest bit from its parameter. Faults are
 * thrown from any depth and become a message in `parseEdfFile`. Spare groups are dropped last, and
 * the parameters' references are shifted to match.
 */
import {
  type EdfAlarm,
  type EdfDocument,
  type EdfDynList,
  type EdfGroup,
  type EdfParameter,
  emptyEdfDocument,
  followRemoval,
  TYPE_LETTERS,
} from './edfDocument'
import {
  bitWidthOf,
  DeviceCategory,
  type Option,
  optionOf,
  positionOf,
  StorageType,
} from './enumerations'
import {
  basicInfoOf,
  fieldAt,
  hasLayout3,
  hasParameterCount,
  isCutOffIn,
  readFlaggedName,
  readInteger,
  readNumber,
  readOption,
  readRows,
  readSharedFields,
  sectionLines,
  UNSUPPORTED_LAYOUT,
} from './reading'
import { DeviceSpecificTag } from './tags'

/** A fault that has a message of its own. */
class FormatError extends Error {}

const INTERNAL_ERROR = 'Internal Error'
const OPTIONAL_LISTS = ['GROUPTEXT_SECTION', 'ALARM_SECTION', 'DYN_LIST', 'DEVICE_SPECIFIC']

/** Never throws: a failure stands in `parseError`. A file that could not be read has no text. */
export function parseEdfFile(text: string | undefined): EdfDocument {
  const document = emptyEdfDocument()
  const failure = (parseErrorMessage: string) => ({
    ...document,
    parseError: true,
    parseErrorMessage,
  })
  try {
    if (text === undefined) throw new FormatError(INTERNAL_ERROR)
    if (!hasLayout3(text)) return failure(UNSUPPORTED_LAYOUT)
    document.basicInfo = readBasicInfo(text)
    // The lists are merged only after all of them have been read, so a failure never returns some
    // of them.
    return { ...document, ...readLists(text) }
  } catch (error) {
    return failure(
      `File format error: ${error instanceof FormatError ? error.message : INTERNAL_ERROR}`,
    )
  }
}

function readBasicInfo(text: string): EdfDocument['basicInfo'] {
  const after = basicInfoOf(text)
  // Skips the one character between tag and value. A category of 16 is then labelled Meter, and a
  // missing one becomes 0 without a label.
  const category = readNumber(after('<CATEGORY>')?.slice(1))
  return {
    model: after('<MODEL>')?.trim() ?? '',
    description: after('<INFO>')?.slice(1) ?? '',
    version: after('<VERSION>')?.trim() ?? '',
    deviceCategory:
      category === undefined ? { value: 0, label: '' } : optionOf(DeviceCategory, category),
  }
}

function readLists(text: string) {
  const groupRows = readRows(sectionLines(text, 'GROUPTEXT_SECTION'), readGroup)
  const parameters = readParameters(text)
  const alarms = readRows(sectionLines(text, 'ALARM_SECTION'), (row) => readAlarm(row, parameters))
  const dynlists = readRows(sectionLines(text, 'DYN_LIST'), readLabelList)
  // A section without its end mark was read as empty above, so it has to be caught here. Coming
  // after the parameters, this check leaves their more specific messages the first say.
  if (OPTIONAL_LISTS.some((name) => isCutOffIn(text, name))) throw new FormatError(INTERNAL_ERROR)
  return { ...withoutSpareGroups(groupRows, parameters), alarms, dynlists }
}

interface GroupRow {
  group: EdfGroup
  /** Files fill their group table up with such rows. */
  isSpare: boolean
}

function readGroup(fields: string[]): GroupRow {
  const isSpare = fields.some((field) => field.includes('Not used'))
  // A spare row may be just "04,Not used". Without a bar, `readFlaggedName` would throw on it.
  if (isSpare && !fields[1]?.includes('|')) return { group: { name: 'Not used' }, isSpare }
  const { isSet, name } = readFlaggedName(fieldAt(fields, 1))
  return { group: { name, invisible: isSet }, isSpare }
}

function withoutSpareGroups(rows: GroupRow[], allParameters: EdfParameter[]) {
  // A parameter without a group counts for position 0, which keeps a spare first row in place for
  // it.
  const used = new Set(allParameters.map(({ groupIndex }) => positionOf(groupIndex) ?? 0))
  const groups: EdfGroup[] = []
  let parameters = allParameters
  for (const [position, { group, isSpare }] of rows.entries()) {
    if (isSpare && !used.has(position)) {
      // `groups.length` is where the spare row stands after the earlier removals; `position` would
      // be too high by their number. With rows spare, Main, spare, Last, a reference to 3 becomes
      // 2 and then 1.
      parameters = followRemoval(parameters, 'groupIndex', groups.length)
    } else groups.push(group)
  }
  return { groups, parameters }
}

function readParameters(text: string) {
  const lines = sectionLines(text, 'PARAMETER_SECTION')
  if (!lines) throw new FormatError('Parameter Section not found.')
  if (!hasParameterCount(lines)) throw new FormatError('Invalid parameter size')
  const tags = readTags(text)

  return readRows(lines, (fields, position): EdfParameter => {
    if (fields.length < 15) throw new FormatError('Invalid Parameter entry')
    const letter = fieldAt(fields, 7)
    const storageType = [...TYPE_LETTERS].find(([, [first]]) => first === letter)?.[0]
    // List numbers start at 1 in the file and 0 means none, so 2 becomes position "1" and 0 the
    // empty text.
    const listNumber = readInteger(fields[3]) ?? 0
    return {
      ...readSharedFields(fields),
      storageType: optionOf(StorageType, storageType ?? StorageType.U16),
      def: readNumber(fieldAt(fields, 9)),
      swapMode: readOption(fieldAt(fields, 15)),
      dynlistIndex: { value: listNumber > 0 ? String(listNumber - 1) : '', label: '' },
      groupIndex: { value: fieldAt(fields, 12), label: '' },
      deviceSpecificTags: tags.get(position + 1),
    }
  })
}

/** By the number of the parameter that carries them. */
function readTags(text: string) {
  const tags = new Map<number | undefined, Option[]>()
  for (const line of sectionLines(text, 'DEVICE_SPECIFIC') ?? []) {
    // The four digits behind the opening bracket are the tag number: "0109" gives 109. Without
    // digits, -1 matches no member, and the line is skipped like one with an unknown tag.
    const tag = optionOf(DeviceSpecificTag, readInteger(line.slice(1, 5)) ?? -1)
    if (!tag.label) continue
    const [, first, ...others] = line.trim().split(/\s+/).map(readInteger)
    // A lone number is the parameter itself. With more, the first is a count: "2 1 3" means
    // parameters 1 and 3, and numbers beyond the count are ignored.
    for (const number of others.length === 0 ? [first] : others.slice(0, first ?? 0)) {
      const carried = tags.get(number) ?? []
      carried.push(tag)
      tags.set(number, carried)
    }
  }
  return tags
}

function readAlarm(fields: string[], parameters: readonly EdfParameter[]): EdfAlarm {
  if (fields.length < 4) throw new FormatError('Invalid Alarm entry')
  // Parameter numbers start at 1. A 0 or an unreadable field gives -1, which finds no parameter
  // and leaves the reference unset.
  const position = (readInteger(fields[2]) ?? 0) - 1
  const parameter = parameters[position]
  const bit = readInteger(fields[3])
  // A U16 parameter allows bits up to 15, so 20 is lowered to 15. Without a parameter the width is
  // 1 and the bit becomes 0.
  const lastBit = bitWidthOf(parameter?.storageType?.value) - 1
  return {
    parameterIdx: parameter && { value: String(position), label: parameter.description ?? '' },
    bit: bit === undefined ? undefined : { value: String(Math.min(bit, lastBit)), label: '' },
    negated: fieldAt(fields, 4) === '1',
    name: readFlaggedName(fieldAt(fields, 5)).name,
  }
}

function readLabelList(fields: string[]): EdfDynList {
  if (fields.length < 5) throw new FormatError('Invalid DynList Entry')
  // From the fifth field on, names and values alternate: "Off,0,On,1" is joined to "Off:0; On:1;
  // ", and the last two characters are cut off. A single empty field gives ":" and so an empty
  // list.
  const entries = fields.slice(4).map((field, position) => field + (position % 2 ? '; ' : ':'))
  return { name: fieldAt(fields, 2), list: entries.join('').slice(0, -2) }
}
