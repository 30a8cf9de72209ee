import { CommandBarContainer } from '@/design/foundation/buttons/CommandBar'
import { Tab } from '@/design/foundation/tabs/Tab'
import { Tabs } from '@/design/foundation/tabs/Tabs'
import type { ConfigurationMenuItem } from '@/unit/menus/menuItem'
import { ConfigurationGroupSelect, ConfigurationPageSelect, SelectorBar } from '../list/selectors'

export function DeviceConfigurationCommandBar({
  activeTabId,
  tabs = [],
  onTabChange,
}: {
  activeTabId: string
  tabs?: readonly ConfigurationMenuItem[]
  onTabChange: (tabId: string) => void
}) {
  return (
    <CommandBarContainer flex="none" height="auto" boxShadow="none">
      <Tabs value={activeTabId} onChange={onTabChange}>
        {tabs.map(({ id, label }) => (
          <Tab key={id} value={id} tab={label} />
        ))}
      </Tabs>
    </CommandBarContainer>
  )
}

interface DeviceConfigurationGroupBarProps {
  groupnames?: readonly string[]
  subgroupnames?: readonly string[]
  multipage?: string
  deviceGroup: string
  deviceSubgroup: string
  page: string
  handleDeviceGroupChange: (group: string) => void
  onSetDeviceSubgroup: (subgroup: string) => void
  onSetPage: (page: string) => void
}

/** Draws nothing when there is nothing to choose. */
export function DeviceConfigurationGroupBar(props: DeviceConfigurationGroupBarProps) {
  const { groupnames = [], subgroupnames = [], multipage = '0' } = props
  const hasGroups = groupnames.length > 0
  const hasPages = Number(multipage) > 0
  if (!hasGroups && !hasPages) return null

  return (
    <SelectorBar>
      {hasGroups && (
        <ConfigurationGroupSelect
          menugroups={groupnames}
          selectedValue={props.deviceGroup}
          onChange={props.handleDeviceGroupChange}
        />
      )}
      {hasGroups && subgroupnames.length > 1 && (
        <ConfigurationGroupSelect
          name="deviceSubgroup"
          menugroups={subgroupnames}
          selectedValue={props.deviceSubgroup}
          onChange={props.onSetDeviceSubgroup}
        />
      )}
      {hasPages && (
        <ConfigurationPageSelect
          multipage={multipage}
          selectedPage={props.page}
          onPageChange={props.onSetPage}
          isFullWidth
        />
      )}
    </SelectorBar>
  )
}
