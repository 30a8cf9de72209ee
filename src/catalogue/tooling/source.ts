// Reads the hand-kept files of source/; their format is in the README. Whether the cells are valid
// is left to the checker, which sees these tables as it sees installed ones.
import { readdirSync, readFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import type { GroupRow, ParameterRow } from '../rows.ts'

interface SourceTable {
  name: string
  text: string
  origin: string
  /** For reports: where the table is defined. */
  place: string
}

/**
 * A place reads "file:number"; fail() puts it at the head of the message, so an error leads
 * straight to the line.
 */
interface Line {
  text: string
  place: string
}

type Row = Record<keyof ParameterRow, string | number>

const ORIGINS = ['documented', 'inferred', 'example']
/**
 * The cells of a line in params/, in order. There is no cid, so a row keeps the blank row's until
 * a variant step sets one.
 */
const COLUMNS = ['number', 'name', 'type', 'vid', 'default', 'min', 'max', 'group']
const TEXT_CELLS = ['name', 'type', 'cid', 'vid']
const NONE = '-'

/** The members stand in the order in which every table stores them. */
const BLANK_ROW: Row = {
  number: 0,
  name: '',
  type: '',
  cid: '0',
  vid: '',
  default: 0,
  min: 0,
  max: 0,
  group: -1,
}

export function readSource(folder: string): SourceTable[] {
  const parameters = readBaseTables(join(folder, 'params'))
  addVariants(parameters, linesOf(join(folder, 'variants.txt')))
  const layouts = readLayouts(linesOf(join(folder, 'groups.txt')))

  const tables = new Map<string, SourceTable>()
  for (const line of linesOf(join(folder, 'sets.txt'))) {
    // "A | 1=x 2=y | - | documented" gives A_1 and A_2 from the tables x and y, and no A_groups. A
    // line that lacks its last cell fails the origin test.
    const [code, versions = '', layout = '', origin = ''] = line.text.split(/\s*\|\s*/)
    if (!ORIGINS.includes(origin)) fail(line, `the origin must be one of ${ORIGINS.join(', ')}`)
    const add = (ending: string, definitions: Map<string, unknown>, definition: string) => {
      const name = `${code}_${ending}`
      const text = JSON.stringify(lookUp(definitions, definition, line))
      define(tables, name, { name, text, origin, place: `${line.place} (${definition})` }, line)
    }
    for (const pair of versions === NONE ? [] : versions.split(/\s+/)) {
      const [version = '', table = ''] = pair.split('=')
      add(version, parameters, table)
    }
    if (layout !== NONE) add('groups', layouts, layout)
  }
  return [...tables.values()]
}

function readBaseTables(folder: string) {
  const files = readdirSync(folder).filter((file) => file.endsWith('.txt'))
  return new Map(
    files.map((file) => [basename(file, '.txt'), linesOf(join(folder, file)).map(parseRow)]),
  )
}

function parseRow(line: Line): Row {
  // Cells are not trimmed one by one: a blank beside a bar stays in a text cell and makes a number
  // cell fail.
  const cells = line.text.split('|')
  if (cells.length !== COLUMNS.length) fail(line, `expected ${COLUMNS.join('|')}`)
  // withCell() copies the row, so the shared blank row stays as it is, and a replaced member keeps
  // its place in the stored order.
  return COLUMNS.reduce((row, key, index) => withCell(row, key, cells[index], line), BLANK_ROW)
}

/**
 * "B = A" starts B with the rows of A, and the lines after it change B until the next such line. A
 * must be defined by then, in params/ or further up.
 */
function addVariants(tables: Map<string, Row[]>, lines: Line[]) {
  let current = ''
  for (const line of lines) {
    const [, name, base] = line.text.match(/^(\S+) = (\S+)$/) ?? []
    if (name && base) {
      define(tables, name, lookUp(tables, base, line), line)
      current = name
    } else {
      // applyStep() returns a new array and changes no row in place, so the base that these rows
      // came from stays as it was.
      tables.set(current, applyStep(tables.get(current) ?? [], line))
    }
  }
}

function applyStep(rows: Row[], line: Line): Row[] {
  const [step = '', ...words] = line.text.split(/\s+/)
  const rowAt = (number: string) =>
    rows.find((row) => row.number === Number(number)) ?? fail(line, `there is no row "${number}"`)

  if (step === 'tail' || step === 'drop') {
    const listed = words.map(rowAt)
    const others = rows.filter((row) => !listed.includes(row))
    if (step === 'tail') return [...others, ...listed]
    // The rows close up in number but keep their order. If they stand as 1, 2, 4, 3, dropping 2
    // leaves 1, 4, 3, which become 1, 3, 2.
    const numbers = others.map(({ number }) => Number(number)).sort((a, b) => a - b)
    return others.map((row) => ({ ...row, number: numbers.indexOf(Number(row.number)) + 1 }))
  }

  const target = rowAt(step)
  // A name may hold blanks and equals signs.
  const changes = line.text.slice(step.length).match(/name=.*|\S+/g) ?? []
  const changed = changes.reduce((row, change) => {
    // The first equals sign parts the key from the value: "name=a=b" gives "a=b". A change without
    // one has no value, which a number column refuses.
    const [key = '', value] = change.split(/=(.*)/)
    return withCell(row, key, value, line)
  }, target)
  return rows.map((row) => (row === target ? changed : row))
}

function withCell(row: Row, key: string, value = '', line: Line): Row {
  if (!Object.hasOwn(row, key)) fail(line, `there is no column "${key}"`)
  if (TEXT_CELLS.includes(key)) return { ...row, [key]: value }
  // Tested before Number(), which would turn an empty cell into 0 and let "1e3" through.
  if (!/^-?\d+(\.\d+)?$/.test(value)) fail(line, `${key} must be a number, not "${value}"`)
  return { ...row, [key]: Number(value) }
}

function readLayouts(lines: Line[]) {
  const layouts = new Map<string, GroupRow[]>()
  for (const line of lines) {
    const [, name = '', entries] =
      line.text.match(/^(\S+):\s*(.*)$/) ?? fail(line, 'expected LAYOUT: GROUP|GROUP ...')
    // "-Service" in second place becomes number 2, named "Service" and hidden. A layout with
    // nothing after its colon has no groups.
    const groups = (entries ? entries.split('|') : []).map((entry, index) => ({
      number: index + 1,
      name: entry.replace(/^-/, ''),
      hidden: entry.startsWith('-'),
    }))
    define(layouts, name, groups, line)
  }
  return layouts
}

/**
 * Lines are numbered before blank ones and those starting with "#" are dropped, so a place matches
 * the line in the file.
 */
function linesOf(file: string): Line[] {
  return readFileSync(file, 'utf8')
    .split('\n')
    .map((text, index) => ({ text: text.trim(), place: `${file}:${index + 1}` }))
    .filter(({ text }) => text && !text.startsWith('#'))
}

function define<Value>(definitions: Map<string, Value>, name: string, value: Value, line: Line) {
  if (definitions.has(name)) fail(line, `"${name}" is defined twice`)
  definitions.set(name, value)
}

function lookUp<Value>(definitions: Map<string, Value>, name: string, line: Line) {
  return definitions.get(name) ?? fail(line, `"${name}" is not defined`)
}

function fail({ place }: Line, problem: string): never {
  throw new Error(`${place}: ${problem}`)
}
