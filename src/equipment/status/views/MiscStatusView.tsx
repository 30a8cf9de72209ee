import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { fetchMisc } from '@/unit/devices/deviceFetchers'
import { StatusPanels } from '../blocks/panels'
import { StatusSummarySection } from '../blocks/StatusSummarySection'
import { ValueColumn } from '../blocks/summaries'
import { DeviceDataFetcher, type StatusViewProps } from '../DeviceDataFetcher'
import { toSetpointRows } from '../rules/rows'
import { hasModel } from '../rules/statusRecord'

export function MiscStatusView({ chart, ...source }: StatusViewProps) {
  const usesSet = useFeatureFlag('EquipmentStatusMiscView')
  const showsValue = !usesSet || hasModel(source.initialData)
  return (
    <DeviceDataFetcher fetchBaseKey="misc" fetchFn={fetchMisc} {...source}>
      {({ working: { value, setpoint, status }, isLoading }) => (
        <>
          <StatusSummarySection
            summaryContent1={
              showsValue && (
                <ValueColumn
                  text={value}
                  rows={usesSet ? [] : toSetpointRows(setpoint, status)}
                  isLoading={isLoading}
                />
              )
            }
          />
          <StatusPanels>{chart}</StatusPanels>
        </>
      )}
    </DeviceDataFetcher>
  )
}
