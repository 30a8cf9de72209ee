/*
 * Checks the order of stepping through nested and flat lists, and the path from an item up to its
 * top-level ancestor.
 */
import { expect, test } from 'vitest'
import type { TreeItem } from '../tree/treeItem'
import { pathToTop, stepThroughTree } from './stepping'

/**
 * Display order is A, A1, A2, A2x, B: parents come before their children.
 */
const tree: TreeItem[] = [
  { id: 'A', items: [{ id: 'A1' }, { id: 'A2', items: [{ id: 'A2x' }] }] },
  { id: 'B' },
]
/**
 * The closing V2 repeats the current item, so the stops are V1, V2 and V3.
 */
const flat = ['V1', 'V2', 'V3', 'V2'].map((id) => ({ id }))

// From V3 the next index, 3, is past the three stops and wraps to V1. V2 is found at its first
// place, index 1, hence V1 and V3 around it.
test.each([
  { data: tree, from: 'A', prior: 'B', next: 'A1' },
  { data: tree, from: 'B', prior: 'A2x', next: 'A' },
  { data: flat, flatMode: true, from: 'V1', prior: 'V3', next: 'V2' },
  { data: flat, flatMode: true, from: 'V2', prior: 'V1', next: 'V3' },
  { data: flat, flatMode: true, from: 'V3', prior: 'V2', next: 'V1' },
  { data: [], from: 'A', prior: undefined, next: undefined },
])('$from lies between $prior and $next', ({ data, flatMode, from, prior, next }) => {
  expect(stepThroughTree<TreeItem>(data, from, 'prior', flatMode)?.id).toBe(prior)
  expect(stepThroughTree<TreeItem>(data, from, 'next', flatMode)?.id).toBe(next)
})

test('ancestors follow their item, nearest first', () => {
  expect(pathToTop(tree, 'A2x').map(({ id }) => id)).toEqual(['A2x', 'A2', 'A'])
})
