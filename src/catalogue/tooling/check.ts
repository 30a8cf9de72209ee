// Only the form is checked. Real tables hold much that looks wrong and is not: a default below its
// minimum, rows in any order, a group that does not exist, repeated names and addresses.
import { type GroupRow, PARAMETER_TYPES, type ParameterRow } from '../rows.ts'

type Rule = [expectation: string, holds: (value: unknown) => boolean]
type Row = Record<string, unknown>

const TABLE_NAME = /^\d{3}[A-Z]\d{4}_(\d{3}[A-Zx]|groups)$/

const NUMBER: Rule = ['a number', Number.isFinite]
const DIGITS: Rule = [
  'digits as text, without leading zeros',
  (value) => typeof value === 'string' && /^(0|[1-9]\d*)$/.test(value),
]

// Both list the members in the order that a row must have.
const PARAMETER_RULES: Record<keyof ParameterRow, Rule> = {
  number: wholeNumberFrom(1),
  name: textOfLength(1, 20),
  type: [
    `one of ${PARAMETER_TYPES.join(', ')}`,
    (value) => PARAMETER_TYPES.some((type) => type === value),
  ],
  cid: DIGITS,
  vid: DIGITS,
  default: NUMBER,
  min: NUMBER,
  max: NUMBER,
  group: wholeNumberFrom(-1),
}
const GROUP_RULES: Record<keyof GroupRow, Rule> = {
  number: wholeNumberFrom(1),
  name: textOfLength(0, 30),
  hidden: ['true or false', (value) => typeof value === 'boolean'],
}

/** What is wrong with a table's name or JSON text. A row is named by its place in the file. */
export function checkTable(name: string, text: string): string[] {
  if (!TABLE_NAME.test(name)) return ['the name must be like 990Q0001_012x or 990Q0001_groups']
  let rows: unknown
  try {
    rows = JSON.parse(text)
  } catch (error) {
    return [`not JSON (${error})`]
  }
  if (!Array.isArray(rows)) return ['not a JSON array']

  const isGroupTable = name.endsWith('_groups')
  const rules = Object.entries(isGroupTable ? GROUP_RULES : PARAMETER_RULES)
  const members = rules.map(([member]) => member).join(', ')
  const taken = new Set<unknown>()

  function* problemsOf(row: Row, place: number, count: number): Generator<string> {
    const found = Object.keys(row).join(', ')
    if (found !== members) return yield `the members must be ${members}; found ${found || 'none'}`

    for (const [member, [expectation, holds]] of rules) {
      const value = row[member]
      if (!holds(value)) yield `${member} must be ${expectation}, not ${JSON.stringify(value)}`
    }
    const { number, min, max } = row
    if (Number(min) > Number(max)) yield `min ${min} is above max ${max}`
    if (isGroupTable && number !== place) yield `number must be ${place}, not ${number}`
    else if (Number(number) > count) yield `number ${number} is above the row count, ${count}`
    else if (!isGroupTable && taken.has(number)) yield `number ${number} is used twice`
    taken.add(number)
  }

  return rows.flatMap((row, index, { length }) =>
    Array.from(problemsOf(Object(row), index + 1, length), (text) => `row ${index + 1}: ${text}`),
  )
}

function wholeNumberFrom(lowest: number): Rule {
  return [
    `a whole number from ${lowest} up`,
    (value) => Number.isInteger(value) && Number(value) >= lowest,
  ]
}

function textOfLength(shortest: number, longest: number): Rule {
  return [
    `text of ${shortest} to ${longest} characters`,
    (value) => typeof value === 'string' && value.length >= shortest && value.length <= longest,
  ]
}
