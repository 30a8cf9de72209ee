import { flattenItems } from '@/lib/trees'
import type { TreeId, TreeItem } from '../tree/treeItem'

export type StepDirection = 'prior' | 'next'

/**
 * The neighbour in display order, wrapping at the ends. In flat mode the last entry only repeats
 * the current item and is never stepped to.
 */
export function stepThroughTree<Item extends TreeItem>(
  tree: readonly Item[],
  from: TreeId | undefined,
  direction: StepDirection,
  flatMode = false,
) {
  const items = flattenItems<Item>(tree)
  const stops = flatMode ? items.slice(0, -1) : items
  const index = items.findIndex(({ id }) => id === from)
  return direction === 'next' ? (stops[index + 1] ?? stops[0]) : (stops[index - 1] ?? stops.at(-1))
}

/** The item with this id followed by its ancestors, nearest first; empty when it is not there. */
export function pathToTop<Item extends TreeItem>(
  tree: readonly Item[],
  id: TreeId | undefined,
): Item[] {
  for (const item of tree) {
    if (item.id === id) return [item]
    const path = pathToTop<Item>(item.items ?? [], id)
    if (path.length > 0) return [...path, item]
  }
  return []
}
