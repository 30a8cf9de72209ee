/*
 * Provides the two bars above a device's settings list: the tabs, and the selectors for group,
 * sub-group and page. Neither holds state; the current choice comes in as props and each change
 * goes out through a callback.
 */
import { CommandBarContainer } from '@/design/foundation/buttons/CommandBar'
import { Tab } from '@/design/foundation/tabs/Tab'
import { Tabs } from '@/design/foundation/tabs/Tabs'
import type { ConfigurationMenuItem } from '@/unit/menus/menuItem'
import { PlaceSelectors, SelectorBar } from '../list/selectors'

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
  const { groupnames = [], subgroupnames, multipage = '0', deviceGroup, deviceSubgroup } = props
  const hasGroups = groupnames.length > 0
  // Written as "not above 0" so that a multipage that is no number also counts as no pages.
  // Sub-groups alone do not bring up the bar, and are passed on only along with groups.
  if (!hasGroups && !(Number(multipage) > 0)) return null

  return (
    <SelectorBar>
      <PlaceSelectors
        {...{ groupnames, multipage }}
        subgroupnames={hasGroups ? subgroupnames : []}
        choice={{ group: deviceGroup, subgroup: deviceSubgroup, page: props.page }}
        isPageFullWidth
        // Both columns show this group and sub-group: a new group in one resets nothing in the other.
        onChange={({ group, subgroup, page = '0' }) => {
          // Reports one change at a time, the group before the sub-group. Ids are strings, so the
          // first group, "0", is still truthy and is not mistaken for a change of page.
          if (group) props.handleDeviceGroupChange(group)
          else if (subgroup) props.onSetDeviceSubgroup(subgroup)
          else props.onSetPage(page)
        }}
      />
    </SelectorBar>
  )
}
