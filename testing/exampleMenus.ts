import type { ConfigurationMenuItem } from '@/unit/menus/menuItem'
import { createMenuTree, withMenuItems, withSubMenuItems } from '@/unit/menus/menuTree'

/** The entries of a table, from their labels by index. */
export function entries(table: number | string, labels: object): ConfigurationMenuItem[] {
  return Object.entries(labels).map(([index, label]) => ({ id: `${table}-${index}`, index, label }))
}

/** Three levels, and the sub-tabs of a second make of leak detector. */
export function exampleTree() {
  const menus = {
    20091: entries(20091, { 1: 'Time', 2: 'System', 5: 'Refrigeration', 12: 'Extras' }),
    '20091-2': entries(20085, { 0: 'Store', 1: 'Users' }),
    '20091-5': entries(20083, { 1: 'Suction', 4: 'Leak detectors' }),
    '20083-1': entries(20059, { 0: 'Control', 3: 'Sensitivity' }),
    '20083-4': entries(20066, { 0: 'Status', 1: 'Setup' }),
  }
  const tree = Object.entries(menus).reduce(
    (known, [id, items]) => withMenuItems(known, id, items),
    createMenuTree('20091'),
  )
  return withSubMenuItems(tree, entries(20067, { 0: 'Status', 1: 'Setup' }))
}
