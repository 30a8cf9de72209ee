import type { ComponentType } from 'react'
import { useLocation } from 'react-router'
import { useIsSmallScreen } from '@/design/foundation/layout/useScreenSize'
import { Div } from '@/design/foundation/styling/primitives'
import { darken } from '@/design/foundation/theme/colors'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { UnitLine } from '@/runtime/page/UnitLine'
import { PageNotFound } from '@/runtime/routing/PageNotFound'
import { isSameAddress, type UnitRecord } from '@/unit/site/unitRecord'
import type { MenuLocationState } from '../menu/useMenuLocation'
import { ROW_HEIGHT } from '../rows/rowLayout'
import { ConfigurationMenuProvider } from '../state/ConfigurationMenuProvider'
import { useMenuTree } from '../state/MenuTreeProvider'
import { ConfigurationItemHeader } from './ConfigurationItemHeader'
import { ConfigurationMenuLevel, type ListCallbacks } from './ConfigurationMenuLevel'

export interface MenuContentOptions extends ListCallbacks {
  /** The root entries that open a pane of ours, and no list of the unit; by their ids. */
  ownPanes?: ReadonlyMap<string, ComponentType<{ unit: UnitRecord }>>
  /** When each list was last read, for the header to show. */
  updateTimeByMenuId?: Readonly<Record<string, number>>
}

/** The right pane: the header, and below it whatever the path leads to. */
export function ConfigurationMenuContent({
  unit,
  ownPanes,
  updateTimeByMenuId,
  ...callbacks
}: MenuContentOptions & { unit: UnitRecord }) {
  const { palette } = useTheme()
  const { path } = useMenuTree()
  const isSmallScreen = useIsSmallScreen()
  const deviceFromTopLevel = useDeviceOfLocation(unit)
  const OwnPane = ownPanes?.get(path[0] ?? '')

  function drawContent() {
    if (OwnPane) return <OwnPane unit={unit} />
    if (path.some((id) => id.startsWith('-'))) return <PageNotFound />
    return <ConfigurationMenuLevel level={0} {...{ unit, deviceFromTopLevel }} {...callbacks} />
  }

  return (
    <ConfigurationMenuProvider>
      <Div display="flex" flexDirection="column" height="100%">
        {/* A phone hides the selector, and a reload goes back to the first unit. */}
        {isSmallScreen && <UnitLine unit={unit} />}
        {/* On a phone the header holds the only way back to the menu. */}
        {(!OwnPane || isSmallScreen) && (
          <ConfigurationItemHeader updateTime={updateTimeByMenuId?.[path.at(-1) ?? '']} />
        )}
        <Div
          position="relative"
          flex="1 1 0"
          // So that the row that is typed in can be scrolled to above a phone's keyboard.
          minHeight={ROW_HEIGHT}
          overflow="auto"
          bg={darken(palette.common.bg, 0.04)}
        >
          {drawContent()}
        </Div>
      </Div>
    </ConfigurationMenuProvider>
  )
}

/** After a reload or the browser's Back: the device that this location was reached with. */
function useDeviceOfLocation(unit: UnitRecord) {
  const state: MenuLocationState | null = useLocation().state
  return { device: isSameAddress(state?.device?.host, unit.unit_addr) ? state?.device : undefined }
}
