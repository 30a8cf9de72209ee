/*
 * Checks the dashboard's state rules without rendering anything. Each test folds a few actions
 * over the same three widgets, or calls the reducer or `applyArrangement` directly, and compares
 * the resulting records. The starting state is shared by all tests, so the code under test must
 * never change its input.
 */
import { expect, test } from 'vitest'
import {
  applyArrangement,
  type DashboardAction,
  type DashboardState,
  dashboardReducer,
  initialDashboardState,
} from './dashboardState'

/**
 * Frozen together with its layout, so a write to either throws instead of leaking into the next
 * test.
 */
const widget = (id: string, x: number) =>
  Object.freeze({
    id,
    Component: () => null,
    layout: Object.freeze({ x, y: 0, w: 4, h: 3, minW: 2 }),
  })
const [a, b, c] = [widget('a', 0), widget('b', 4), widget('c', 8)]
const start: DashboardState = { ...initialDashboardState, widgets: [a, b, c] }

const run = (...actions: DashboardAction[]) => actions.reduce(dashboardReducer, start)
const remove = (id: string): DashboardAction => ({ type: 'REMOVE_LAYOUT', payload: { id } })
const undo: DashboardAction = { type: 'UNDO_REMOVE_LAYOUT' }
const maximiseA: DashboardAction = { type: 'SET_FULLSCREEN', payload: { id: 'a' } }

test('undo restores the last removed first, at the end and with its layout', () => {
  // The list goes from a, b, c to c alone while the stack grows to a, b. The undos then append b
  // and a.
  expect(run(remove('a'), remove('b'), undo, undo)).toEqual({ ...start, widgets: [c, b, a] })
})

test('an action that is run twice on the same state removes once', () => {
  dashboardReducer(start, remove('a'))
  // The first call's result is dropped; had it touched `start`, this one would not find `a`.
  expect(dashboardReducer(start, remove('a'))).toMatchObject({
    widgets: [b, c],
    deletedWidgets: [a],
  })
})

test('an undo of nothing still gives a new record, an unknown action does not', () => {
  expect(run(undo)).toEqual(start)
  // A new record makes the provider render and report again, while the same one would change
  // nothing.
  expect(run(undo)).not.toBe(start)
  expect(run({ type: 'OTHER' } as unknown as DashboardAction)).toBe(start)
})

test('unlocking makes a widget resizable even if it never was', () => {
  const lock: DashboardAction = { type: 'LOCK_LAYOUT', payload: { id: 'b' } }
  const unlock: DashboardAction = { type: 'UNLOCK_LAYOUT', payload: { id: 'b' } }
  // Index 1 also shows that the changed widget keeps its place in the list.
  expect(run(lock).widgets?.[1]?.layout).toEqual({ ...b.layout, static: true, isResizable: false })
  expect(run(lock, unlock).widgets?.[1]?.layout).toMatchObject({ static: false, isResizable: true })
})

test('a new list keeps undo stack and full screen, and undo never doubles a widget', () => {
  const supply: DashboardAction = { type: 'LAYOUT_CHANGE', payload: { widgets: [b, a] } }
  expect(run(maximiseA, remove('b'), supply)).toEqual({
    widgets: [b, a],
    deletedWidgets: [b],
    currentFullScreen: a,
  })
  // The supplied list already has `b`, so undo takes that one out before it appends the removed
  // one: b, a becomes a, b.
  expect(run(remove('b'), supply, undo).widgets).toEqual([a, b])
})

test('removing the full-screen widget ends full screen', () => {
  expect(run(maximiseA, remove('a')).currentFullScreen).toBeUndefined()
})

test.each(['LOCK_LAYOUT', 'UNLOCK_LAYOUT', 'REMOVE_LAYOUT', 'SET_FULLSCREEN'] as const)(
  '%s of an unknown widget fails',
  (type) => {
    // The error leaves the reducer, so a wrong id is not silently ignored.
    expect(() => run({ type, payload: { id: 'z' } })).toThrow('could not find widget with id z')
  },
)

test('an arrangement gives order and places, and nothing else of the grid’s records', () => {
  // `i` and `moved` belong to the grid and must not reach the layout, whereas the widget's own
  // `minW` has to survive.
  const moved = { i: 'b', x: 0, y: 1, w: 2, h: 5, moved: true }
  expect(applyArrangement([a, b], [moved, { i: 'a', ...a.layout }])).toEqual([
    { ...b, layout: { x: 0, y: 1, w: 2, h: 5, minW: 2 } },
    a,
  ])
})
