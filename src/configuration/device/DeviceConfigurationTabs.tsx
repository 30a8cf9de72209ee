/*
 * Draws a tab bar, the group and page selectors and the settings list of the active tab. Tab and
 * page are state of the column itself, while group and sub-group come from its parent, so that
 * columns side by side move together. A polled read of the active tab yields the groups and pages
 * to choose from, and the list is told to wait until that read has answered for the device and tab
 * on show. A modified value, flagged in the shared equipment state, has the read done again.
 */
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation } from 'react-router'
import { ContentError } from '@/design/components/page-state/ContentError'
import { Div } from '@/design/foundation/styling/primitives'
import { darken } from '@/design/foundation/theme/colors'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { useEquipment } from '@/runtime/equipment/EquipmentProvider'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { buildDeviceKey } from '@/unit/devices/deviceIds'
import type { DeviceRecord } from '@/unit/devices/deviceRecord'
import { fetchDeviceConfigurationList } from '@/unit/menus/deviceSettings'
import { withoutReadings } from '@/unit/menus/listTarget'
import type { ConfigurationMenuItem } from '@/unit/menus/menuItem'
import type { LoginUser } from '@/unit/session/user'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { ConfigurationList } from '../list/ConfigurationList'
import { DeviceConfigurationCommandBar, DeviceConfigurationGroupBar } from './deviceBars'

/** What the device's page gives to every column, so that they share group and sub-group. */
export interface DeviceColumnProps {
  /** Of the login unit. */
  xmlBackendUrl: string
  device: DeviceRecord
  user: LoginUser | null
  selectedGroup?: string
  handleDeviceGroupChange: (group: string) => void
  selectedSubGroup?: string
  handleDeviceSubGroupChange: (subgroup: string) => void
}

interface DeviceConfigurationTabsProps extends DeviceColumnProps {
  unit: UnitRecord
  tabs: readonly ConfigurationMenuItem[]
  /** The tabs are still those of the device shown before. */
  areTabsStale?: boolean
}

/** One column of a device's settings: its tabs, and the list of the active one. */
export function DeviceConfigurationTabs(props: DeviceConfigurationTabsProps) {
  const { xmlBackendUrl, unit, device, user, tabs, areTabsStale } = props
  const { t } = useTranslation()
  const { palette } = useTheme()
  const { pathname } = useLocation()
  const [chosenTabId, setChosenTabId] = useState<string>()
  const [chosenPage, setChosenPage] = useState('0')
  // Falls back to the first tab before any choice, and also when the chosen id is not among the
  // tabs given now.
  const tab = tabs.find(({ id }) => id === chosenTabId) ?? tabs[0]
  const group = props.selectedGroup || '0'
  const subgroup = props.selectedSubGroup || '0'

  // The key is falsy without a tab or while the tabs are stale, so that a new device is not paired
  // with a tab of the one before.
  const { data, error, refresh } = usePoll(
    tab &&
      !areTabsStale && [
        xmlBackendUrl,
        unit,
        withoutReadings(device),
        user,
        tab,
        pathname,
        group,
        subgroup,
      ],
    async (key) => {
      const { groupnames, subgroupnames, multipage } = await fetchDeviceConfigurationList(key)
      // The owner comes from the key, not from the props, which may have moved on by the time of
      // the answer. Indexes 2 and 4 are the device and the tab, so they must follow the key's
      // order.
      return { owner: ownerOf(key[2], key[4]), choices: { groupnames, subgroupnames, multipage } }
    },
    { keepsPreviousData: true },
  )

  // A write can add groups or pages, also to the other column's tab.
  const { state, dispatch } = useEquipment()
  // The flag is reset first, or it would stay set for the next write. Each column acts on the flag
  // of its own render, so one column's reset does not cost the other its refresh.
  useEffect(() => {
    if (!state.isValueModified) return
    dispatch({ type: 'RESET_MODIFIED_FLAGS' })
    void refresh()
  }, [state.isValueModified, dispatch, refresh])

  // Must stay below the hooks, which React needs in the same order on each render.
  if (!tab) return null
  // The data may still be that of the previous device or tab, whose choices are dropped here.
  // After a mere change of group the owner is the same, so the selectors stay.
  const choices = data?.owner === ownerOf(device, tab) ? data.choices : undefined
  // Page "1" holds with a multipage of "2", but falls back to "0" with "1" or while there are no
  // choices. The chosen page is kept in state and counts again on a tab that has it.
  const page = Number(chosenPage) < Number(choices?.multipage) ? chosenPage : '0'

  return (
    <Div display="flex" flexDirection="column" flex="1 1 0" minWidth={0} height="100%">
      <DeviceConfigurationCommandBar
        activeTabId={tab.id}
        tabs={tabs}
        onTabChange={setChosenTabId}
      />
      <DeviceConfigurationGroupBar
        {...choices}
        deviceGroup={group}
        deviceSubgroup={subgroup}
        page={page}
        handleDeviceGroupChange={props.handleDeviceGroupChange}
        onSetDeviceSubgroup={props.handleDeviceSubGroupChange}
        onSetPage={setChosenPage}
      />
      <Div position="relative" flex="1 1 0" minHeight={0} bg={darken(palette.common.bg, 0.01)}>
        {error && !choices ? (
          <ContentError title={t('t17')} message={t('t66')} onRetryClick={refresh} />
        ) : (
          <ConfigurationList
            {...{ unit, device, tab, page }}
            menuId={tab.id}
            deviceGroup={group}
            deviceSubgroup={subgroup}
            // The read above tells the unit whose settings are shown, which must come first.
            isContextPending={!choices}
          />
        )}
      </Div>
    </Div>
  )
}

function ownerOf(device: DeviceRecord, tab: ConfigurationMenuItem) {
  return `${buildDeviceKey(device)} ${tab.id}`
}
