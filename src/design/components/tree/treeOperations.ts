import { collectTreeIds } from '@/lib/trees'
import type { TreeId, TreeItem } from './treeItem'

export enum DropPosition {
  BEFORE = 1,
  AFTER = 2,
}

/** Around the middle of a row the drop position stays as it is, so that it does not flicker. */
const STEADY_BAND = 5

export function hasNestedItems(item: TreeItem) {
  return Boolean(item.items?.length)
}

export function collectItemIds(item: TreeItem): TreeId[] {
  return collectTreeIds([item])
}

export function intersectIds(ids: readonly TreeId[], candidates: readonly TreeId[]) {
  const known = new Set(ids)
  return candidates.filter((id) => known.has(id))
}

export function isInSubtree(item: TreeItem, root: TreeItem) {
  return collectItemIds(root).includes(item.id)
}

/** A parent shows what its descendants are; its own id in the list does not matter. */
export function checkDisplay(item: TreeItem, checkedIds: readonly TreeId[]) {
  const deciding = hasNestedItems(item) ? collectItemIds(item).slice(1) : [item.id]
  const count = intersectIds(checkedIds, deciding).length
  return { checked: count === deciding.length, indeterminate: count > 0 && count < deciding.length }
}

/** The checked list after an item, and the ids that go with it, are checked or unchecked. */
export function withCheck(
  checkedIds: readonly TreeId[],
  id: TreeId,
  companions: readonly TreeId[],
  isChecked: boolean,
) {
  const affected = new Set([...companions.filter((other) => other !== id), id])
  const ids = isChecked
    ? [...checkedIds, ...affected]
    : checkedIds.filter((other) => !affected.has(other))
  return [...new Set(ids)]
}

export function removeTreeItem<Item extends TreeItem>(tree: readonly Item[], item: TreeItem) {
  return editList(tree, item.id, (list, index) => list.toSpliced(index, 1))
}

export function insertTreeItem<Item extends TreeItem>(
  tree: readonly Item[],
  target: TreeItem,
  item: Item,
  position?: DropPosition,
) {
  const shift = position === DropPosition.AFTER ? 1 : 0
  return editList(tree, target.id, (list, index) => list.toSpliced(index + shift, 0, item))
}

/** The tree after a drop; none when the target is the dragged item or lies inside it. */
export function moveTreeItem<Item extends TreeItem>(
  tree: readonly Item[],
  item: Item,
  target: Item,
  position?: DropPosition,
) {
  if (isInSubtree(target, item)) return undefined
  return insertTreeItem(removeTreeItem(tree, item), target, item, position)
}

export function dropPositionAt(distanceFromTop: number, rowHeight: number) {
  if (distanceFromTop < rowHeight / 2 - STEADY_BAND) return DropPosition.BEFORE
  if (distanceFromTop > rowHeight / 2 + STEADY_BAND) return DropPosition.AFTER
  return undefined
}

/** A copy of the tree in which the list that holds `id` is edited. */
function editList<Item extends TreeItem>(
  tree: readonly Item[],
  id: TreeId,
  edit: (list: Item[], index: number) => Item[],
): Item[] {
  const list = tree.map((item) => ({
    ...item,
    ...(item.items && { items: editList<Item>(item.items, id, edit) }),
  }))
  const index = list.findIndex((item) => item.id === id)
  return index < 0 ? list : edit(list, index)
}
