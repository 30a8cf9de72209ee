import type { ComponentProps, ReactNode } from 'react'
import { Div } from '@/design/foundation/styling/primitives'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { ConfigurationList } from '../list/ConfigurationList'
import { ConfigurationListToolbar } from '../list/ConfigurationListToolbar'
import { useConfiguration } from '../state/ConfigurationProvider'
import { ConfigurationEmptyState, MenuFailure, MenuSpinner } from './placeholders'
import type { MenuDevice } from './useMenuDevice'
import { useMenuLevel } from './useMenuLevel'

/** What a screen hears from the list that it shows. */
export type ListCallbacks = Pick<
  ComponentProps<typeof ConfigurationList>,
  'onPasswordUpdatedForCurrentUser' | 'updateTime'
>

interface ConfigurationMenuLevelProps extends ListCallbacks {
  unit: UnitRecord
  /** The position of its menu in the path. */
  level: number
  deviceFromTopLevel: MenuDevice
  /** Why a level above cannot yet say what this menu is. */
  obstacle?: ReactNode
}

/** One menu of the path. It draws the next one, or, as the last, its list. */
export function ConfigurationMenuLevel(props: ConfigurationMenuLevelProps) {
  const { unit, level, deviceFromTopLevel, onPasswordUpdatedForCurrentUser, updateTime } = props
  const { itemByTabRenderers, activeMenuItem } = useConfiguration()
  const menu = useMenuLevel(unit, level, deviceFromTopLevel)
  const { menuId, tab, device, isPending, place, setPlace, reply, readAgain } = menu

  const obstacle =
    props.obstacle ||
    (menu.devices.hasFailed && <MenuFailure onRetry={menu.devices.retry} />) ||
    (menu.hasFailed && <MenuFailure onRetry={readAgain} />) ||
    (menu.isLoading && <MenuSpinner />)

  if (!menu.isDeepest) {
    return (
      <ConfigurationMenuLevel
        // Nothing that was chosen below one menu may reach the lists below another.
        key={menuId}
        level={level + 1}
        deviceFromTopLevel={{ device, isPending }}
        {...{ unit, obstacle, onPasswordUpdatedForCurrentUser }}
      />
    )
  }
  if (!tab) return obstacle || <ConfigurationEmptyState />
  if (menu.devices.hasFailed) return obstacle

  function notePoll(polledId: string, time: number) {
    // The unit is back, and the cache's own next try for the selectors may be minutes away.
    if (menu.hasFailed) void readAgain()
    updateTime?.(polledId, time)
  }

  const { group: deviceGroup, subgroup: deviceSubgroup, page } = place
  const shown = { unit, menuId, tab, device, deviceGroup, deviceSubgroup, page }
  return (
    <Div testId="config-item-content" display="flex" flexDirection="column" height="100%">
      <ConfigurationListToolbar
        {...shown}
        groupnames={reply?.groupnames ?? []}
        subgroupnames={reply?.subgroupnames ?? []}
        multipage={reply?.multipage ?? '0'}
        setDevice={menu.setDevice}
        setDeviceGroup={(group) => setPlace({ group })}
        setDeviceSubgroup={(subgroup) => setPlace({ subgroup })}
        setPage={(page) => setPlace({ page })}
      />
      <Div id="config-item-content-list" position="relative" flex="1 1 0" minHeight={0}>
        <ConfigurationList
          {...shown}
          isconfigure="1"
          // The list takes part of its context from the location, which follows a moment later.
          isContextPending={isPending || activeMenuItem !== menuId}
          itemRenderer={itemByTabRenderers[menuId]}
          secondLevelMenuItems={menu.secondLevelItem}
          updatePageData={readAgain}
          updateTime={notePoll}
          onPasswordUpdatedForCurrentUser={onPasswordUpdatedForCurrentUser}
        />
      </Div>
    </Div>
  )
}
