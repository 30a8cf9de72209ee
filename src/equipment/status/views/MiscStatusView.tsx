/*
 * Draws the status of a miscellaneous device: one summary column with its value, then the chart
 * panel. The working record from DeviceDataFetcher feeds the column, and a feature flag decides
 * whether setpoint rows stand below the value.
 */
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { fetchMisc } from '@/unit/devices/deviceFetchers'
import { StatusPanels } from '../blocks/panels'
import { StatusSummarySection } from '../blocks/StatusSummarySection'
import { ValueColumn } from '../blocks/summaries'
import { DeviceDataFetcher, type StatusViewProps } from '../DeviceDataFetcher'
import { toSetpointRows } from '../rules/rows'

export function MiscStatusView({ chart, ...source }: StatusViewProps) {
  // With the flag on, the column gets an empty row list, so setpoint and status are not shown
  // here.
  const usesSet = useFeatureFlag('EquipmentStatusMiscView')
  return (
    <DeviceDataFetcher fetchBaseKey="misc" fetchFn={fetchMisc} {...source}>
      {({ working: { value, setpoint, status }, isLoading }) => (
        <>
          <StatusSummarySection
            summaryContent1={
              <ValueColumn
                text={value}
                rows={usesSet ? [] : toSetpointRows(setpoint, status)}
                isLoading={isLoading}
              />
            }
          />
          <StatusPanels>{chart}</StatusPanels>
        </>
      )}
    </DeviceDataFetcher>
  )
}
