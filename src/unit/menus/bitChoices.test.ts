import { expect, test } from 'vitest'
import { getCheckedBits, getCheckListGroups, getPermissionGroups, toBitsChange } from './bitChoices'
import type { ConfigurationItem } from './listItem'

const PERMISSIONS: ConfigurationItem = {
  s_t: '100',
  listdata: [
    { listname: 'System', subitem: [{ _: 'a' }, { _: 'b', index: '10' }, { _: 'c' }] },
    { listname: 'Plant', subitem: [{ _: 'd' }, { _: 'e' }, { _: 'f', index: '31' }] },
  ],
}

test('a right has the bit that it names, or else that of its place in all groups', () => {
  const bits = getPermissionGroups(PERMISSIONS).map(({ choices }) => choices.map(({ bit }) => bit))
  expect(bits).toEqual([
    [0, 10, 2],
    [3, 4, 31],
  ])
})

test.for([
  ['17', [0, 4], '17'],
  ['-2147482624', [10, 31], '-2147482624'],
  ['2147483648', [31], '-2147483648'],
  ['0', [], '0'],
] as const)('the permissions %s are the bits %j', ([iVal, bits, written]) => {
  const checked = getCheckedBits({ iVal }, getPermissionGroups(PERMISSIONS))
  expect(checked).toEqual(new Set(bits))
  expect(toBitsChange(PERMISSIONS, new Set(bits))).toEqual({ ival: written, fval: '' })
})

test('a check list goes by the bits that its entries name, and has no sign', () => {
  const item = { iVal: '2147483650', listdata: [{ iti: '31' }, { iti: '0' }, { iti: '1' }] }
  const checked = getCheckedBits(item, getCheckListGroups(item))
  expect(checked).toEqual(new Set([31, 1]))
  expect(toBitsChange(item, new Set(checked)).ival).toBe(item.iVal)
})

test.for<ConfigurationItem>([
  { listdata: [{ iti: '0' }] },
  { iVal: 'n/a', listdata: [{ iti: '0' }] },
  { iVal: '3', listdata: [{ iti: '0' }, { _: 'no bit' }] },
  { iVal: '3' },
])('%j cannot be edited', (item) => {
  expect(getCheckedBits(item, getCheckListGroups(item))).toBeUndefined()
})
