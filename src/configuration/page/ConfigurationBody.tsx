import { useIsSmallScreen } from '@/design/foundation/layout/useScreenSize'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { SiteGuard } from '@/runtime/page/SiteGuard'
import { TwoPaneLayout } from '@/runtime/page/TwoPaneLayout'
import { ConfigurationUnitSelect } from '@/runtime/site/ConfigurationUnitSelect'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { ConfigurationMenu } from '../menu/ConfigurationMenu'
import { useMenuLocation } from '../menu/useMenuLocation'
import { useRootMenu } from '../menu/useRootMenu'
import { ConfigurationAuthProvider } from '../state/ConfigurationAuthProvider'
import {
  ConfigurationProvider,
  type ConfigurationProviderProps,
} from '../state/ConfigurationProvider'
import { MenuTreeProvider, useMenuTree } from '../state/MenuTreeProvider'
import { ConfigurationMenuContent, type MenuContentOptions } from './ConfigurationMenuContent'
import { ConfigurationEmptyState, MenuFailure, MenuSpinner } from './placeholders'

interface PanesProps extends MenuContentOptions {
  /** As `useSelectedUnit` gives them. */
  unit: UnitRecord
  onUnitSelection: (unit: UnitRecord) => void
  /** The ids of the root entries to leave out. */
  hiddenMenuItems?: readonly string[]
}

export interface ConfigurationBodyProps
  extends ConfigurationProviderProps,
    Omit<PanesProps, 'unit'> {
  unit: UnitRecord | undefined
  writeAccess: boolean
}

/** A screen that browses one root menu of a unit: selector and menu left, the chosen list right. */
export function ConfigurationBody(props: ConfigurationBodyProps) {
  const { route, rootMenuId, itemByTabRenderers, writeAccess, unit, ...panes } = props
  return (
    <ConfigurationAuthProvider access={{ writeAccess }}>
      <ConfigurationProvider {...{ route, rootMenuId, itemByTabRenderers }}>
        <MenuTreeProvider>
          <SiteGuard>
            <Layer>{unit && <Panes unit={unit} {...panes} />}</Layer>
          </SiteGuard>
        </MenuTreeProvider>
      </ConfigurationProvider>
    </ConfigurationAuthProvider>
  )
}

/** Keeps the bars and open selectors of the panes below the menus of the page's own header. */
const Layer = styled('div')`
  height: 100%;
  isolation: isolate;
`

const NONE_HIDDEN: readonly string[] = []

/** The root menu is read here, above both panes: a phone draws only one of them. */
function Panes({ unit, onUnitSelection, hiddenMenuItems = NONE_HIDDEN, ...options }: PanesProps) {
  const { path } = useMenuTree()
  const isSmallScreen = useIsSmallScreen()
  const rootMenu = useRootMenu(unit, hiddenMenuItems)
  const lastEntryId = useMenuLocation()

  const obstacle =
    !rootMenu.isKnown &&
    (rootMenu.hasFailed ? <MenuFailure onRetry={rootMenu.retry} /> : <MenuSpinner />)
  // Another unit starts without the device, the search and the rows of the former.
  const content = <ConfigurationMenuContent key={unit.unit_addr} unit={unit} {...options} />

  return (
    <TwoPaneLayout
      // Without a menu there is no back button, and the selector is the way to another unit.
      visiblePaneOnSm={path.length > 0 && !rootMenu.hasFailed ? 'right' : 'left'}
      leftPane={
        <Div display="flex" flexDirection="column" height="100%">
          <ConfigurationUnitSelect selectedUnit={unit} onUnitSelection={onUnitSelection} />
          <Div position="relative" flex="1 1 0" minHeight={0} overflow="auto">
            {(isSmallScreen && obstacle) || <ConfigurationMenu {...{ unit, lastEntryId }} />}
          </Div>
        </Div>
      }
      rightPane={obstacle || (path.length > 0 ? content : <ConfigurationEmptyState />)}
    />
  )
}
