import { isDeepEqual } from '@/lib/equality'
import { ConfigurationMenuId } from './menuIds'
import { type ConfigurationMenuItem, QUICK_SETUP_MENU_ITEM, splitMenuId } from './menuItem'

/** As much of a unit's menus as has been read. A path through them is a list of menu ids. */
export interface MenuTree {
  rootMenuId: string
  /** The entries below each menu. */
  menuItemsById: ReadonlyMap<string, Entries>
  /** The tabs that a list has for its device, under the id of each of them. */
  subMenuItemsById: ReadonlyMap<string, Entries>
}

type Entries = readonly ConfigurationMenuItem[]

const NO_ENTRIES: Entries = []

export function createMenuTree(rootMenuId: string): MenuTree {
  return { rootMenuId, menuItemsById: new Map(), subMenuItemsById: new Map() }
}

export function getMenuItems(tree: MenuTree, menuId: string | undefined): Entries {
  return tree.menuItemsById.get(menuId ?? '') ?? NO_ENTRIES
}

export function getSubMenuItems(tree: MenuTree, menuId: string | undefined): Entries {
  return tree.subMenuItemsById.get(menuId ?? '') ?? NO_ENTRIES
}

/** Entries that are known stay, unless the unit no longer has one of them at its index. */
export function withMenuItems(tree: MenuTree, menuId: string, items: Entries): MenuTree {
  const known = getMenuItems(tree, menuId)
  const isStillThere = ({ label, index }: ConfigurationMenuItem) =>
    items.some((item) => item.label === label && item.index === index)
  if (items.length === 0 || (known.length > 0 && known.every(isStillThere))) return tree
  return { ...tree, menuItemsById: new Map(tree.menuItemsById).set(menuId, items) }
}

export function withSubMenuItems(tree: MenuTree, subtabs: Entries): MenuTree {
  if (subtabs.every(({ id }) => isDeepEqual(getSubMenuItems(tree, id), subtabs))) return tree
  const added = subtabs.map(({ id }) => [id, subtabs] as const)
  return { ...tree, subMenuItemsById: new Map([...tree.subMenuItemsById, ...added]) }
}

/** The record that describes the last menu of the path. */
export function findMenuItem(tree: MenuTree, path: readonly string[]) {
  const [menuId, parentId] = [path.at(-1), path.at(-2)]
  return [
    ...getMenuItems(tree, parentId),
    ...getSubMenuItems(tree, parentId),
    ...getMenuItems(tree, tree.rootMenuId),
    ...getSubMenuItems(tree, menuId),
  ].find(({ id }) => id === menuId)
}

/** The entry whose `configuretype` the reads below it send as `old_cfgtype`. */
export function findSecondLevelItem(tree: MenuTree, path: readonly string[]) {
  // Only the configuration's own root does not count as a level.
  const isRootLevel =
    tree.rootMenuId !== ConfigurationMenuId.CONFIGURATION && path[0] !== tree.rootMenuId
  const steps = isRootLevel ? [tree.rootMenuId, ...path] : path
  return steps.length > 1 ? findMenuItem(tree, steps.slice(0, 2)) : undefined
}

/** The path continued through the first entry of each menu, down to a list. */
export function descend(tree: MenuTree, path: readonly string[]): readonly string[] {
  const [first] = getMenuItems(tree, path.at(-1))
  return first && !path.includes(first.id) ? descend(tree, [...path, first.id]) : path
}

/** The path to an entry of the root menu. That of the alarm status names the root as well. */
export function toRootEntryPath({ rootMenuId }: MenuTree, entryId: string): string[] {
  return rootMenuId === ConfigurationMenuId.STATUS_ALARMS ? [rootMenuId, entryId] : [entryId]
}

export function getRootEntryId({ rootMenuId }: MenuTree, path: readonly string[]) {
  return path.find((id) => id !== rootMenuId)
}

/** The path with another tab in place of that of the same table. */
export function withTab(path: readonly string[], tabId: string): string[] {
  const table = `${splitMenuId(tabId).tableAddress}-`
  return [...path.filter((id) => !id.startsWith(table)), tabId]
}

/**
 * Where "back" leads: to the nearest menu above that opens something else. An empty path stands for
 * the menu pane, which offers the first two levels itself.
 */
export function getPathAbove(tree: MenuTree, path: readonly string[]): readonly string[] {
  for (let length = path.length - 2; length >= 2; length--) {
    const above = path.slice(0, length)
    if (!isDeepEqual(descend(tree, above), path)) return above
  }
  return []
}

/** When a device has other tabs than its menu: the one that stands for the menu shown. */
export function findSubTabInstead(subtabs: Entries, menuId: string, label: string | undefined) {
  if (subtabs.some(({ id }) => id === menuId)) return undefined
  return subtabs.find((subtab) => subtab.label === label) ?? subtabs[0]
}

/** The unit's quick setup, when hidden, gives way to ours. */
export function filterHiddenMenuItems(
  entries: Entries,
  hiddenMenuItems: readonly string[],
  translate: (key: string) => string,
): Entries {
  const shown = entries.filter(({ id }) => !hiddenMenuItems.includes(id))
  const lastHidden = entries.findLast(({ id }) => hiddenMenuItems.includes(id))
  if (lastHidden?.id !== ConfigurationMenuId.QUICKSETUP) return shown
  return [{ ...QUICK_SETUP_MENU_ITEM, label: translate('t460') }, ...shown]
}
