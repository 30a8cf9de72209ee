/*
 * Checks how the point tree is built, searched and opened, mostly on one small site. That site
 * holds the edge cases: kinds without points, a device with an empty list, and one device id used
 * in two units.
 */
import { expect, test } from 'vitest'
import { flattenItems } from '@/lib/trees'
import type { UnitBranch } from '@/unit/graphics/points/parameterTree'
import { filterPointTree, getSectionsToOpen, type PointTreeItem, toPointTree } from './pointTree'

const point = (name: string, node: number) => ({ id: `misc_0_2_${node}_1_1`, name })
const unit = (name: string, kinds: Record<string, object[]>) =>
  ({
    id: name,
    name,
    items: Object.entries(kinds).map(([name, items]) => ({ id: name, name, items })),
  }) as UnitBranch

/**
 * The kinds without points, Relays in Main and Sensors in Empty, are dropped, but the unit Empty
 * stays. So "empty" finds a row and "relays" finds none.
 */
const TREE = toPointTree([
  unit('Main', {
    Sensors: [point('Cold  ROOM temp', 1), point('Outside', 2)],
    Relays: [],
    Devices: [
      { id: 'generic_5_0', name: 'Dairy', items: [point('Air', 5)] },
      { id: 'generic_6_1', name: 'Unread', items: [] },
    ],
  }),
  unit('Annex', { Devices: [{ id: 'generic_5_0', name: 'Bakery', items: [point('Air', 5)] }] }),
  unit('Empty', { Sensors: [] }),
])
const namesIn = (items: PointTreeItem[]) => items.map(({ name }) => name).join(', ')

test.each([
  [' cold room ', 'Main, Sensors, Cold  ROOM temp'],
  ['ANNEX', 'Annex, Devices, Bakery, Air'],
  ['air', 'Main, Devices, Dairy, Air, Annex, Devices, Bakery, Air'],
  ['empty', 'Empty'],
  ['relays', ''],
])('the filter "%s" leaves "%s"', (filter, names) => {
  expect(namesIn(flattenItems(filterPointTree(TREE, filter)))).toBe(names)
})

test('only points can be dragged, and no two rows open together', () => {
  const rows = flattenItems(TREE)
  expect(namesIn(rows.filter(({ point }) => point))).toBe('Cold  ROOM temp, Outside, Air, Air')
  // Ids come from places: the two devices `generic_5_0` become `Main/2/0` and `Annex/0/0`. The
  // dropped Relays still count as position 1.
  expect(new Set(rows.map(({ id }) => id)).size).toBe(rows.length)
})

test('a search opens at most 500 sections, and a blank one none', () => {
  // With the unit and its kind this makes 602 rows, enough to pass the limit.
  const sensors = Array.from({ length: 600 }, (_, node) => point('Case', node))
  const tree = toPointTree([unit('Main', { sensors })])
  expect(getSectionsToOpen(tree, 'case')).toHaveLength(500)
  expect(getSectionsToOpen(tree, ' ')).toEqual([])
})
