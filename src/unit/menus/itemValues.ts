import { withoutLeadingNumber } from '@/lib/parseLeadingNumber'
import { ConfigurationValueType, getValueType } from './editTypes'
import { type ItemChange, optionValueOf } from './itemChanges'
import { formatSignedDuration, formatTimeDisplay, getHourFormat } from './itemTimes'
import { type ConfigurationItem, toInteger } from './listItem'

// How the value of each kind of row is read for its editor, and written back.

/** Values of `type` on a float. */
enum FloatValueType {
  MDT_FLOAT = 512,
  MDT_FLOAT_DOT1 = 513,
  MDT_FLOAT_DOT2 = 514,
  MDT_FLOAT_DOT3 = 515,
  MDT_FLOAT_DOT4 = 516,
}

/** For a row that names no limit: what a unit can hold. */
const LARGEST_INTEGER = 2 ** 31 - 1

export function getNumberRules(item: ConfigurationItem) {
  const isInteger = getValueType(item) === ConfigurationValueType.INT
  const type = toInteger(item.type)
  const isFixed =
    !isInteger && type >= FloatValueType.MDT_FLOAT_DOT1 && type <= FloatValueType.MDT_FLOAT_DOT4
  const precision = isFixed ? type - FloatValueType.MDT_FLOAT : undefined
  const scale = isInteger ? 1 : 10 ** (precision ?? 1)
  const limit = (text: string | undefined, fallback: number) =>
    Number.isNaN(toInteger(text)) ? fallback : toInteger(text) / scale

  return {
    field: isInteger ? ('iVal' as const) : ('fVal' as const),
    isInteger,
    precision,
    step: isFixed ? 1 / scale : 1,
    min: limit(item.min, -LARGEST_INTEGER),
    max: limit(item.max, LARGEST_INTEGER),
  }
}

/** "°C" of "-12.5 °C". */
export function getUnitText({ value = '' }: ConfigurationItem): string {
  return withoutLeadingNumber(value).replace(/^-/, '').trim()
}

/** None when the row sets no limit. */
export function getMaxLength(item: ConfigurationItem): number | undefined {
  const size = toInteger(item.size)
  return size > 0 ? size - 1 : undefined
}

export interface Choice {
  value: string
  label: string
}

export function getChoices({ listdata = [] }: ConfigurationItem): Choice[] {
  return listdata.map((entry) => ({ value: optionValueOf(entry), label: toLabel(entry._) }))
}

export function getChoiceField(item: ConfigurationItem) {
  return item.iVal ? ('iVal' as const) : ('iti' as const)
}

/** The unit's text counts for more than its number, except in a list of files. */
export function getStoredChoice(
  item: ConfigurationItem,
  choices: readonly Choice[],
  isFileList: boolean,
): Choice {
  const stored = { value: item[getChoiceField(item)] ?? '', label: toLabel(item.value) }
  const byValue = choices.find(({ value }) => value === stored.value)
  if (byValue && (isFileList || byValue.label === stored.label)) return byValue
  return choices.find(({ label }) => label === stored.label) ?? stored
}

function toLabel(text = ''): string {
  return text.replace(/\s+/g, ' ').trim()
}

export function isDurationItem(item: ConfigurationItem): boolean {
  return getValueType(item) === ConfigurationValueType.DURATION
}

/** "01:30" or "-01:30"; nothing when the text is no duration. */
export function parseDuration(text = ''): string | undefined {
  const [, sign, hours, minutes] = /^([+-]?)(\d{1,2}):([0-5]\d)\b/.exec(text.trim()) ?? []
  if (!hours) return undefined
  const length = `${hours.padStart(2, '0')}:${minutes}`
  return sign === '-' && length !== '00:00' ? `-${length}` : length
}

/** `time` is a duration, or a time of day in 24-hour form. */
export function toTimeChange(item: ConfigurationItem, time: string): ItemChange {
  const format = getHourFormat(item)
  return {
    ival: (format === '12' ? time.replace(/^0/, '') : time).replace(':', ''),
    valueProperty: 'value',
    tmpValue: isDurationItem(item) ? formatSignedDuration(time) : formatTimeDisplay(time, format),
  }
}
