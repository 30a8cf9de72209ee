import { expect, test } from 'vitest'
import { mapTreeWithParent } from './trees'

interface Group {
  name: string
  items?: Group[]
}

test("each node gets a value from its parent's, in a copy", () => {
  const tree: Group[] = [{ name: 'Packs', items: [{ name: 'Pack 1', items: [{ name: 'MT' }] }] }]
  const [packs] = mapTreeWithParent(tree, 'items', 'path', ({ name }, parent: string) =>
    parent ? `${parent} / ${name}` : name,
  )
  expect(packs?.path).toBe('Packs')
  expect(packs?.items?.[0]?.items).toEqual([{ name: 'MT', path: 'Packs / Pack 1 / MT' }])
  expect(JSON.stringify(tree)).not.toContain('path')
})
