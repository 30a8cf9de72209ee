import Papa from 'papaparse'

export type CsvRow = Record<string, string>

/**
 * One record for each line after the header, with trimmed cells in column order. A column's key is
 * its header name in lower case and without white space, or `positionKey` when it has no name.
 * An empty line before the end still gives a record, since reports are read by line number.
 */
export function parseCsv(text: string): CsvRow[] {
  const [header = [], ...lines] = Papa.parse<string[]>(text.trimEnd(), { delimiter: ',' }).data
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

/** Quotes only the cells that need it. Lines end in a line feed, the last one in nothing. */
export function formatCsv(lines: (string | undefined)[][]): string {
  return Papa.unparse(lines, { newline: '\n' })
}
