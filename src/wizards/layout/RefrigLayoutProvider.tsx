import { createContext, type PropsWithChildren, use, useMemo, useState } from 'react'
import type { RefrigScan } from '@/unit/layout/discovery'
import type { HvacScan } from '@/unit/layout/hvacScan'
import type {
  DeviceModelList,
  DiscoveryTableRow,
  LayoutConstraints,
  LayoutTreeNode,
} from '@/unit/layout/layoutRow'
import { RefrigLayoutStep } from '@/unit/menus/enumerations'
import type { UnitRecord } from '@/unit/site/unitRecord'

/** What a layout wizard has collected. Only Finish sends any of it to the unit. */
export interface LayoutState {
  /** A `RefrigLayoutStep` or an `HvacLayoutStep`. */
  step: string
  /** Of the network list. */
  page: string
  /** A gateway's tick is on its way to the unit. */
  isWriting: boolean
  /** What the unit has said in place of its gateways. */
  notAuth: string | null
  /** As it was read, offline devices included; the steps never change its rows. */
  scan: RefrigScan | HvacScan | null
  /** Devices that are not online are planned too. */
  isOfflineProgramming: boolean

  discoveryTableData: DiscoveryTableRow[]
  deviceConstraintsData: LayoutConstraints
  /** The tree of packs, suction groups, cases and sections. */
  compressorControlData: LayoutTreeNode[]
  allowMultiCaseCreation: boolean

  hvacFinalTableData: DiscoveryTableRow[]
  /** The list that the models of the HVAC table were chosen from. Null until there is a table. */
  hvacDeviceTypeModelList: DeviceModelList | null

  /** How many typed addresses have been refused. Each is unset since. */
  refusals: number
}

/** What is thrown away on the way back to the scan. */
export const EMPTY_LAYOUT = {
  scan: null,
  isOfflineProgramming: true,
  discoveryTableData: [],
  deviceConstraintsData: {},
  compressorControlData: [],
  hvacFinalTableData: [],
  hvacDeviceTypeModelList: null,
} satisfies Partial<LayoutState>

const START: LayoutState = {
  ...EMPTY_LAYOUT,
  step: RefrigLayoutStep.NETWORK,
  page: '0',
  isWriting: false,
  notAuth: null,
  allowMultiCaseCreation: false,
  refusals: 0,
}

type Patch = Partial<LayoutState>

interface Wizard {
  unit: UnitRecord
  isHvac: boolean
}

interface Layout extends LayoutState, Wizard {
  /** The state with every `update` so far, also before it is drawn. */
  getLayout: () => LayoutState
  /** A function is called once and at once, also in strict mode. */
  update: (patch: Patch | ((layout: LayoutState) => Patch)) => void
}

const LayoutContext = createContext<Layout | null>(null)

/** Serves the refrigeration and the HVAC layout wizard, and lives as long as the window. */
export function RefrigLayoutProvider({ unit, isHvac, children }: PropsWithChildren<Wizard>) {
  const [state, setState] = useState(START)
  const [calls] = useState((): Pick<Layout, 'getLayout' | 'update'> => {
    let latest = START
    return {
      getLayout: () => latest,
      update(patch) {
        latest = { ...latest, ...(typeof patch === 'function' ? patch(latest) : patch) }
        setState(latest)
      },
    }
  })
  const layout = useMemo(() => ({ ...state, ...calls, unit, isHvac }), [state, calls, unit, isHvac])
  return <LayoutContext value={layout}>{children}</LayoutContext>
}

export function useRefriglayout() {
  const layout = use(LayoutContext)
  if (!layout) throw new Error('useRefriglayout must be used within a RefrigLayoutProvider')
  return layout
}
