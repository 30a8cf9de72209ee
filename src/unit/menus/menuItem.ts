import { type OneOrMany, toArray } from '@/lib/lists'
import type { XmlRecord } from '../wire/parseXml'
import { toRecord } from '../wire/reply'
import { readTable } from './lists'
import { ConfigurationMenuId } from './menuIds'

/** An entry of a menu, or a tab. */
export interface ConfigurationMenuItem {
  /** The address of its table, "-" and `index`. */
  id: string
  index: string
  label?: string
  authtype?: string
  /** A `ComboCode`: which devices its selector offers. */
  combo?: string
  comboreserve?: string
  configuretype?: string
  editable?: string
  needcombinecase?: string
  optimization?: string
  stype?: string
}

/** Stands in for the unit's own entry, since the quick setup is ours. */
export const QUICK_SETUP_MENU_ITEM: ConfigurationMenuItem = {
  authtype: '1',
  combo: '0',
  comboreserve: '0',
  configuretype: '0',
  editable: '1',
  id: ConfigurationMenuId.QUICKSETUP,
  index: '0',
  label: 'Quick Setup',
  needcombinecase: '0',
  optimization: '0',
}

type MenuKey = Parameters<typeof readTable>[0]

export async function readConfigurationMenu(key: MenuKey): Promise<ConfigurationMenuItem[]> {
  const [, , , menuId] = key
  const { items } = await readTable(key)
  return toMenuItems(items?.tabitem, String(menuId))
}

/** Takes a menu that cannot be read for an empty one. */
export function fetchConfigurationMenu(key: MenuKey): Promise<ConfigurationMenuItem[]> {
  return readConfigurationMenu(key).catch((error) => {
    console.warn('The menu could not be read', error)
    return []
  })
}

/** An entry without an index is left out: no command could name it. */
export function toMenuItems(
  tabitem: OneOrMany<XmlRecord>,
  tableAddress: string | undefined,
): ConfigurationMenuItem[] {
  return toArray(tabitem).flatMap((entry) => {
    const item = toRecord<ConfigurationMenuItem>(entry, {})
    return item.index ? [{ ...item, id: `${tableAddress ?? ''}-${item.index}` }] : []
  })
}

export function splitMenuId(menuId: string): { tableAddress: string; tableIndex?: string } {
  const [tableAddress = '', tableIndex] = menuId.split('-')
  return { tableAddress, tableIndex }
}
