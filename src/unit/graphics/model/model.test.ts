/*
 * Pins down how views and rules survive storage, copying and change. The storage and copy tests
 * import a record, turn the result into plain JSON with `stored` and compare that, so they see
 * what would be written and not the live objects. `STORED_RULE` serves the round trip, the copy
 * and the subscription tests. The others cover unpacking a drawing, comparing values in conditions
 * and numbering conditions.
 */
import { deflateRawSync } from 'node:zlib'
import { expect, test, vi } from 'vitest'
import { Condition, Conditions } from './Conditions'
import { Rules } from './Rules'
import { View } from './View'

const MODEL =
  '<mxGraphModel><root><mxCell id="0"/><mxCell id="a" parent="0"/></root></mxGraphModel>'

const WARM = { id: 1, color: '#f00', operator: 'gt', value: 8 } as const
/**
 * Order 1 and an empty description are what an import yields for a first rule, as the nested
 * `ruleData` is not read; other values there would not come back.
 */
const STORED_RULE = {
  id: 'rule',
  name: 'Dairy',
  hidden: true,
  ruleData: { order: 1, description: '' },
  conditions: { gradientColors: true, invertColors: false, conditions: [WARM] },
  mappings: {
    shapeBy: 'id',
    mappings: [
      {
        id: 'mapping',
        shapeBy: 'id',
        hidden: false,
        shapeIdentifier: 'a',
        action: 'change_color' as const,
        state: WARM,
        value: '#f00',
      },
    ],
  },
  dataSource: {
    sourceId: 'misc_0',
    deviceName: 'Case',
    decimal: 2,
    parameterName: 'Air',
    units: '°C',
    address: '01-1.2',
    paramIndex: 4,
  },
  display: { assetName: true, parameterName: false, unit: true, address: false },
  styles: { fontSize: '16', color: '#111' },
}

const stored = (value: unknown) => JSON.parse(JSON.stringify(value))

test('a stored view is written back as it was read, without foreign keys', () => {
  const subView = { name: 'Cold room', id: 's', _xml: '[]', rules: [], subViews: [], createdAt: 3 }
  const record = {
    name: 'Sales floor',
    id: 'v',
    _xml: MODEL,
    rules: [STORED_RULE],
    sortIndex: '2',
    subViews: [{ ...subView, sortIndex: '2-0' }],
    createdAt: 1,
    updatedAt: 2,
  }
  const view = new View('').importView({ ...record, ...{ xmlDoc: {}, mxCellCollection: [] } })
  view.rules.subscribe(() => {})

  expect(stored(view)).toEqual(record)
  expect(stored(new View('').importView(view.exportView()))).toEqual(record)
  expect(view.getMxCellIdsList()).toEqual(['0', 'a'])
  expect([view.getParameterIdsByShapeId('a'), view.getParameterIdsByShapeId('0')]).toEqual([
    ['misc_0'],
    [],
  ])
})

test('zero and empty values keep their defaults, and what is no list is passed over', () => {
  const rule = {
    ruleData: { description: 'Gone' },
    dataSource: { decimal: 0 },
    mappings: { mappings: 7 },
  }
  // The null entry is dropped before numbering, so the remaining rule gets order 1, not 2.
  const view = new View('Kept').importView(stored({ name: '', rules: [null, rule], subViews: 'x' }))

  expect(stored(view)).toMatchObject({
    name: 'Kept',
    subViews: [],
    rules: [{ ruleData: { order: 1, description: '' }, dataSource: { decimal: 1 } }],
  })
})

test('a drawing is unpacked when it is assigned, but a node list stays as it is', () => {
  const packed = deflateRawSync(encodeURIComponent(MODEL)).toString('base64')

  expect(new View('').importView({ xml: packed, _xml: '[]' }).xml).toBe(MODEL)
  // An empty `xml` gives way to `_xml`. The blank after the bracket misses the `[{` shortcut, so
  // the text is recognised by parsing it, yet it is kept character for character.
  expect(new View('').importView({ xml: '', _xml: '[ {"id": "n"} ]' }).xml).toBe('[ {"id": "n"} ]')
  expect(() => new View('').importView({ xml: 'no drawing!' })).toThrow()
})

// Equality takes the type into account, so 5 and '5' differ. Two texts compare as text, which puts
// '9' above '10', while a number on one side makes it a comparison of numbers. A text that is no
// number, such as 'Off', is then neither below 1 nor at least 1.
test.each([
  ['eq', 5, '5', false],
  ['ne', 5, '5', true],
  ['eq', 'On', 'On', true],
  ['gt', '9', '10', true],
  ['gt', '9', 10, false],
  ['ge', '10', 10, true],
  ['le', 'b', 'b', true],
  ['lt', '', 1, true],
  ['lt', 'Off', 1, false],
  ['ge', 'Off', 1, false],
  ['le', 1, undefined, false],
  [undefined, 1, 1, false],
] as const)('%s of %j and %j is %s', (operator, liveValue, value, isFulfilled) => {
  expect(new Condition().import({ operator, value }).isFulfilled(liveValue)).toBe(isFulfilled)
})

test('a new condition takes the id after the last one', () => {
  const conditions = new Conditions()
  const ids = [conditions.addCondition().id, conditions.addCondition().id]
  // Leaves 0 as the last id, so the next condition gets 1 again: a freed id can be reused.
  conditions.removeCondition(1)

  expect([...ids, conditions.addCondition().id]).toEqual([0, 1, 1])
})

test('a copied rule follows its source, has no styles and shares nothing with it', () => {
  const rules = new Rules().importRules([STORED_RULE, { name: 'Meat' }])
  const copy = rules.copyRule('rule')

  expect(stored(copy)).toEqual({
    ...STORED_RULE,
    id: expect.stringMatching(/^[0-9a-f-]{36}$/),
    name: 'Copy of Dairy',
    ruleData: { order: 2, description: '' },
    styles: {},
  })
  // Reaches into nested objects of the copy, down to a mapping's state; one shared with the source
  // would show in the comparison below.
  copy?.mappings.getMappings()[0]?.setShapeIdentifier('b').state?.setValue(9)
  copy?.conditions.getConditionById(1)?.setColor('#00f')
  expect(stored(rules)[0]).toEqual(STORED_RULE)

  rules.removeRule('rule')
  expect(rules.getRules().map((rule) => `${rule.getOrder()} ${rule.name}`)).toEqual([
    '1 Copy of Dairy',
    '2 Meat',
  ])
})

test('a subscriber hears of each change until it leaves', () => {
  const rules = new Rules().importRules([STORED_RULE])
  const rule = rules.getRuleById('rule') ?? expect.unreachable()
  const hear = vi.fn()
  const handles = [rules, rule.conditions, rule.mappings, rule.display].map((it) =>
    it.subscribe(hear),
  )
  // Five changes make four calls, one per subscribed object, because toggling an unknown rule is
  // silent.
  const change = () => {
    rules.toggleRule('rule')
    rules.toggleRule('unknown')
    rule.conditions.invertColors = true
    rule.mappings.toggleMapping('mapping')
    rule.display.address = true
  }

  change()
  expect(hear).toHaveBeenCalledTimes(4)
  for (const handle of handles) handle.unsubscribe()
  change()
  expect(hear).toHaveBeenCalledTimes(4)
})
