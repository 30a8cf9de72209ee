/*
 * Draws the step indicator and the page of the step that the provider holds. The network list is
 * read here and not in its page, because its tabs also go into the refrigeration entries of the
 * indicator. `NetworkStep` gets that table as props, while the other pages are looked up by step
 * and get none.
 */
import { type ComponentType, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ScanTableListIndex } from '@/unit/layout/enumerations'
import { HvacLayoutStep, RefrigLayoutStep } from '@/unit/menus/enumerations'
import type { WizardList } from '@/unit/menus/wizardList'
import { useWizardTable } from '../lists/useWizardTable'
import { buildHvacLayoutSteps, buildRefrigLayoutSteps } from '../window/stepLists'
import { WizardSteps } from '../window/WizardSteps'
import { CircuitsStep } from './circuits/CircuitsStep'
import { DiscoveryStep } from './discovery/DiscoveryStep'
import { flowOf, Position } from './flows'
import { HvacStep } from './hvac/HvacStep'
import { NetworkStep } from './network/NetworkStep'
import { CompressorsStep } from './packs/CompressorsStep'
import { useRefriglayout } from './RefrigLayoutProvider'
import { SuctionGroupsStep } from './suction-groups/SuctionGroupsStep'

/**
 * The network step has no entry, since it is drawn separately with the table as its props.
 */
const REFRIG_PAGES: Record<string, ComponentType> = {
  [RefrigLayoutStep.DISCOVERY]: DiscoveryStep,
  [RefrigLayoutStep.COMPRESSORS]: CompressorsStep,
  [RefrigLayoutStep.CIRCUITS]: CircuitsStep,
  [RefrigLayoutStep.SUCTION_GROUPS]: SuctionGroupsStep,
}

const HVAC_PAGES: Record<string, ComponentType> = {
  [HvacLayoutStep.DISCOVERY]: DiscoveryStep,
  [HvacLayoutStep.HVAC]: HvacStep,
}

/** The step indicator and the current page. */
export function LayoutSteps() {
  const { t } = useTranslation()
  const { isHvac, step } = useRefriglayout()
  const { tableName, steps } = flowOf(isHvac)
  const table = useRefrigLayoutTableContent(ScanTableListIndex.NETWORK, tableName)

  const position = steps.indexOf(step)
  // Until the first list has arrived there are no tabs, and the refrigeration entries are built
  // from an empty array.
  const tabs = table.lastList?.tabs ?? []
  const entries = isHvac ? buildHvacLayoutSteps(t) : buildRefrigLayoutSteps(true, tabs, t)
  // A step without an entry gives undefined, and then no page is drawn from the map.
  const Page = (isHvac ? HVAC_PAGES : REFRIG_PAGES)[step]
  // Positions count from 0 and the indicator from 1. The cap matters when there are fewer entries
  // than steps: position 4 with 3 entries shows 3, not 5.
  return (
    <>
      <WizardSteps steps={entries} activeStepNumber={Math.min(position + 1, entries.length)} />
      {position === Position.NETWORK && <NetworkStep {...table} />}
      {Page && <Page />}
    </>
  )
}

/** `lastList` keeps the names of the steps and the number of pages while another page is read. */
function useRefrigLayoutTableContent(listIndex: string, tableName: string) {
  const { unit, page } = useRefriglayout()
  const table = useWizardTable(unit, listIndex, tableName, undefined, page)
  const [lastList, setLastList] = useState<WizardList>()
  // Setting state while rendering makes React render again at once. The comparison ends that,
  // since the second pass finds the same object. A poll without data leaves the old list in place.
  if (table.poll.data && table.poll.data !== lastList) setLastList(table.poll.data)
  return { ...table, lastList }
}
