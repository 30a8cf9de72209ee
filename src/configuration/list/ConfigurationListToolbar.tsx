/*
 * Draws the bar above a configuration list, with selectors for the place to read and, on
 * searchable tabs, a search box. The parent owns the device, group, sub-group and page: they come
 * in as props, and a choice goes back through the setters. The search text and the food group go
 * to the shared configuration menu state instead. Nothing is drawn when the tab has no devices,
 * groups, sub-groups or pages to choose from.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { SearchInput } from '@/design/components/fields/SearchInput'
import { usePrevious } from '@/design/foundation/hooks/usePrevious'
import { Div } from '@/design/foundation/styling/primitives'
import { useDevicesByCombo } from '@/runtime/devices/useDevicesByCombo'
import { buildDeviceKey } from '@/unit/devices/deviceIds'
import type { DeviceRecord } from '@/unit/devices/deviceRecord'
import { ComboCode } from '@/unit/devices/enumerations'
import { SEARCHABLE_TABS } from '@/unit/menus/listSearch'
import { FIRST_FOOD_GROUP } from '@/unit/menus/listTarget'
import type { ConfigurationMenuItem } from '@/unit/menus/menuItem'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { useConfigurationMenu } from '../state/ConfigurationMenuProvider'
import { BarItem, BarSelect, PlaceSelectors, SelectorBar } from './selectors'

interface ConfigurationListToolbarProps {
  tab: ConfigurationMenuItem
  unit: UnitRecord | undefined
  menuId: string
  device: DeviceRecord | undefined
  setDevice: (device: DeviceRecord) => void
  deviceGroup: string
  setDeviceGroup: (group: string) => void
  deviceSubgroup: string
  setDeviceSubgroup: (subgroup: string) => void
  page: string
  setPage: (page: string) => void
  multipage?: string
  groupnames?: readonly string[]
  subgroupnames?: readonly string[]
}

const SEARCH_DELAY_MS = 300

/** Chooses the device, group, sub-group and page that the list below it is read for. */
export function ConfigurationListToolbar(props: ConfigurationListToolbarProps) {
  const { tab, unit, menuId, device, deviceGroup, deviceSubgroup, page } = props
  const { multipage, groupnames = [], subgroupnames = [] } = props
  const { devices, isLoading, refresh } = useDevicesByCombo({
    unit,
    combo: tab.combo,
    stype: tab.stype,
  })
  // A search covers all pages, so the page select is hidden meanwhile by handing down '0' as
  // multipage.
  const { searchMode } = useConfigurationMenu()

  // The tab just left may have added a device or renamed one.
  const hasMenuChanged = (usePrevious(menuId) ?? menuId) !== menuId
  // There is no dependency list, so the flag alone decides whether a render causes a refresh. On
  // the first render the fallback to menuId keeps it false.
  useEffect(() => {
    if (hasMenuChanged) void refresh()
  })

  const hasDevices = tab.combo !== ComboCode.COMBO_NONE && tab.combo !== ComboCode.COMBO_UNITS
  const hasGroups = groupnames.length > 1
  // A missing multipage becomes NaN, which is not above 0 and so counts as no pages.
  const hasPages = Number(multipage) > 0
  if (!hasDevices && !hasGroups && !hasPages && subgroupnames.length < 2) return null
  // The empty bar holds its place while the devices load, so the list below does not jump.
  if (isLoading) return <SelectorBar />

  const isSearchable = SEARCHABLE_TABS.includes(menuId)
  // On such a tab the food group select stands in for the group and sub-group selects, which get
  // empty lists.
  const isOfFoodGroup = tab.combo === ComboCode.COMBO_CPT
  return (
    <SelectorBar>
      {isSearchable && (
        <SearchBox key={[unit?.unit_addr, menuId, device && buildDeviceKey(device)].join()} />
      )}
      <PlaceSelectors
        devices={devices}
        combo={tab.combo}
        groupnames={hasGroups && !isOfFoodGroup ? groupnames : []}
        subgroupnames={isOfFoodGroup ? [] : subgroupnames}
        multipage={searchMode ? '0' : multipage}
        choice={{ device, group: deviceGroup, subgroup: deviceSubgroup, page }}
        isPageFullWidth={!isSearchable}
        suffix="Select"
        onChange={({ device, group, subgroup, page }) => {
          // The resets arrive as the string '0', which is truthy, so they pass these checks. A
          // field that is missing from the change leaves its setter uncalled.
          if (device) props.setDevice(device)
          if (group) props.setDeviceGroup(group)
          if (subgroup) props.setDeviceSubgroup(subgroup)
          if (page) props.setPage(page)
        }}
      />
      {isOfFoodGroup && <FoodGroupSelect />}
    </SelectorBar>
  )
}

/** A new box is empty, and ends the search of the one before it. */
function SearchBox() {
  const { t } = useTranslation()
  const { onSetSearchValue } = useConfigurationMenu()
  const [text, setText] = useState('')
  // Lets the effects below call the latest setter without depending on it; otherwise a new setter
  // would restart the timer.
  const search = useEffectEvent(onSetSearchValue)

  // Typing restarts the wait: with "a" at 0 ms and "ab" at 100 ms, the first timer is cleared and
  // a single search for "ab" starts at 400 ms.
  useEffect(() => {
    const timer = setTimeout(() => search(text), SEARCH_DELAY_MS)
    return () => clearTimeout(timer)
  }, [text])
  // Ends the former search at once on mounting, without the delay. The key given to this box makes
  // it mount anew when unit, menu or device changes.
  useEffect(() => search(''), [])

  return (
    <BarItem width="min(300px, 40%)" testId="list-item-search-commandBarItem">
      <Div p="4px">
        <SearchInput
          testId="configuration-listItem-searchInput"
          placeholder={t('t3342')}
          aria-label={t('t3342')}
          value={text}
          onChange={({ target }) => setText(target.value)}
        />
      </Div>
    </BarItem>
  )
}

/**
 * Labels and values both count from 1: position 0 gives "CPT 1" with value "1", and the last is
 * "CPT 7" with "7".
 */
const FOOD_GROUPS = Array.from({ length: 7 }, (_, position) => ({
  label: `CPT ${position + 1}`,
  value: String(position + 1),
}))

function FoodGroupSelect() {
  const { foodGroup, onSetFoodGroup } = useConfigurationMenu()
  const index = foodGroup?.index ?? FIRST_FOOD_GROUP
  return (
    <BarItem width="max(25%, 240px)">
      <BarSelect
        name="foodGroup"
        testId="configuration-menu-food groups-selectInput"
        label="Food Groups"
        options={FOOD_GROUPS}
        shown={FOOD_GROUPS.find(({ value }) => value === index)}
        onChoose={({ label, value }) => onSetFoodGroup({ label, index: value })}
      />
    </BarItem>
  )
}
