/*
 * Checks which rows are written when a point's name, type or address is edited. A point is built
 * from three raw rows, its current values are read back, and a change is laid over them before the
 * writes are computed. Each write is then flattened to a short string, so a case shows both the
 * content and the order of the writes.
 */
import { expect, test } from 'vitest'
import type { ConfigurationItem } from './listItem'
import { groupNetworkPointRows } from './networkPoints'
import {
  type AddressedPoint,
  getPointValues,
  type PointValues,
  type PointWrite,
  toNamedValueWrites,
  toPointWrites,
} from './pointChanges'

const TYPES = [{ datavalue: '0' }, { datavalue: '3' }]

/**
 * Grouping folds the three rows into one point: 4553 starts it, 4703 lies in the address range and
 * 4565 holds the type. The overrides come last, so they replace the default address.
 */
function pointWith(address: ConfigurationItem = {}) {
  const place = { iotype: '20', node: '5', mod: '2', point: '3', value: '5', s_a: '0' }
  return groupNetworkPointRows([
    { name: 'Name', pnum: '4553', value: 'Outdoor ' },
    { pnum: '4703', ...place, listdata: [{ _: 'None' }, { node: '7' }], ...address },
    { pnum: '4565', iVal: '3', listdata: TYPES },
  ])[0] as AddressedPoint
}

/** The row's number, then its new value or its address as type/node/module/point. */
function told(writes: PointWrite[]) {
  // Name and type rows have no iotype, so their address part is dropped. The text '0' is truthy
  // and survives the filter.
  return writes.map(([{ pnum, iotype, node, mod, point }, { ival }]) =>
    [pnum, ival, iotype && [iotype, node, mod, point].join('/')].filter(Boolean).join(' '),
  )
}

// A type change sends the stored address first, even where its module is odd: 21/5/2/3 stays as it
// is. Editing the point of that controller sets both numbers, giving 21/5/4/4. For a calculation,
// the 7 comes from the listed entry's node.
test.for<[string, ConfigurationItem, Partial<PointValues>, string[]]>([
  ['nothing, though the name ends in a blank', {}, {}, []],
  ['the name', {}, { name: ' Roof ' }, ['4553 Roof']],
  ['the module', {}, { mod: '4' }, ['4703 0 20/5/4/3']],
  ['the type, which takes the address along', {}, { type: '0' }, ['4703 0 20/5/2/3', '4565 0']],
  ['to a controller, whose module is its point', {}, { io: '21', point: '4' }, ['4703 0 21/5/4/4']],
  ['to the legacy interface', {}, { io: '0' }, ['4703 0 0/5/3/3']],
  ['to a calculation', {}, { io: '22' }, ['4703 0 22/0/0/7']],
  [
    'the name of a point on a controller with an odd module',
    { iotype: '21' },
    { name: 'Roof' },
    ['4553 Roof'],
  ],
  ['the type of that point', { iotype: '21' }, { type: '0' }, ['4703 0 21/5/2/3', '4565 0']],
  ['its point', { iotype: '21' }, { point: '4' }, ['4703 0 21/5/4/4']],
  [
    'the name of an input that is not connected',
    { iotype: '255' },
    { name: 'Roof' },
    ['4553 Roof'],
  ],
  [
    'the type of an input that is not connected',
    { iotype: '255' },
    { type: '0' },
    ['4703 0 255/5/2/3', '4565 0'],
  ],
  [
    'the name of a calculation that the unit does not list',
    { iotype: '22', node: '0', mod: '0' },
    { name: 'Roof' },
    ['4553 Roof'],
  ],
])('changing %s', ([, address, change, writes]) => {
  const point = pointWith(address)
  expect(told(toPointWrites(point, { ...getPointValues(point), ...change }))).toEqual(writes)
})

test('a type that is not on offer stays', () => {
  const point = pointWith()
  // The list offers types 0 and 3, so a stored 9 must not cause a write by itself.
  const odd = { ...point, optionsLine: { ...point.optionsLine, iVal: '9' } }
  expect(toPointWrites(odd, getPointValues(odd))).toEqual([])
})

// Without the earlier writes, the stored values would count as unchanged and nothing would be
// sent. Passing them in makes each row already tried go out again with its old value.
test('going back to the old values rewrites the rows of a try that failed', () => {
  const point = pointWith()
  const stored = getPointValues(point)
  const tried = toPointWrites(point, { ...stored, name: 'Roof', type: '0' })
  const place = ['4553 Outdoor', '4703 0 20/5/2/3']
  expect(told(toPointWrites(point, stored, tried))).toEqual([...place, '4565 3'])
  const renamed = toNamedValueWrites(point, 'Roof', '12')
  expect(told(toNamedValueWrites(point, 'Outdoor', '5', renamed))).toEqual(place)
})

// The value becomes the node: kind 0 keeps the rest of the address, while kind 1 sends type 255
// with module and point 0.
test.for([
  ['0', 'Roof', '5', ['4553 Roof']],
  ['0', 'Outdoor ', '12', ['4703 0 20/12/2/3']],
  ['1', 'Roof', '12', ['4553 Roof', '4703 0 255/12/0/0']],
] as const)('with the address kind %s, the name "%s" and the value %s', (row) => {
  const [s_a, name, value, writes] = row
  expect(told(toNamedValueWrites(pointWith({ s_a }), name, value))).toEqual(writes)
})
