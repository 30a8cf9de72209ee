/*
 * Works out the header's tabs and back button from the menu tree and the path alone. The last id
 * is looked up among its siblings and for tabs of its own; whether the menu pane already shows it
 * then decides between those tabs, the siblings and a single label.
 */
import type { ConfigurationMenuItem } from '@/unit/menus/menuItem'
import { findMenuItem, getMenuItems, getSubMenuItems, type MenuTree } from '@/unit/menus/menuTree'

interface HeaderContent {
  /** Empty while they are not known. */
  tabs: readonly Pick<ConfigurationMenuItem, 'id' | 'label'>[]
  hasBackButton: boolean
  /** Stands beside the back button. */
  parent?: ConfigurationMenuItem
}

/** The header offers what the menu pane does not: that shows two levels, and on a phone none. */
export function getHeaderContent(
  tree: MenuTree,
  path: readonly string[],
  isSmallScreen: boolean,
  translate: (key: string) => string,
): HeaderContent {
  const [id = '', parentId, grandparentId] = path.toReversed()
  const level = path.length - 1
  // The first list that has entries wins; with neither, this stays undefined.
  const siblings = [getMenuItems(tree, parentId), getSubMenuItems(tree, parentId)].find(hasEntries)
  const subtabs = getSubMenuItems(tree, id)
  const own = siblings?.find((sibling) => sibling.id === id)

  const hasBackButton = isSmallScreen || level > 2
  const parent = getMenuItems(tree, grandparentId).find((entry) => entry.id === parentId)
  const back = { hasBackButton, parent: hasBackButton ? parent : undefined }

  const isInMenuPane = level === 0 || (level === 1 && !isSmallScreen)
  // An entry listed in the pane shows just its name, even if it has tabs. On a wide screen,
  // 20091-2/20067-1 is not among its siblings, so its tabs appear.
  if (hasEntries(subtabs) && !(isInMenuPane && own)) return { ...back, tabs: subtabs }
  if (!isInMenuPane) return { ...back, tabs: siblings ?? [] }

  const labelKey = TAB_LABEL_KEYS.get(id)
  // With no label from any source, as for 99-9, the header stays empty.
  const label = own?.label ?? (labelKey ? translate(labelKey) : findMenuItem(tree, path)?.label)
  return { ...back, tabs: label ? [{ id, label }] : [] }
}

function hasEntries(entries: readonly unknown[]) {
  return entries.length > 0
}

const TAB_LABEL_KEYS = new Map([
  ['20091-0', 't460'],
  ['20091-1', 't3184'],
  ['20091-3', 't3340'],
  ['20091-4', 't3585'],
  ['20091-8', 't37'],
  ['20091-9', 't37'],
  ['20105-0', 't136'],
  ['20105-1', 't167'],
  ['20105-2', 't3337'],
  ['20105-3', 't3338'],
  ['20105-4', 't3339'],
  ['20105-5', 't166'],
])
