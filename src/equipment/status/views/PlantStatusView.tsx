/*
 * Builds four status views from one factory, each described by a plain settings object. A view
 * polls through fetchRackDevice and draws a summary, a schematic and the chart from the polled
 * record. Its feature flag chooses between a summary computed by the view's own summarize function
 * and a fixed one laid out from lists of parameter tags. The factory runs while the module loads,
 * so what it reads from the settings is settled before the first render.
 */
import type { ComponentType } from 'react'
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { fetchRackDevice } from '@/unit/devices/deviceFetchers'
import { SchematicSection, SchematicTile, StatusPanels } from '../blocks/panels'
import { StatusRows } from '../blocks/StatusRow'
import { StatusSummarySection } from '../blocks/StatusSummarySection'
import { SetSummary, ValueColumn } from '../blocks/summaries'
import { DeviceDataFetcher, type StatusViewProps } from '../DeviceDataFetcher'
import { findTagParameter } from '../rules/lookups'
import { toSetpointRows } from '../rules/rows'
import type { StatusRecord } from '../rules/statusRecord'
import {
  type Summary,
  summarizeHeatReclaim,
  summarizeHpControl,
  summarizeReceiver,
  summarizeTapWater,
} from '../rules/summarySets'
import { HeatReclaimSchematic } from '../schematics/HeatReclaimSchematic'
import { HpControlSchematic } from '../schematics/HpControlSchematic'
import { ReceiverControlSchematic } from '../schematics/ReceiverControlSchematic'
import { TapWaterSchematic } from '../schematics/TapWaterSchematic'
import type { StatusBundle } from '../useDeviceStatus'

// The four controls of a CO2 pack, which share one shape.

interface PlantView {
  /**
   * Typed from the hook's own parameter, so a name the hook does not accept fails to compile.
   */
  flag: Parameters<typeof useFeatureFlag>[0]
  fetchBaseKey: string
  testId: string
  /**
   * Called in the render path when the flag is on; with the flag off, the fixed layout below is
   * used instead.
   */
  summarize: (device: StatusRecord) => Summary
  Schematic: ComponentType<{ record: StatusRecord }>
  /** The schematic stands above the chart, and cannot be folded away. */
  leadsWithSchematic?: boolean
  /** With the flag off: the field of the setpoint, and the rows of the second and third column. */
  fixed: { setpoint: 'ctrl_val' | 'setpoint'; second: TagRow[]; third?: TagRow[] }
}

/**
 * The sensor number fills the {number} slot of the text, so several rows can share one text id.
 * ['t967', 'shr8', '8'] looks up the tag shr8 and labels it with t967 and the number 8.
 */
type TagRow = [textId: string, tag: string, sensorNumber?: string]

/**
 * These calls run before the line that declares plantView is reached. That works because a
 * function declaration is hoisted; as a const arrow function it would throw here.
 */
export const HpControlStatusView = plantView({
  flag: 'EquipmentStatusHpControlView',
  fetchBaseKey: 'hp_control',
  testId: 'equipment-hpControl-graphic-container',
  summarize: summarizeHpControl,
  Schematic: HpControlSchematic,
  fixed: {
    setpoint: 'ctrl_val',
    second: [
      ['t983', 'vhp'],
      ['t984', 'pgc_reference'],
      ['t985', 'ejector_od'],
    ],
  },
})

export const ReceiverControlStatusView = plantView({
  flag: 'EquipmentStatusReceiverControlView',
  fetchBaseKey: 'receiver_control',
  testId: 'equipment-receiverControl-graphic-container',
  summarize: summarizeReceiver,
  Schematic: ReceiverControlSchematic,
  fixed: {
    setpoint: 'setpoint',
    second: [
      ['t976', 'trec'],
      ['t977', 'prec'],
      ['t978', 'vrec'],
      ['t979', 'reference'],
      ['t980', 'reference_derived'],
      ['t969', 'sd'],
    ],
  },
})

/**
 * Four rows share the text t967 and differ in their sensor number alone. The order of the entries
 * is the order on screen, so it need not follow the numbers.
 */
export const HeatReclaimStatusView = plantView({
  flag: 'EquipmentStatusHeatReclaimView',
  fetchBaseKey: 'heat_reclaim',
  testId: 'equipment-heatReclaim-graphic-container',
  summarize: summarizeHeatReclaim,
  Schematic: HeatReclaimSchematic,
  leadsWithSchematic: true,
  fixed: {
    setpoint: 'ctrl_val',
    second: [
      ['t967', 'shr8', '8'],
      ['t971', 'reference'],
      ['t968', 'pump_status'],
      ['t967', 'shr3', '3'],
      ['t967', 'shr4', '4'],
    ],
    third: [
      ['t967', 'shr2', '2'],
      ['t969', 'sd'],
      ['t970', 'v3hr'],
    ],
  },
})

/**
 * Laid out like the heat reclaim view, but the setpoint comes from the field setpoint instead of
 * ctrl_val.
 */
export const TapWaterStatusView = plantView({
  flag: 'EquipmentStatusTapWaterView',
  fetchBaseKey: 'tap_water',
  testId: 'equipment-tapWater-graphic-container',
  summarize: summarizeTapWater,
  Schematic: TapWaterSchematic,
  leadsWithSchematic: true,
  fixed: {
    setpoint: 'setpoint',
    second: [
      ['t972', 'stw8', '8'],
      ['t971', 'reference'],
      ['t974', 'pump_status'],
      ['t972', 'stw3', '3'],
      ['t972', 'stw4', '4'],
    ],
    third: [
      ['t972', 'stw2', '2'],
      ['t969', 'sd'],
      ['t975', 'v3tw'],
    ],
  },
})

/**
 * Returns a new component type on each call, so it must be called at module level. Called during a
 * render, it would make React unmount and remount the whole view each time.
 */
function plantView(view: PlantView) {
  const { flag, fetchBaseKey, testId, summarize, Schematic, leadsWithSchematic, fixed } = view
  // A leading schematic gets the tile, any other the section. The same setting decides below on
  // which side of the panel the chart is drawn.
  const Panel = leadsWithSchematic ? SchematicTile : SchematicSection

  return function PlantStatusView({ chart, ...source }: StatusViewProps) {
    // The flag name is fixed for the life of the component, so each view keeps asking for the same
    // flag.
    const usesSet = useFeatureFlag(flag)
    return (
      <DeviceDataFetcher fetchBaseKey={fetchBaseKey} fetchFn={fetchRackDevice} {...source}>
        {(status) => (
          <>
            {usesSet ? (
              <SetSummary {...summarize(status.polled)} isLoading={status.isLoading} />
            ) : (
              <FixedSummary {...status} {...fixed} />
            )}
            <StatusPanels testId={testId}>
              {!leadsWithSchematic && chart}
              <Panel name={status.polled.name} isLoading={status.isLoading}>
                <Schematic record={status.polled} />
              </Panel>
              {leadsWithSchematic && chart}
            </StatusPanels>
          </>
        )}
      </DeviceDataFetcher>
    )
  }
}

function FixedSummary(props: StatusBundle & PlantView['fixed']) {
  const { polled, isLoading, setpoint, second, third } = props

  // Keeps one row per tag even when the device has no such parameter: the value is then undefined
  // and the label remains. A tag row without a sensor number passes an empty one to the text.
  function drawRows(tagRows: TagRow[]) {
    const rows = tagRows.map(([textId, tag, number = '']) => ({
      textId,
      textValues: { number },
      value: findTagParameter(tag, polled)?.value,
    }))
    return <StatusRows rows={rows} isLoading={isLoading} />
  }

  // The settings name the field to read: 'ctrl_val' takes polled.ctrl_val, 'setpoint' takes
  // polled.setpoint. The status is passed along for the same rows.
  const rows = toSetpointRows(polled[setpoint], polled.status)
  return (
    <StatusSummarySection
      summaryContent1={<ValueColumn text={polled.value} rows={rows} isLoading={isLoading} />}
      summaryContent2={drawRows(second)}
      summaryContent3={third && drawRows(third)}
    />
  )
}
