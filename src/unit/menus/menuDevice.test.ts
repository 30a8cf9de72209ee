/*
 * Pins down which device a menu binds to when devices chosen earlier return changed, moved or not
 * at all.
 */
import { expect, test } from 'vitest'
import type { DeviceRecord } from '../devices/deviceRecord'
import { chooseDevice } from './menuDevice'

const point = (comboindex: number, node: string): DeviceRecord => ({
  name: `Point ${comboindex}`,
  host: '0',
  type: 'RO',
  node,
  comboindex,
})
/**
 * The last two share node 0, so position alone tells them apart.
 */
const offered = [point(0, '1'), point(1, '2'), point(2, '0'), point(3, '0')]
const stranger = { host: '0', type: 'EVAP', node: '9', comboindex: 2 }

// The stranger has comboindex 2, so the suction menu 20059-0 takes offered[2 - 1], Point 1. Tab
// 20059-3 is exempt from that rule and falls back to the first device.
test.each<[string, DeviceRecord[], string, string?]>([
  ['none', [], 'Point 0'],
  ['one whose values have moved on', [{ ...point(1, '2'), value: '7' }], 'Point 1'],
  ['one that has moved up in the list', [point(2, '2')], 'Point 1'],
  ['the second of two without an address', [point(3, '0')], 'Point 3'],
  ['one that has a new address now', [point(1, '8')], 'Point 1'],
  ["another unit's", [{ ...point(1, '2'), host: '1' }], 'Point 0'],
  ['one of another kind, and before it ours', [stranger, point(3, '0')], 'Point 3'],
  ['one of another kind', [stranger], 'Point 0', '20059-3'],
  ['a member of the second suction group', [stranger], 'Point 1', '20059-0'],
])('chosen before: %s', (_, chosenBefore, name, menuId = '20071-0') => {
  expect(chooseDevice(menuId, offered, chosenBefore)?.name).toBe(name)
})
