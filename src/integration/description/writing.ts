// What the writers of both dialects of layout 3 have in common.
import { type Choice, ModbusMessageType, type NumberEntry } from './enumerations'

const PLAIN_DECIMAL = new Intl.NumberFormat('en', {
  useGrouping: false,
  maximumSignificantDigits: 21,
})

/** Never with an exponent, which units do not read. An empty field counts as an absent one. */
export function writeNumber(value: NumberEntry | undefined, absent = 0) {
  return PLAIN_DECIMAL.format(typeof value === 'number' ? value || 0 : absent)
}

type Range = Partial<Record<'def' | 'min' | 'max', NumberEntry>>

/** The default and the limits. What stands in for an empty one gives way to those that were typed. */
export function writeRange({ def, min, max }: Range) {
  const typed = [def, min, max].filter((entry) => typeof entry === 'number')
  const lowest = typeof min === 'number' ? min : Math.min(-100, ...typed)
  const highest = typeof max === 'number' ? max : Math.max(100, ...typed)
  const within = Math.min(Math.max(0, lowest), highest)
  return [writeNumber(def, within), writeNumber(lowest), writeNumber(highest)]
}

/** Rows count from 1. */
export function rowNumber(position: number, digits: number) {
  return String(position + 1).padStart(digits, '0')
}

export function joinRow(fields: readonly (string | number)[]) {
  return fields.join(',\t')
}

const NAME_FIELD = 14

/** From the name on, the fields stand a blank further apart. */
export function joinParameterRow(fields: readonly (string | number)[]) {
  return [joinRow(fields.slice(0, NAME_FIELD + 1)), ...fields.slice(NAME_FIELD + 1)].join(', \t')
}

export function writeNameField(parameter: {
  readonly?: boolean
  description?: string
  conversion?: Choice
}) {
  const { readonly, description = '', conversion } = parameter
  return `${readonly ? 'R' : 'W'}| ${description}| ${conversion?.value ?? 0}`
}

/** The Modbus function code that writes a single coil, or a single register. */
export function writeFunctionOf(messageType: Choice | undefined) {
  return messageType?.value === ModbusMessageType.COILS ? 5 : 6
}

export function alarmNameOf({ name }: { name?: string }, position: number) {
  return name || `Alarm ${position}`
}

export function section(name: string, lines: readonly (string | number)[]) {
  return [`<${name}_START>`, ...lines, `<${name}_END>`].join('\n')
}

export function countedSection(name: string, rows: readonly string[]) {
  return section(name, [rows.length, ...rows])
}

export function parameterSection(rows: readonly string[]) {
  return section('PARAMETER_SECTION', [`${rows.length},${rows.length},1`, ...rows])
}

/** The whole file around its blocks, which an empty line keeps apart. */
export function descriptionFile(fileVersion: number, blocks: readonly string[]) {
  const all = [
    `<EDF_FILE_VERSION> ${fileVersion}\n<EDF_FILE_LAYOUT_TYPE> 3`,
    '<BASE_DESCRIPTION_START>',
    ...blocks,
    '<BASE_DESCRIPTION_END>',
    '<EDF_EOF> ------------\n',
  ]
  return withCrLf(all.join('\n\n'))
}

export function withCrLf(text: string) {
  return text.replaceAll('\n', '\r\n')
}
