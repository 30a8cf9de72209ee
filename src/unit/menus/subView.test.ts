import { expect, test } from 'vitest'
import type { DeviceRecord } from '../devices/deviceRecord'
import { findSubViewDevice } from './subView'

test.for([
  ['20071-0', 'ALL_RO', '3', 'third'],
  ['20071-0', 'RO', '1', 'second'],
  ['20081-0', 'ALL_RO', '1', 'second'],
  ['20081-0', 'RO', undefined, undefined],
] as const)('in %s, among devices of type %s, the combo %s is the %s', (row) => {
  const [menuId, type, combo, name] = row
  // A unit gives the index as text, the combo lists as a number.
  const devices = [
    { type, name: 'without an index' },
    { type, name: 'first', comboindex: 0 },
    { type, name: 'second', comboindex: '1' },
    { type, name: 'third', comboindex: 2 },
  ] as DeviceRecord[]
  expect(findSubViewDevice({ combo }, devices, menuId)?.name).toBe(name)
})
