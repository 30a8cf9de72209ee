/*
 * Checks two hooks of the graphics editor: one that turns a view into nodes, and one that guards
 * unsaved changes. Both tests render a hook repeatedly with altered input and compare what it
 * returns. The second also looks at the leave mode, which has to follow the hook's answer.
 */
import { expect, test, vi } from 'vitest'
import { renderHook } from 'vitest-browser-react'
import { getLeaveMode } from '@/runtime/routing/useLeaveGuard'
import type { GraphNode } from '@/unit/graphics/model/graphNode'
import { View } from '@/unit/graphics/model/View'
import { buildGraphNode } from '@/unit/graphics/nodes/buildNodes'
import { buildRules, createRuleForPoint } from '@/unit/graphics/points/pointRules'
import { useFlowNodesFromView } from './useFlowNodesFromView'
import { useUnsavedChangesGuard } from './useUnsavedChangesGuard'

test('the nodes stay through a save, and an unreadable drawing is told', async () => {
  vi.spyOn(console, 'error').mockImplementationOnce(() => {})
  const first = { id: 'a', _xml: '[{"id":"label","data":{}}]' }
  const { result, rerender } = await renderHook((view = first) =>
    useFlowNodesFromView(view as typeof first),
  )
  const { data } = result.current
  expect(data).toHaveLength(1)

  // The same id with other content is what a save produces. The very same array must come back,
  // which is why this uses toBe and not toEqual.
  await rerender({ id: 'a', _xml: '[]' })
  expect(result.current.data).toBe(data)
  // A new id forces a fresh reading, and the unclosed drawing must then give an empty list and the
  // error flag.
  await rerender({ id: 'b', _xml: '<mxGraphModel><root>' })
  expect(result.current).toEqual({ data: [], hasError: true })
})

test('only what a save keeps counts as a change, and taking it back lifts the guard', async () => {
  const view = new View('')
  const { rule, id } = createRuleForPoint(view, { id: 'misc_0-2-41' })
  const node = buildGraphNode({ cell: { id }, rule, isEditMode: true, t: String })
  // `rules` holds the very object that is altered further down, so initialRules must not follow
  // those alterations.
  const editor = {
    initialData: [node],
    initialRules: buildRules([rule]).getRules(),
    rules: [rule],
    isEditMode: true,
    countsSize: true,
  }
  const { result, rerender } = await renderHook((nodes = [node]) =>
    useUnsavedChangesGuard({ ...editor, currentData: nodes as GraphNode[] }),
  )
  // Renders one node for each change given. A call without arguments therefore renders an empty
  // list, as if the node had been deleted, while `{}` renders it unchanged.
  async function isChangedWith(...changes: Partial<GraphNode>[]) {
    await rerender(changes.map((change) => ({ ...node, ...change })))
    expect(getLeaveMode()).toBe(result.current ? 'ask' : undefined)
    return result.current
  }

  // A new label value, a measured width and the selection change without an edit and must not
  // count; a width in `style`, tested below, does.
  const polled = { data: { ...node.data, label: '4 °C' }, width: 70, selected: true }
  expect(await isChangedWith(polled)).toBe(false)
  expect(await isChangedWith({ position: { x: 1, y: 0 } })).toBe(true)
  expect(await isChangedWith({ style: { width: 70 } })).toBe(true)
  expect(await isChangedWith()).toBe(true)
  // The nodes are unchanged here, so only the rule can make the difference; setting it back must
  // lift the guard.
  rule.display.unit = false
  expect(await isChangedWith({})).toBe(true)
  rule.display.unit = true
  expect(await isChangedWith({})).toBe(false)
})
