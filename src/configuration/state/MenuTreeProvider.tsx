import { createContext, type PropsWithChildren, use, useCallback, useMemo, useState } from 'react'
import { useLocation } from 'react-router'
import type { ConfigurationMenuItem } from '@/unit/menus/menuItem'
import { getPathMenuIds } from '@/unit/menus/menuPath'
import {
  createMenuTree,
  descend,
  type MenuTree,
  withMenuItems,
  withSubMenuItems,
} from '@/unit/menus/menuTree'
import { useConfiguration } from './ConfigurationProvider'

interface MenuTreeState {
  tree: MenuTree
  /** The menus shown: those of the location, continued to a list. The location follows. */
  path: readonly string[]
  /** Takes in what a unit has answered for a menu. */
  learnMenu: (menuId: string, reply: MenuReply) => void
}

type MenuReply = Partial<Record<'tabs' | 'subtabs', readonly ConfigurationMenuItem[]>>

const MenuTreeContext = createContext<MenuTreeState | null>(null)

/** The menus that this visit has come to know. They serve every unit of the site. */
export function MenuTreeProvider({ children }: PropsWithChildren) {
  const { route, rootMenuId } = useConfiguration()
  const { pathname } = useLocation()
  const [tree, setTree] = useState(() => createMenuTree(rootMenuId))

  const learnMenu = useCallback((menuId: string, { tabs = [], subtabs = [] }: MenuReply) => {
    setTree((known) => withSubMenuItems(withMenuItems(known, menuId, tabs), subtabs))
  }, [])

  const state = useMemo(
    () => ({ tree, path: descend(tree, getPathMenuIds(route, pathname)), learnMenu }),
    [tree, route, pathname, learnMenu],
  )
  return <MenuTreeContext value={state}>{children}</MenuTreeContext>
}

export function useMenuTree() {
  const state = use(MenuTreeContext)
  if (!state) throw new Error('useMenuTree must be used within a MenuTreeProvider')
  return state
}
