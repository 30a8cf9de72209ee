import { HvacLayoutStep, RefrigLayoutStep, WizardTable } from '@/unit/menus/enumerations'

/** All in which the frames of the two layout wizards differ. */
interface LayoutFlow {
  tableName: WizardTable
  /** Both begin with the network and the discovery. */
  steps: readonly string[]
  /** Message keys. */
  texts: Record<'description' | 'networkHelp' | 'finishTitle' | 'running' | 'finished', string>
  testIds: Record<'window' | 'back' | 'next' | 'finish' | 'nothingToSend', string>
}

const REFRIG_FLOW: LayoutFlow = {
  tableName: WizardTable.TABLE_REFRIG_SCAN,
  // The unit counts the gateways as a step of their own. Here they are part of the network step.
  steps: [
    RefrigLayoutStep.NETWORK,
    RefrigLayoutStep.DISCOVERY,
    RefrigLayoutStep.COMPRESSORS,
    RefrigLayoutStep.CIRCUITS,
    RefrigLayoutStep.SUCTION_GROUPS,
  ],
  texts: {
    description: 't150',
    networkHelp: 't3357',
    finishTitle: 't3437',
    running: 't493',
    finished: 't3438',
  },
  testIds: {
    window: 'refrigLayout-saveFile-modal',
    back: 'refrig-layout-back-button',
    next: 'refrig-layout-modalNext-button',
    finish: 'refrig-finish-modal',
    nothingToSend: 'refrigiration-suctionGroup-notification',
  },
}

const HVAC_FLOW: LayoutFlow = {
  tableName: WizardTable.TABLE_HVAC_SCAN,
  steps: [HvacLayoutStep.NETWORK, HvacLayoutStep.DISCOVERY, HvacLayoutStep.HVAC],
  texts: {
    description: 't87',
    networkHelp: 't3370',
    finishTitle: 't3378',
    running: 't798',
    finished: 't3377',
  },
  testIds: {
    window: 'hvac-inner-modal',
    back: 'hvac-back-button',
    next: 'hvac-next-button',
    finish: 'hvac-finish-modal',
    nothingToSend: 'hvacLayout-table-notification',
  },
}

/** Positions in `steps`. The third is the first that edits the scanned rows. */
export const Position = { NETWORK: 0, DISCOVERY: 1, FIRST_EDIT: 2 } as const

export function flowOf(isHvac: boolean): LayoutFlow {
  return isHvac ? HVAC_FLOW : REFRIG_FLOW
}
