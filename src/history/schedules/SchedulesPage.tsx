/*
 * Puts the schedules page together for the selected unit: a unit picker and the tree on the left,
 * the chosen schedule on the right. The tree data feeds the location hook, which works out the
 * current item and view from the address, and both are handed on to the content pane. A click in
 * the tree changes the address, and the panes are drawn again from that. Which sections are open
 * is the page's own state and is not in the address.
 */
import { useState } from 'react'
import { Div } from '@/design/foundation/styling/primitives'
import { SiteGuard } from '@/runtime/page/SiteGuard'
import { SuspensionAlert } from '@/runtime/page/SuspensionAlert'
import { TwoPaneLayout } from '@/runtime/page/TwoPaneLayout'
import { useIsInstallationVersionAtLeast41 } from '@/runtime/session/useIsInstallationVersionAtLeast41'
import { ConfigurationUnitSelect } from '@/runtime/site/ConfigurationUnitSelect'
import { usePollingSuspended } from '@/runtime/site/usePollingSuspended'
import { useSelectedUnit } from '@/runtime/site/useSelectedUnit'
import { ScheduleTreeId } from '@/unit/schedules/vocabulary'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { SchedulesContent } from './SchedulesContent'
import { SchedulesTreeView } from './SchedulesTreeView'
import { useScheduleLocation } from './useScheduleLocation'
import { useScheduleTree } from './useScheduleTree'

export function SchedulesPage() {
  const [unit, selectUnit] = useSelectedUnit()
  return (
    <SiteGuard>
      {unit && <SchedulesPageContent unit={unit} onUnitSelection={selectUnit} />}
    </SiteGuard>
  )
}

interface SchedulesPageContentProps {
  unit: UnitRecord
  onUnitSelection: (unit: UnitRecord) => void
}

/**
 * The store section starts open, since the store hours, where the page lands by default, are
 * inside it.
 */
const OPEN_AT_FIRST: string[] = [ScheduleTreeId.STORE]

/** The tree is read and kept here, above both panes: a phone draws only one of them. */
function SchedulesPageContent({ unit, onUnitSelection }: SchedulesPageContentProps) {
  const tree = useScheduleTree(unit)
  const place = useScheduleLocation(tree)
  const [openSections, setOpenSections] = useState(OPEN_AT_FIRST)
  const isSuspended = usePollingSuspended(tree.url, true, useIsInstallationVersionAtLeast41())

  // The content has no key for its unit, so React keeps `openSections` when another unit is passed
  // in, and they have to be reset by hand. Choosing the same unit again returns early and leaves
  // the tree as the user had it.
  function changeUnit(chosen: UnitRecord) {
    if (chosen.unit_addr === unit.unit_addr) return
    onUnitSelection(chosen)
    setOpenSections(OPEN_AT_FIRST)
  }

  function openItem(id: string) {
    // The zone may well be read, and then no Retry would bring the other zones back.
    if (id === ScheduleTreeId.FIRST_ZONE) void tree.zones.refresh()
    // Naming just the item keeps the current view. The new history entry carries no `showsTree`,
    // so a narrow screen moves from the tree to the schedule.
    place.show({ itemId: id })
  }

  const leftPane = (
    <Div display="flex" flexDirection="column" height="100%">
      <ConfigurationUnitSelect selectedUnit={unit} onUnitSelection={changeUnit} />
      <SchedulesTreeView
        tree={tree.nodes}
        selectedId={place.item?.id ?? ScheduleTreeId.STORE_HOURS}
        openSections={openSections}
        onOpenSectionChange={setOpenSections}
        onOpenItem={openItem}
      />
    </Div>
  )

  return (
    <Div display="flex" flexDirection="column" height="100%" style={{ isolation: 'isolate' }}>
      {isSuspended && <SuspensionAlert />}
      <Div position="relative" flex="1 1 0" minHeight={0}>
        <TwoPaneLayout
          visiblePaneOnSm={place.showsTree ? 'left' : 'right'}
          leftPane={leftPane}
          rightPane={<SchedulesContent {...{ tree, place }} />}
        />
      </Div>
    </Div>
  )
}
