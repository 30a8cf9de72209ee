import Papa from 'papaparse'

export type CsvRow = Record<string, string>

/**
 * One record for each line after the header, with trimmed cells in column order. A column's key is
 * its header name in lower case and without white space, or `positionKey` when it has no name.
 * An empty line before the end still gives a record, since reports are read by line number.
 */
export function parseCsv(text: string): CsvRow[] {
  const [header = [], ...lines] = readLines(text.trimEnd())
  const names = header.map((name) => name.toLowerCase().replace(/\s/g, ''))
  const keys = names.map((name, column) =>
    // A record lists keys that are whole numbers first, which would shift the columns.
    /^\d*$/.test(name) || names.indexOf(name) < column ? positionKey(column) : name,
  )
  return lines.map((cells) =>
    Object.fromEntries(
      cells.map((cell, column) => [keys[column] ?? positionKey(column), cell.trim()]),
    ),
  )
}

/** The key of a column without a name of its own; the first column is 0. */
function positionKey(column: number): string {
  return `column ${column}`
}

// Papa Parse takes one kind of line end for a whole file, and a stray quote costs it every later line.
function readLines(text: string): string[][] {
  const lines: string[][] = []
  for (let start = 0; start < text.length; ) {
    const { cells, end } = readLine(text, start) ?? readPlainLine(text, start)
    lines.push(cells)
    start = end
  }
  return lines
}

/** A cell in quotes or one that does not begin with any, and then what ends it. */
const CELL =
  /(?:[^\S\r\n]*"([^"]*(?:""[^"]*)*)"[^\S\r\n]*|(?![^\S\r\n]*")([^,\r\n]*))(,|\r\n?|\n|$)/y
const PLAIN_LINE = /([^\r\n]*)\r?\n?/y

/** Nothing for a line whose quotes are broken. */
function readLine(text: string, start: number) {
  const cells: string[] = []
  CELL.lastIndex = start
  for (let match = CELL.exec(text); match; match = CELL.exec(text)) {
    const [, quoted, plain = '', ending] = match
    cells.push(quoted?.replaceAll('""', '"') ?? plain)
    if (ending !== ',') return { cells, end: CELL.lastIndex }
  }
  return undefined
}

function readPlainLine(text: string, start: number) {
  PLAIN_LINE.lastIndex = start
  const [, line = ''] = PLAIN_LINE.exec(text) ?? []
  return { cells: line.split(','), end: PLAIN_LINE.lastIndex }
}

/**
 * Quotes only the cells that need it, and puts an apostrophe before a text that a spreadsheet would
 * run as a formula. Lines end in a line feed, the last one in nothing.
 */
export function formatCsv(lines: (string | undefined)[][]): string {
  const guarded = lines.map((cells) => cells.map((cell) => cell && guardFormula(cell)))
  return Papa.unparse(guarded, { newline: '\n' })
}

export function guardFormula(cell: string): string {
  return isFormula(cell) ? `'${cell}` : cell
}

/** A lone dash, or a number or time with its sign and perhaps a unit: "-18.0 °C", "+00:30". */
const SIGNED_VALUE = /^(-|[+-]\.?\d[\d.,:]*(e[+-]\d+)?(\s*[\p{L}°%][\p{L}\p{N}°%/.: ]*)?)$/iu

function isFormula(cell: string): boolean {
  const text = String(cell).trim()
  return /^[=+\-@]/.test(text) && !SIGNED_VALUE.test(text)
}
