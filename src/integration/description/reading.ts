// What the readers of both dialects of layout 3 have in common. What is missing throws.
import type { Option } from './enumerations'

export const UNSUPPORTED_LAYOUT = 'Unsupported EDF Layout type'

const LARGEST_FILE_BYTES = 5 * 1024 * 1024

/** A file that the user has chosen. It has no text when it is too large or cannot be read. */
export async function readChosenFile(file: File) {
  const text = file.size > LARGEST_FILE_BYTES ? undefined : await file.text().catch(() => undefined)
  return { fileName: file.name.split('.')[0] ?? '', text }
}

export function hasLayout3(text: string) {
  return textAfter(text, '<EDF_FILE_LAYOUT_TYPE>')?.slice(0, 2).trim() === '3'
}

/** The lines of a section that are not blank; nothing when the text has no such section. */
export function sectionLines(text: string, name: string) {
  const start = `<${name}_START>`
  const [from, to] = [text.indexOf(start), text.indexOf(`<${name}_END>`)]
  if (from < 0 || to <= from + start.length) return undefined
  return text
    .slice(from + start.length, to)
    .split(/\r?\n/)
    .filter((line) => line.trim() !== '')
}

/** Such a section would pass for an absent one, and the file for a whole one. */
export function isCutOffIn(text: string, name: string) {
  return text.includes(`<${name}_START>`) && !text.includes(`<${name}_END>`)
}

/** Gives the rest of the line behind a tag of the basic information. The last such line counts. */
export function basicInfoOf(text: string) {
  const lines = sectionLines(text, 'BASICINFO_SECTION') ?? []
  return (tag: string) => textAfter(lines.findLast((line) => line.includes(tag)) ?? '', tag)
}

/** Reads as many rows as the first line says, each cut at its commas. */
export function readRows<Row>(
  lines: readonly string[] | undefined,
  read: (fields: string[], position: number) => Row,
): Row[] {
  if (!lines?.length) return []
  const count = required(readInteger(lines[0]))
  const rows: Row[] = []
  while (rows.length < count) {
    rows.push(read(required(lines[rows.length + 1]).split(','), rows.length))
  }
  return rows
}

export function hasParameterCount([countLine]: readonly string[]) {
  const [count, again, one] = required(countLine).split(',').map(readInteger)
  return count !== undefined && count === again && one === 1
}

export function fieldAt(fields: readonly string[], position: number) {
  return required(fields[position]).trim()
}

/** The fields of a parameter row that mean the same in both dialects. */
export function readSharedFields(fields: readonly string[]) {
  const nameParts = fieldAt(fields, 14).split('|')
  return {
    unit: readOption(fieldAt(fields, 1)),
    logEnabled: fieldAt(fields, 2) === '6',
    address: readNumber(fieldAt(fields, 6)),
    min: readNumber(fieldAt(fields, 10)),
    max: readNumber(fieldAt(fields, 11)),
    readonly: fieldAt(nameParts, 0) === 'R',
    description: fieldAt(nameParts, 1),
    conversion: readOption(nameParts[2]),
    messageType: readOption(fieldAt(fields, 16)),
  }
}

/** A field such as "1| Door open". */
export function readFlaggedName(field: string) {
  return { isSet: /^1\s*\|/.test(field), name: required(textAfter(field, '|')).trim() }
}

/** The whole text as a number. The empty text is 0. */
export function readNumber(text: string | undefined) {
  return Number.isFinite(Number(text)) ? Number(text) : undefined
}

/** The integer with which the text starts. */
export function readInteger(text: string | undefined) {
  const integer = Number.parseInt(text ?? '', 10)
  return Number.isNaN(integer) ? undefined : integer
}

export function readOption(text: string | undefined): Option | undefined {
  const value = readNumber(text)
  return value === undefined ? undefined : { value, label: '' }
}

function textAfter(text: string, mark: string) {
  const start = text.indexOf(mark)
  return start < 0 ? undefined : text.slice(start + mark.length)
}

function required<Value>(value: Value | undefined) {
  if (value === undefined) throw new Error('Something is missing in the file')
  return value
}
