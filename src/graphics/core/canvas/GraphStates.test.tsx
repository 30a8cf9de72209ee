/*
 * Polls a real canvas with values for the points `air` and `door` and checks what rules do to its
 * cells. Rule records pass through `Rules`, and `GraphStates` applies them to the canvas on each
 * `poll`. The state carries over from poll to poll, so the order of the polls within a test
 * matters: a value above 10 starts an action, a later one at or below 10 takes it back.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { Rules } from '@/unit/graphics/model/Rules'
import { drawingOf, openCanvas, shape } from '../../../../testing/exampleCanvas'
import { styleTextOf } from './cellStyles'
import { GraphStates } from './GraphStates'

/**
 * `a` has a fill of its own and `b` has none, so taking a colour back must restore an entry in one
 * and remove it in the other.
 */
const XML = drawingOf(
  shape('a', [100, 100], 'fillColor=#111;rounded=1;'),
  shape('b', [300, 100], 'rounded=1'),
  '<mxCell id="line" edge="1" parent="1" source="a" target="b"><mxGeometry relative="1" as="geometry"/></mxCell>',
)

/** Acts while the point is above 10. */
function rule(shapeIdentifier: string, action: string, value?: unknown, mapping = {}, more = {}) {
  // `mapping` and `more` are spread last, so they replace the defaults; `{ state: undefined }`
  // thus removes the condition's reference.
  return {
    dataSource: { sourceId: 'air' },
    conditions: { conditions: [{ id: 1, operator: 'gt', value: 10 }] },
    mappings: { mappings: [{ shapeIdentifier, action, value, state: { id: 1 }, ...mapping }] },
    ...more,
  }
}

function openWithRules(...records: object[]) {
  const opened = openCanvas(XML)
  const rules = new Rules().importRules(records).getRules()
  const states = new GraphStates(opened.canvas)
  const poll = (air: string, door = air) =>
    states.setStates(rules, [
      { id: 'air', value: air },
      { id: 'door', value: door },
    ])
  return { ...opened, poll }
}

// Fake timers left on would also stop the clock for the tests that follow.
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('the actions of several rules hold together, and each is taken back', () => {
  const { canvas, cell, poll } = openWithRules(
    rule('a', 'change_color', '#f00'),
    rule('a', 'change_text'),
    rule('b', 'change_color', '#00f;shape=image'),
    rule('b', 'shape_hide', 'yes'),
    rule('line', 'change_text', 'Hot'),
  )
  const looks = () =>
    ['a', 'b'].map((id) => [cell(id).value, styleTextOf(cell(id)), cell(id).visible])
  poll('11')
  poll('12')
  // The undo must not take back what the polls did: `a` still shows 12, the value of the second
  // poll.
  canvas.undo()
  // A rule without a value shows the live one. Of `#00f;shape=image` just the colour arrives, so a
  // rule's value cannot add a style entry.
  expect(looks()).toEqual([
    ['12', 'fillColor=#f00;rounded=1;', true],
    ['b', 'rounded=1;fillColor=#00f;', false],
  ])
  expect([cell('line').value, styleTextOf(cell('line'))]).toEqual(['Hot', 'verticalAlign=bottom;'])
  poll('8')
  expect(looks()).toEqual([
    ['a', 'fillColor=#111;rounded=1;', true],
    ['b', 'rounded=1;', true],
  ])
})

test.each([
  ['a hidden rule', {}, { hidden: true }],
  ['a hidden mapping', { hidden: true }, {}],
  ['a mapping without a condition', { state: undefined }, {}],
  ['a condition that the rule no longer has', { state: { id: 2 } }, {}],
  ['a shape that is not named by id', { shapeBy: 'label' }, {}],
  ['a point without a value', {}, { dataSource: { sourceId: 'away' } }],
  ['an unknown action', { action: 'explode' }, {}],
])('%s never acts', (_, mapping, more) => {
  const { cell, poll } = openWithRules(rule('a', 'change_text', 'Hot', mapping, more))
  poll('12')
  expect(cell('a').value).toBe('a')
})

test.each([
  ['1000', 1000],
  ['abc', 500],
])('a blink of "%s" turns every %i ms, until it or the canvas ends', (argument, period) => {
  vi.useFakeTimers()
  const { canvas, container, poll } = openWithRules(rule('a', 'shape_blink', argument))
  const isLitAfter = (ms: number) => {
    vi.advanceTimersByTime(ms)
    return container.querySelector('[stroke="#f5f242"]') !== null
  }
  poll('12')
  // With 1000: lit at 999 ms, dark at 1000, lit again at 2000. The poll in between must not
  // restart the period.
  expect(isLitAfter(period - 1)).toBe(true)
  poll('13')
  expect([isLitAfter(1), isLitAfter(period)]).toEqual([false, true])
  poll('8')
  expect([isLitAfter(0), vi.getTimerCount()]).toEqual([false, 0])
  poll('12')
  expect(isLitAfter(0)).toBe(true)
  canvas.destroy()
  expect(vi.getTimerCount()).toBe(0)
})

test('a link opens once, outlasts the end of another, and is never a script', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  const { canvas, container, cell, poll } = openWithRules(
    rule('a', 'link_action', 'https://example.com/a'),
    rule('b', 'link_action', 'javascript:alert(1)', {}, { dataSource: { sourceId: 'door' } }),
  )
  canvas.setGraphMap(() => {}, false)
  poll('12')
  await userEvent.click(container, { position: { x: 310, y: 110 } })
  // `door` at 0 ends the link of `b` and empties its label, while `air` at 12 keeps that of `a`.
  poll('12', '0')
  await userEvent.click(container, { position: { x: 110, y: 110 } })
  expect([cell('a').value, cell('b').value]).toEqual(['Go to link', ''])
  expect(open.mock.calls).toEqual([['https://example.com/a', '_blank', 'noopener']])
})
