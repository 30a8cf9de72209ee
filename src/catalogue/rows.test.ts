/*
 * Checks sorting, group lookup and the choice of a controller's tables on small made-up inputs.
 */
import { expect, test } from 'vitest'
import { byNumber, groupOf, tableSet } from './rows'
import { specimenGroups, specimenRows } from './specimens'

test.for([
  ['a tail of changed rows', [1, 3, 4, 6, 7, 8, 9, 10, 11, 2, 5]],
  ['scattered rows', [5, 6, 1, 4, 2, 3]],
] as const)('%s come into order, and the shared table stays as stored', ([, numbers]) => {
  const table = specimenRows(...numbers.map((number) => ({ number })))

  // The numbers run from 1 without gaps, so sorted rows must read 1, 2, 3 and on.
  expect(byNumber(table).map(({ number }) => number)).toEqual(numbers.map((_, index) => index + 1))
  expect(table.map(({ number }) => number)).toEqual(numbers)
})

test.for([
  { group: 0, groups: 16, number: 1 },
  { group: 15, groups: 16, number: 16 },
  { group: -1, groups: 16, number: undefined },
  { group: 20, groups: 16, number: undefined },
  { group: 0, groups: 0, number: undefined },
])('group $group of $groups hidden groups is number $number', ({ group, groups, number }) => {
  // Every group is hidden, yet position 15 still finds number 16: `hidden` plays no part in the
  // lookup.
  const hidden = specimenGroups(groups, () => true)
  expect(specimenRows({ group }).map((row) => groupOf(row, hidden)?.number)).toEqual([number])
})

test('a set has its lettered modes before the "x" table, and its groups last', () => {
  // Capitals sort before "x", and digits before the "g" of "groups".
  const set = ['017B', '017H', '017x', '018B', 'groups'].map((ending) => `990Q0002_${ending}`)
  const keys = ['990Q0003_010x', ...set.toReversed()].flatMap((name) => [
    `./${name}`,
    `./${name}.json`,
  ])

  expect(tableSet('990Q0002', keys)).toEqual(set)
  // A shortened code finds nothing, since an underscore must follow it.
  expect(tableSet('990Q000', keys)).toEqual([])
})
