/*
 * Checks moves, drop positions, check box display and the order of checked ids on one small tree,
 * written `a(a1 a2(a2x)) b` by `outline`. All tests share that tree, so the move test also asserts
 * that it is left unchanged.
 */
import { expect, test } from 'vitest'
import type { TreeItem } from './treeItem'
import {
  checkDisplay,
  DropPosition,
  dropPositionAt,
  moveTreeItem,
  withCheck,
} from './treeOperations'

const a1 = { id: 'a1' }
const a2x = { id: 'a2x' }
const a2: TreeItem = { id: 'a2', items: [a2x] }
const a: TreeItem = { id: 'a', items: [a1, a2] }
const b = { id: 'b' }
const tree = [a, b]

const outline = (items: readonly TreeItem[]): string =>
  items.map(({ id, items }) => (items ? `${id}(${outline(items)})` : id)).join(' ')

// A missing position inserts before the target. The last two cases drop an item into its own
// subtree and onto itself, which gives no tree.
test.each([
  { item: b, target: a1, position: DropPosition.AFTER, result: 'a(a1 b a2(a2x))' },
  { item: b, target: a2x, position: undefined, result: 'a(a1 a2(b a2x))' },
  { item: a2, target: a, position: DropPosition.BEFORE, result: 'a2(a2x) a(a1) b' },
  { item: a1, target: a2, position: DropPosition.AFTER, result: 'a(a2(a2x) a1) b' },
  { item: a, target: a2x, position: DropPosition.AFTER, result: undefined },
  { item: b, target: b, position: DropPosition.AFTER, result: undefined },
])('$item.id dropped on $target.id gives $result', ({ item, target, position, result }) => {
  const moved = moveTreeItem<TreeItem>(tree, item, target, position)
  expect(moved && outline(moved)).toBe(result)
  expect(outline(tree)).toBe('a(a1 a2(a2x)) b')
})

test('the middle band of a row decides nothing', () => {
  // Half of 40 is 20, with 5 to either side; 15 and 25 still belong to the band.
  const positions = [14, 15, 25, 26].map((distance) => dropPositionAt(distance, 40))
  expect(positions).toEqual([DropPosition.BEFORE, undefined, undefined, DropPosition.AFTER])
})

// `a` has three descendants: its own id alone counts as none, two of them as partly checked, all
// three as checked.
test.each([
  { ids: ['a'], checked: false, indeterminate: false },
  { ids: ['a', 'a1', 'a2'], checked: false, indeterminate: true },
  { ids: ['a1', 'a2', 'a2x'], checked: true, indeterminate: false },
])('a parent shows only its descendants: $ids', ({ ids, ...display }) => {
  expect(checkDisplay(a, ids)).toEqual(display)
})

test("checked ids keep their first place, with the item's own id last", () => {
  expect(withCheck(['a2', 'b'], 'a', ['a', 'a1', 'a2'], true)).toEqual(['a2', 'b', 'a1', 'a'])
  expect(withCheck(['a', 'a2', 'b'], 'a', ['a2'], false)).toEqual(['b'])
})
