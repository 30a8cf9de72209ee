/*
 * Checks a device definition before it is saved or sent, and returns field errors, findings about
 * the whole definition and a summary that is set when there is either. Small checks return pairs
 * of field and message, which inRows turns into paths such as "alarms[2].bit". The order of these
 * pairs is part of the result: a more specific check comes after the general one for the same
 * field. Missing tags, repeated tags and overfull groups are worked out apart from the fields and
 * become one line each.
 */
import type { Translate } from '@/lib/text'
import type { DeviceDefinitionForm, EdfAlarm, EdfGroup, EdfParameter } from './edfDocument'
import {
  bitWidthOf,
  type Choice,
  DeviceCategory,
  ModbusMessageType,
  type NumberEntry,
  positionOf,
  StorageType,
} from './enumerations'
import { toCommaFields } from './labelLists'
import { COUNTED_DEVICE_SPECIFIC_TAGS, DeviceSpecificTag, REQUIRED_TAGS } from './tags'
import { findWrongNumbers } from './wrongNumbers'

export interface FieldFault {
  type: 'custom'
  /** The field's path: "alarms[2].bit". */
  name: string
  /**
   * Can hold two lines, when a text has both wrong characters and a wrong length.
   */
  message: string
}

export interface ValidationResult {
  /** Nothing may be saved or sent while there is one. */
  summary?: string
  /** What belongs to no single field, a line for each finding. */
  explanation?: string
  /** Of two for one field, the later is the one to show. */
  errors: FieldFault[]
}

/** A field, and its message if it breaks the rule. */
type Finding = [field: string, message: string | false]

interface TextRule {
  /**
   * Must stay without the global flag, since `test` would then remember its position from one text
   * to the next.
   */
  characters: RegExp
  longest: number
}

/**
 * None of the three rules admits a comma or a semicolon, which would split a row or a label list.
 */
const FILE_NAME: TextRule = { characters: /^[\w.-]+$/, longest: 8 }
const PLAIN_NAME: TextRule = { characters: /^[A-Za-z\d&/() -]+$/, longest: 20 }
const EXTENDED_NAME: TextRule = { characters: /^[\w&/() .°+-]+$/, longest: 40 }
/**
 * The limit itself is allowed: 50 parameters pass and 51 do not.
 */
const MOST_IN_A_GROUP = 50

export function validateDeviceDefinition(
  form: Partial<DeviceDefinitionForm>,
  category: Choice<number | string> | undefined,
  t: Translate,
): ValidationResult {
  const { fileName, parameters = [], alarms = [], dynlists = [], groups = [] } = form
  // An address typed as "0x10" passes the check for a missing one, and findWrongNumbers then
  // reports it. Label lists are gone through twice, so that the findings about single labels come
  // after the one about a missing list.
  const findings: Finding[] = [
    ['fileName', checkName(fileName, FILE_NAME, t)],
    ...inRows('parameters', parameters, (parameter) => checkParameter(parameter, t)),
    ...findWrongNumbers({ parameters }).map((name): Finding => [name, t('t5250')]),
    ...inRows('alarms', alarms, (alarm) => checkAlarm(alarm, parameters, t)),
    ...inRows('dynlists', dynlists, ({ name, list }) => [
      ['name', checkName(name, EXTENDED_NAME, t)],
      ['list', !list && t('t3268', { field: t('t3252') })],
    ]),
    ...inRows('dynlists', dynlists, ({ list = '' }) => checkLabels(list, t)),
    ...inRows('groups', groups, ({ name }) => [['name', checkName(name, PLAIN_NAME, t)]]),
  ]
  // A text without fault gives an empty message, which is dropped here just like false.
  const errors = findings.flatMap(([name, message]): FieldFault[] =>
    message ? [{ type: 'custom', name, message }] : [],
  )

  // The chosen value may be text, while REQUIRED_TAGS is looked up by number. Without a category
  // General applies, which requires no tags.
  const missing = missingTags(parameters, Number(category?.value ?? DeviceCategory.General))
  const repeated = repeatedTags(parameters)
  const overfull = overfullGroups(groups, parameters)
  const lines = [
    missing.length > 0 && t('t3275', { taglist: missing.map(quoted).join(', ') }),
    repeated.length > 0 && t('t3300', { taglist: repeated.map(quoted).join(',  ') }),
    overfull.length > 0 &&
      t('t3276', { grouplist: overfull.join(', '), lim: String(MOST_IN_A_GROUP) }),
  ].filter(Boolean)

  // The summary is also set when only the explanation has lines, so a caller must not rely on the
  // errors alone.
  return {
    summary: errors.length > 0 || lines.length > 0 ? t('t3277') : undefined,
    explanation: lines.join('\n') || undefined,
    errors,
  }
}

function inRows<Row>(list: string, rows: readonly Row[], check: (row: Row) => Finding[]) {
  return rows.flatMap((row, position) =>
    check(row).map(([field, message]): Finding => [`${list}[${position}].${field}`, message]),
  )
}

/**
 * An address of 0 counts as missing, as an empty one does. The two findings for the storage type
 * exclude each other: it is either absent or too wide.
 */
function checkParameter(parameter: EdfParameter, t: Translate): Finding[] {
  const { address, description, storageType, messageType, swapMode, min, max, def } = parameter
  const isSingleBit =
    messageType?.value === ModbusMessageType.COILS ||
    messageType?.value === ModbusMessageType.DISCRETE_INPUT
  const isTooWide = isSingleBit && Boolean(storageType) && storageType?.value !== StorageType.U1
  return [
    ['address', !address && isRequired('t3274', t)],
    ['description', checkName(description, PLAIN_NAME, t)],
    ['storageType', !storageType && isRequired('t3251', t)],
    // In a file, 0 stands for none.
    ['messageType', !messageType?.value && isRequired('t3256', t)],
    ['swapMode', !swapMode && isRequired('t3258', t)],
    ['max', exceeds(min, max) && t('t3269')],
    ['def', (exceeds(def, max) || exceeds(min, def)) && t('t3270')],
    ['storageType', isTooWide && t('t3271', { reg: 'U1', mt: t('t3256') })],
  ]
}

function checkAlarm(alarm: EdfAlarm, parameters: readonly EdfParameter[], t: Translate): Finding[] {
  // Position -1 finds nothing, so a missing choice and one that points past the end of the list
  // both count as no parameter.
  const parameter = parameters[positionOf(alarm.parameterIdx) ?? -1]
  const bit = positionOf(alarm.bit) ?? -1
  // The form keeps a bit when its parameter becomes narrower, and that alarm would never come.
  const width = parameter ? bitWidthOf(parameter.storageType?.value) : Number.POSITIVE_INFINITY
  // Without a parameter the width is infinite, so the bit is reported only if none is chosen. With
  // a width of 1, bit 0 passes and bit 1 is reported.
  return [
    ['parameterIdx', !parameter && isRequired('t119', t)],
    ['name', checkName(alarm.name, EXTENDED_NAME, t)],
    ['bit', (bit < 0 || bit >= width) && isRequired('t944', t)],
  ]
}

/**
 * Names and values are checked alike, as fields of one flat list. "Off:0; On:1" passes, while
 * "0:1; 1:0" is refused because a name may not recur as a value either.
 */
function checkLabels(list: string, t: Translate): Finding[] {
  const fields = toCommaFields(list).split(',')
  // Either would shift every name and value behind it.
  const isShifted =
    list.includes(',') || list.split(';').some((entry) => entry.split(':').length !== 2)
  // An entry must have exactly one colon: "A:B:1" splits into three and "On" into one. The empty
  // list would fail that test as well, so it is excluded and keeps the message that a field is
  // required.
  const messages = [
    ...fields.map((field) =>
      field === '' ? isRequired('t77', t) : checkText(field.trim(), EXTENDED_NAME, t),
    ),
    new Set(fields).size < fields.length && t('t3284'),
    list !== '' && isShifted && t('t3272'),
  ]
  return messages.map((message) => ['list', message])
}

function missingTags(parameters: readonly EdfParameter[], category: number) {
  // The tag must occur exactly once within one parameter. A second parameter with the same tag
  // does not make it missing; that is left to repeatedTags.
  const holdsOnce = ({ deviceSpecificTags = [] }: EdfParameter, tag: number) =>
    deviceSpecificTags.filter(({ value }) => value === tag).length === 1
  return (REQUIRED_TAGS[category] ?? [])
    .filter((tag) => !parameters.some((parameter) => holdsOnce(parameter, tag)))
    .map((tag) => DeviceSpecificTag[tag])
}

/** By number: one tag has another name when it is chosen than when it is read. */
function repeatedTags(parameters: readonly EdfParameter[]) {
  // The filter counts as it goes and lets a tag through only at its second occurrence. A tag met
  // three times is thus named once, with the label it has at the second.
  const timesMet = new Map<number, number>()
  return parameters
    .flatMap(({ deviceSpecificTags = [] }) => deviceSpecificTags)
    .filter(({ value }) => {
      timesMet.set(value, (timesMet.get(value) ?? 0) + 1)
      return timesMet.get(value) === 2 && !COUNTED_DEVICE_SPECIFIC_TAGS.includes(value)
    })
    .map(({ label }) => label)
}

function overfullGroups(groups: readonly EdfGroup[], parameters: readonly EdfParameter[]) {
  // A parameter without a group counts towards the first one, which matches the 0 that is written
  // for it in the file.
  const places = parameters.map(({ groupIndex }) => positionOf(groupIndex) ?? 0)
  return groups
    .filter((_, position) => places.filter((place) => place === position).length > MOST_IN_A_GROUP)
    .map(({ name = '' }) => name)
}

/**
 * An empty name gets the message for a required field only, not those about characters and length.
 */
function checkName(name: string | undefined, rule: TextRule, t: Translate) {
  return name ? checkText(name, rule, t) : isRequired('t76', t)
}

function checkText(text: string, { characters, longest }: TextRule, t: Translate) {
  // Spreading the text counts code points, so a character made of two UTF-16 units counts once.
  const hasBadLength = text === '' || [...text].length > longest
  return [
    !characters.test(text) && t('t3272'),
    hasBadLength && t('t3273', { lim: String(longest) }),
  ]
    .filter(Boolean)
    .join('\n')
}

function isRequired(labelKey: string, t: Translate) {
  return t('t3268', { field: t(labelKey) })
}

/**
 * Applies only when both are numbers: an empty or mistyped limit never makes another field wrong.
 * Equal values pass.
 */
function exceeds(one: NumberEntry | undefined, other: NumberEntry | undefined) {
  return typeof one === 'number' && typeof other === 'number' && one > other
}

function quoted(name: string) {
  return `'${name}'`
}
