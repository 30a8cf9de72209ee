import { createContext, type PropsWithChildren, use, useCallback, useMemo, useState } from 'react'
import { useLocation } from 'react-router'
import { useForgetReads } from '@/runtime/request-cache/useForgetReads'
import { routes } from '@/runtime/routing/routes'
import type { ReadList } from '@/unit/menus/itemChanges'
import type { DeviceListCache } from '@/unit/menus/listPage'
import { ConfigurationMenuId } from '@/unit/menus/menuIds'
import type { ItemRenderer } from '../rows/rowTypes'
import { ConfigurationModalContext } from './ConfigurationModalContext'

export interface ConfigurationProviderProps {
  /** The path of the screen; the ids of the chosen menus follow it. */
  route?: string
  rootMenuId?: string
  /** Draws the rows of a tab in place of the usual row; by the tab's id. */
  itemByTabRenderers?: Readonly<Record<string, ItemRenderer>>
}

interface ConfigurationState extends Required<ConfigurationProviderProps> {
  /** The last segment of the path. */
  activeMenuItem: string
  cachedDevices: DeviceListCache
  /** Another security level is chosen in that list, whose action applies it and ends the session. */
  isSecurityEnforcementChanged: (list: ReadList) => boolean
  onSetSecurityEnforcementChanged: (list: ReadList, isChanged: boolean) => void
}

const placeOf = ({ unit, menuId }: ReadList) => `${unit.unit_addr}/${menuId}`

const NO_RENDERERS = {}

const ConfigurationContext = createContext<ConfigurationState | null>(null)

/** What the menus, lists and rows of one screen share. A row needs no other provider. */
export function ConfigurationProvider({
  route = routes.pages.configuration,
  rootMenuId = ConfigurationMenuId.CONFIGURATION,
  itemByTabRenderers = NO_RENDERERS,
  children,
}: PropsWithChildren<ConfigurationProviderProps>) {
  const activeMenuItem = useLocation().pathname.split('/').findLast(Boolean) ?? ''
  const [cachedDevices] = useState<DeviceListCache>(() => new Map())
  useForgetReads(cachedDevices)
  const [securityChangedIn, setSecurityChangedIn] = useState<string>()
  const onSetSecurityEnforcementChanged = useCallback((list: ReadList, isChanged: boolean) => {
    setSecurityChangedIn(isChanged ? placeOf(list) : undefined)
  }, [])

  const state = useMemo(
    () => ({
      route,
      rootMenuId,
      itemByTabRenderers,
      activeMenuItem,
      cachedDevices,
      isSecurityEnforcementChanged: (list: ReadList) => placeOf(list) === securityChangedIn,
      onSetSecurityEnforcementChanged,
    }),
    [
      route,
      rootMenuId,
      itemByTabRenderers,
      activeMenuItem,
      cachedDevices,
      securityChangedIn,
      onSetSecurityEnforcementChanged,
    ],
  )
  return (
    <ConfigurationContext value={state}>
      <ConfigurationModalContext>{children}</ConfigurationModalContext>
    </ConfigurationContext>
  )
}

export function useConfiguration() {
  const state = use(ConfigurationContext)
  if (!state) throw new Error('useConfiguration must be used within a ConfigurationProvider')
  return state
}
