/*
 * Feeds tables to `checkTable` as JSON text and compares the problems it returns. Valid tables
 * must give an empty list, including those that merely look odd. Each broken one has a single slip
 * and must give a single report.
 */
import { expect, test } from 'vitest'
import { specimenGroups, specimenRows } from '../specimens'
import { checkTable } from './check'

/**
 * The name selects the rules: this one means parameter rows, while the ending `_groups` below
 * means group rows.
 */
const checkRows = (rows: unknown) => checkTable('990Q0002_017B', JSON.stringify(rows))
const checkGroups = (groups: unknown) => checkTable('990Q0002_groups', JSON.stringify(groups))
/**
 * A complete, valid row, from which the broken cases are made by changing one member.
 */
const [ROW] = specimenRows({})

// biome-ignore format: a table reads best with one row to a line
test.for(Object.entries({
  'no rows': specimenRows(),
  'rows in any order': specimenRows({ number: 3 }, { number: 1 }, { number: 2 }),
  'one vid under many cids': specimenRows({ cid: '13', vid: '6' }, { cid: '714', vid: '6' }),
  'a register read whole and by its bits': specimenRows({ type: 'V', vid: '9' }, { type: 'R', vid: '9' }, { type: 'W', vid: '9' }),
  'the rare types, and vid "0"': specimenRows({ type: 'L', cid: '1', vid: '0' }, { type: 'T', cid: '2', vid: '0' }),
  'groups that do not exist': specimenRows({ group: -1 }, { group: 20 }),
  'extremes and fractions': specimenRows({ min: -327680, max: 4294967295 }, { default: 0.1, min: -327.68, max: 214748364.7 }),
  'unusual names': specimenRows({ name: 'Température réglable' }, { name: 'S4  \uFFFDC' }),
  'a default below its minimum': specimenRows({ default: 0, min: 5, max: 30 }),
  'one value only, and a negative range': specimenRows({ max: 0 }, { default: -1000, min: -4000, max: -1000 }),
}))('a table with %s is valid', ([, rows]) => {
  expect(checkRows(rows)).toEqual([])
})

test.for([0, 1, 2, 3, 4, 6, 7, 8, 9, 16])('%i groups are valid, whichever are hidden', (count) => {
  expect(checkGroups(specimenGroups(count))).toEqual([])
  // Hides every group but the last.
  expect(checkGroups(specimenGroups(count, (number) => number < count))).toEqual([])
})

// `JSON.stringify` drops an undefined member, so `group: undefined` tests a missing one. In the
// case with `name` put first, the spread restores its value but not its place, so only the order
// is wrong. Number 3 in a table of two rows is above the count, whereas a repeated 1 is not and is
// caught as used twice.
test.for<[unknown, string]>([
  [{ rows: [] }, 'not a JSON array'],
  [[null], 'row 1: the members must be'],
  [[{ ...ROW, group: undefined }], 'row 1: the members must be'],
  [[{ ...ROW, unit: 'K' }], 'row 1: the members must be'],
  [[{ name: '', ...ROW }], 'found name, number, type'],
  [specimenRows({}, { number: 3 }), 'row 2: number 3 is above the row count, 2'],
  [specimenRows({}, { number: 1 }), 'row 2: number 1 is used twice'],
  [specimenRows({ number: 0 }), 'row 1: number must be a whole number from 1 up, not 0'],
  [[{ ...ROW, cid: 0 }], 'cid must be digits as text'],
  [specimenRows({ vid: '0101' }), 'vid must be digits as text'],
  [[{ ...ROW, type: 'w' }], 'type must be one of'],
  [[{ ...ROW, default: '0' }], 'default must be a number, not "0"'],
  [specimenRows({ min: 2 }), 'min 2 is above max 1'],
  [specimenRows({ name: '' }), 'name must be text of 1 to 20 characters'],
  [specimenRows({ name: 'x'.repeat(21) }), 'name must be text of 1 to 20 characters'],
  [specimenRows({ group: -2 }), 'group must be a whole number from -1 up'],
])('a broken table is reported (%$): $1', ([rows, problem]) => {
  // A list of exactly one item, so a slip that also set off a second report would fail.
  expect(checkRows(rows)).toEqual([expect.stringContaining(problem)])
})

// Row 2 has the longest name allowed and only a wrong number. Row 3 repeats that number, but it
// fits the row's place, so just the name and `hidden` are reported, in the order of the members.
// In a group table the place decides, and repeats are not reported separately.
test('groups stand in order; a name may be empty and have up to 30 characters', () => {
  expect(
    checkGroups([
      { number: 1, name: '', hidden: true },
      { number: 3, name: 'x'.repeat(30), hidden: false },
      { number: 3, name: 'x'.repeat(31), hidden: 'no' },
    ]),
  ).toEqual([
    'row 2: number must be 2, not 3',
    expect.stringContaining('row 3: name must be text of 0 to 30 characters'),
    'row 3: hidden must be true or false, not "no"',
  ])
})
