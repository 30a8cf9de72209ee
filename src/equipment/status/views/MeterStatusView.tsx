/*
 * Draws the status of a meter as a summary above the chart panel. The flag and the initial record
 * together choose one of two summaries, and the fetcher's status bundle is spread into whichever
 * was chosen. Both put the power reading in the first column and get it from the same helper, so
 * an offline meter reads alike in either.
 */
import { useTranslation } from 'react-i18next'
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { fetchMeter, type MeterRecord } from '@/unit/devices/deviceFetchers'
import { StatusPanels } from '../blocks/panels'
import { StatusRows } from '../blocks/StatusRow'
import { StatusSummarySection } from '../blocks/StatusSummarySection'
import { ValueColumn } from '../blocks/summaries'
import { DeviceDataFetcher, type StatusViewProps } from '../DeviceDataFetcher'
import { METER_ENTRIES, type ParameterSet } from '../rules/parameterSets'
import { toEntryRows, toSetpointRows } from '../rules/rows'
import { hasModel } from '../rules/statusRecord'
import type { StatusBundle } from '../useDeviceStatus'

export function MeterStatusView({ chart, ...source }: StatusViewProps) {
  // The hook stands left of && so that it runs on every render. Behind hasModel it would be
  // skipped for some records, which breaks React's rule of a fixed hook order.
  const usesSet = useFeatureFlag('EquipmentStatusMeterView') && hasModel(source.initialData)
  const Summary = usesSet ? ModelSummary : FixedSummary
  return (
    <DeviceDataFetcher<MeterRecord> fetchBaseKey="meter" fetchFn={fetchMeter} {...source}>
      {(status) => (
        <>
          <Summary {...status} />
          <StatusPanels>{chart}</StatusPanels>
        </>
      )}
    </DeviceDataFetcher>
  )
}

function ModelSummary({ working, isLoading }: StatusBundle<MeterRecord>) {
  const drawRows = (entries: ParameterSet) => (
    <StatusRows rows={toEntryRows(entries, working.parameters)} isLoading={isLoading} />
  )
  return (
    <StatusSummarySection
      summaryContent1={<ValueColumn text={readPower(working)} isLoading={isLoading} />}
      summaryContent2={drawRows(METER_ENTRIES.totals)}
      summaryContent3={drawRows(METER_ENTRIES.phases)}
    />
  )
}

function FixedSummary({ working, isLoading }: StatusBundle<MeterRecord>) {
  const { t } = useTranslation()
  // A record with a list takes the setpoint of its first entry. An empty list yields no setpoint
  // at all, and does not fall back to the record's own.
  const { setpoint } = working.list ? (working.list[0] ?? {}) : working
  const rows = toSetpointRows(setpoint, t(working.online === '0' ? 't128' : 't473'))
  return (
    <StatusSummarySection
      summaryContent1={<ValueColumn text={readPower(working)} rows={rows} isLoading={isLoading} />}
    />
  )
}

/**
 * Any online value other than '0', a missing one included, lets the reading through.
 */
function readPower({ online, value }: Pick<MeterRecord, 'online' | 'value'>) {
  return online === '0' ? '- kW' : value
}
