import {
  type Compactor,
  cloneLayout,
  getFirstCollision,
  noCompactor,
  sortLayoutItemsByRowCol,
} from 'react-grid-layout'

/**
 * Leaves free space alone but moves overlapping widgets apart. Under the grid's own `noCompactor`
 * the widgets of one row cover each other in a narrow window.
 */
export const gapKeeper: Compactor = {
  ...noCompactor,
  compact(layout) {
    const items = cloneLayout(layout)
    const placed = items.filter((item) => item.static)
    for (const item of sortLayoutItemsByRowCol(items.filter((item) => !item.static))) {
      for (let hit = getFirstCollision(placed, item); hit; hit = getFirstCollision(placed, item)) {
        item.y = hit.y + hit.h
      }
      item.moved = false
      placed.push(item)
    }
    return items
  },
}
