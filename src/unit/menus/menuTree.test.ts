/*
 * Checks the pure functions that walk and update a menu tree, on a shared example and on small
 * trees built in place. Paths are written as URL tails, turned into id lists by the same splitter
 * that screens use, and joined again for comparison. Updates return a new tree, so a case can
 * extend the example without affecting the others.
 */
import { expect, test } from 'vitest'
import { entries, exampleTree } from '../../../testing/exampleMenus'
import { getPathMenuIds, pathHasMenu } from './menuPath'
import {
  createMenuTree,
  descend,
  filterHiddenMenuItems,
  findMenuItem,
  findSecondLevelItem,
  findSubTabInstead,
  getMenuItems,
  getPathAbove,
  withMenuItems,
  withTab,
} from './menuTree'

const tree = exampleTree()
const ids = (path: string) => getPathMenuIds('/alarms/status', `/alarms/status/${path}`)

// The trailing slash leaves an empty segment, which the splitter drops. "constructor" must find no
// entries, as a lookup on a plain object would return an inherited member.
test.each([
  ['20091-5', '20091-5/20083-1/20059-0'],
  ['20091-5/20083-4', '20091-5/20083-4/20066-0'],
  ['20091-1/', '20091-1'],
  ['constructor', 'constructor'],
  ['', ''],
])('the path "%s" goes on to "%s"', (from, to) => {
  expect(descend(tree, ids(from)).join('/')).toBe(to)
})

test('a menu that lists one above itself ends the way down', () => {
  // 20083-1 is already in the path when 20059-0 lists it again, so the walk stops at three ids
  // instead of recursing forever.
  const looped = withMenuItems(tree, '20059-0', entries(20083, { 1: 'Suction' }))
  expect(descend(looped, ['20091-5'])).toHaveLength(3)
})

test.each([
  ['the same again', { 0: 'Store', 1: 'Users' }, false],
  ['one more', { 0: 'Store', 1: 'Users', 3: 'Reports' }, false],
  ['none', {}, false],
  ['one less', { 0: 'Store' }, true],
  ["an older unit's, with one at another index", { 0: 'Store', 2: 'Users' }, true],
])('known entries after a reply with %s', (_, labels, isReplaced) => {
  // toBe compares identity: a reply that still has every known label at its index must leave the
  // old array in place, even if it adds an entry.
  const reply = entries(20085, labels)
  const after = getMenuItems(withMenuItems(tree, '20091-2', reply), '20091-2')
  expect(after).toBe(isReplaced ? reply : getMenuItems(tree, '20091-2'))
})

// 20067-1 is found below an unrelated parent because device tabs are also looked up under their
// own id; 20059-0 has no such fallback.
test.each([
  ['20091-1', 'Time'],
  ['20091-2/20085-1', 'Users'],
  ['20091-5/20083-4/20067-0', 'Status'],
  ['20091-2/20067-1', 'Setup'],
  ['20091-2/20059-0', undefined],
])('the entry at %s is %s', (path, label) => {
  expect(findMenuItem(tree, ids(path))?.label).toBe(label)
})

// Root 20027 is already in its path, whereas 20105 has to be put in front before the second level
// can be taken.
test.each([
  ['20091', '20091-5/20083-4/20066-0', '20083-4'],
  ['20091', '20091-5', undefined],
  ['20027', '20027/20027-1/20030-0', '20027-1'],
  ['20105', '20105-1', '20105-1'],
])('under the root %s the second level of %s is %s', (root, path, id) => {
  const own = withMenuItems(createMenuTree(root), root, entries(root, { 1: 'First' }))
  expect(findSecondLevelItem(root === '20091' ? tree : own, ids(path))?.id).toBe(id)
})

test.each([
  ['20091-5/20083-1/20059-0', '20059-3', '20091-5/20083-1/20059-3'],
  ['20027/20027-1', '20027-0', '20027/20027-0'],
])('at %s the tab %s leads to %s', (path, tab, target) => {
  expect(withTab(ids(path), tab).join('/')).toBe(target)
})

// Paths of up to three ids go straight back to the menu pane, since the search starts two levels
// up and needs at least two ids.
test.each([
  ['20091-2/20085-0', ''],
  ['20091-5/20083-4/20066-1', ''],
  ['20091-5/20083-1/20059-3/20060-0', '20091-5/20083-1'],
])('back from %s leads to "%s"', (path, above) => {
  expect(getPathAbove(tree, ids(path)).join('/')).toBe(above)
})

// Opening 20091-5/20083-1 would descend to the very page being left, so that level is skipped.
test('back never leads to the page that it leaves', () => {
  const deep = withMenuItems(tree, '20059-0', entries(20060, { 0: 'First' }))
  expect(getPathAbove(deep, descend(deep, ['20091-5']))).toEqual([])
})

test.each([
  ['20066-1', 'Setup', '20067-1'],
  ['20066-4', 'Service', '20067-0'],
  ['20067-1', 'Status', undefined],
])('in place of %s "%s" a device shows its tab %s', (menuId, label, id) => {
  const subtabs = entries(20067, { 0: 'Status', 1: 'Setup' })
  expect(findSubTabInstead(subtabs, menuId, label)?.id).toBe(id)
})

// Hiding 20091-0 puts the built-in quick setup first, labelled with the raw key because String
// stands in for the translator. Hiding 20091-1 must not take 20091-10 with it.
test.each([
  [['20091-0'], ['t460', 'Time', 'Miscellaneous']],
  [['20091-1'], ['Wizards', 'Miscellaneous']],
])('hiding %s leaves %s', (hidden, labels) => {
  const root = entries(20091, { 0: 'Wizards', 1: 'Time', 10: 'Miscellaneous' })
  expect(filterHiddenMenuItems(root, hidden, String).map(({ label }) => label)).toEqual(labels)
})

test('a full id counts only as a whole segment, a table address anywhere', () => {
  const path = '/configuration/20091-10/20108-0'
  const found = ['20091-1', '20091-10', '20108'].map((id) => pathHasMenu(path, id))
  expect(found).toEqual([false, true, true])
})
