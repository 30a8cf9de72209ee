import { expect, test } from 'vitest'
import { findRouteDevice, skipGroupOnlyRows } from './equipmentChoice'

test.for([
  ['misc_0-2-5-7', '0-2-5-7', false],
  ['0-2-5-7', '0-2-5-7', false],
  ['misc_a_b', 'a_b', false],
  ['misc_0-2-9-7', '0-2-1-7', true],
  ['misc_0-3-9-7', undefined, true],
] as const)('the route of %s finds %s', ([equipmentId, id, isFallback]) => {
  const rows = [{ id: '0-2-1-7' }, { id: '0-2-5-7' }, { id: 'a_b' }]
  const found = findRouteDevice(rows, equipmentId)
  expect([found.row?.id, found.isFallback]).toEqual([id, isFallback])
})

// Capitals are headings.
test.for([
  ['AbcDEfg', 'b', 'f', 'f'],
  ['AbcDEfg', 'c', 'D', 'f'],
  ['AbcDEfg', 'f', 'E', 'c'],
  ['AbcDEfg', 'g', 'A', 'b'],
  ['AbcDEfg', 'b', 'A', 'g'],
  ['Ab', 'b', 'A', 'b'],
] as const)('in %s, the step from %s onto %s ends on %s', ([list, from, onto, end]) => {
  const rows = [...list].map((name) => ({ name, isGroupOnly: name < 'a' }))
  expect(skipGroupOnlyRows(rows, list.indexOf(from), list.indexOf(onto))?.name).toBe(end)
})
