/*
 * Checks `getHeaderContent` against a table of paths and screens, with each header flattened into
 * one string.
 */
import { expect, test } from 'vitest'
import { withMenuItems } from '@/unit/menus/menuTree'
import { entries, exampleTree } from '../../../testing/exampleMenus'
import { getHeaderContent } from './headerTabs'

/**
 * The added entries allow a path of four steps, where a wide screen gets a back button too.
 */
const tree = withMenuItems(exampleTree(), '20059-3', entries(20060, { 0: 'Up', 1: 'Down' }))

// "<" is the back button, with the parent's label.
test.each([
  ['20091-1', 'wide', '20091-1 t3184'],
  ['20091-12', 'phone', '<, 20091-12 Extras'],
  ['20091-2/20085-1', 'wide', '20085-1 Users'],
  ['20091-2/20085-1', 'phone', '<, 20085-0 Store, 20085-1 Users'],
  ['20091-2/20067-1', 'wide', '20067-0 Status, 20067-1 Setup'],
  ['20091-2/99-9', 'wide', ''],
  ['20091-5/20083-1/20059-0', 'wide', '20059-0 Control, 20059-3 Sensitivity'],
  ['20091-5/20083-4/20067-1', 'phone', '<Leak detectors, 20067-0 Status, 20067-1 Setup'],
  ['20091-5/20083-1/20059-3/20060-1', 'wide', '<Sensitivity, 20060-0 Up, 20060-1 Down'],
])('at %s a %s screen offers: %s', (path, screen, offered) => {
  // `String` stands in for the translation and returns the key itself, hence "t3184" in the first
  // row.
  const header = getHeaderContent(tree, path.split('/'), screen === 'phone', String)
  // A path of one step has no parent, which leaves a bare "<".
  const back = header.hasBackButton ? [`<${header.parent?.label ?? ''}`] : []
  const tabs = header.tabs.map(({ id, label }) => `${id} ${label}`)
  expect([...back, ...tabs].join(', ')).toBe(offered)
})
