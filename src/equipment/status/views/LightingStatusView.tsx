/*
 * Draws the status of a lighting device: a summary section, then the panels that hold the chart
 * passed in. DeviceDataFetcher gets fetchLights and hands its render function the working record,
 * from which the setpoint rows are built once per render. A feature flag decides where those rows
 * stand and whether a CPT row joins them.
 */
import { useTranslation } from 'react-i18next'
import { EMPTY_VALUE } from '@/lib/text'
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { fetchLights } from '@/unit/devices/deviceFetchers'
import { StatusPanels } from '../blocks/panels'
import { StatusBigValue } from '../blocks/StatusBigValue'
import { StatusRows } from '../blocks/StatusRow'
import { StatusSummarySection } from '../blocks/StatusSummarySection'
import { DeviceDataFetcher, type StatusViewProps } from '../DeviceDataFetcher'
import { toSetpointRows } from '../rules/rows'

export function LightingStatusView({ chart, ...source }: StatusViewProps) {
  const { t } = useTranslation()
  // With the flag on, the rows get the second column to themselves and CPT is not shown. With it
  // off, they stand under the big value, with CPT as the last row.
  const usesSet = useFeatureFlag('EquipmentStatusLightingView')
  return (
    <DeviceDataFetcher fetchBaseKey="lighting" fetchFn={fetchLights} {...source}>
      {({ working: { value, setpoint, status, cpt }, isLoading }) => {
        const rows = toSetpointRows(setpoint, status)
        return (
          <>
            <StatusSummarySection
              summaryContent1={
                <>
                  <StatusBigValue
                    label={t('t133')}
                    value={value || EMPTY_VALUE}
                    isLoading={isLoading}
                  />
                  {!usesSet && (
                    <StatusRows
                      rows={[...rows, { label: 'CPT', value: cpt }]}
                      isLoading={isLoading}
                    />
                  )}
                </>
              }
              summaryContent2={usesSet && <StatusRows rows={rows} isLoading={isLoading} />}
            />
            <StatusPanels>{chart}</StatusPanels>
          </>
        )
      }}
    </DeviceDataFetcher>
  )
}
