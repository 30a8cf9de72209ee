import { cloneElement, type Key, type ReactElement } from 'react'

export interface ItemRendering<Item> {
  renderItem?: (item: Item, index: number) => ReactElement
  /** Gives an item's key, or names the field that holds it. */
  itemKey?: ((item: Item) => Key | undefined) | (keyof Item & string)
}

/** One element per item, each with its key and the `added` properties. */
export function renderItems<Item>(
  items: readonly Item[],
  { renderItem, itemKey }: ItemRendering<Item>,
  added: { isCompact?: boolean; isSubItem?: boolean },
) {
  if (!renderItem) return []
  return items.map((item, index) => {
    const element = renderItem(item, index)
    const ownKey = typeof itemKey === 'function' ? itemKey(item) : itemKey && item[itemKey]
    const key = String(ownKey ?? '') || `listItem-${index}`
    // A plain page element would write them out as unknown attributes.
    return cloneElement(element, typeof element.type === 'string' ? { key } : { key, ...added })
  })
}
