import { expect, test } from 'vitest'
import { flattenItems } from '@/lib/trees'
import { filterTree } from './treeSearch'

interface Node {
  name?: string
  items?: Node[]
}

const TREE: Node[] = [
  {
    name: 'Rack A',
    items: [{ name: 'Suction', items: [{ name: 'Dairy  1' }, { name: 'Meat' }] }, {}],
  },
  { name: 'Rack B' },
]

test.each([
  ['DAIRY 1', ['Rack A', 'Suction', 'Dairy  1']],
  ['dairy  1', []],
  ['suction', ['Rack A', 'Suction', 'Dairy  1', 'Meat']],
  ['k b', ['Rack B']],
  ['Meat ', ['Rack A', 'Suction', 'Meat']],
])('"%s" keeps %j', (search, names) => {
  expect(flattenItems(filterTree(TREE, search)).map(({ name }) => name)).toEqual(names)
})
