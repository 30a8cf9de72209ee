/*
 * Shows a condenser's summary, chart, schematic and device tile from the polled record. The
 * ambient value is settled once, before anything is drawn, and the completed copy goes to every
 * block, so that they can't disagree. A feature flag switches just the summary; the panels beneath
 * are the same either way.
 */
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { fetchCondenser } from '@/unit/devices/deviceFetchers'
import { CondenserDevicesTile } from '../blocks/machineTiles'
import { SchematicSection, StatusPanels } from '../blocks/panels'
import { StatusSummarySection } from '../blocks/StatusSummarySection'
import { SetSummary, ValueColumn } from '../blocks/summaries'
import { DeviceDataFetcher, type StatusViewProps } from '../DeviceDataFetcher'
import { toSetpointRows } from '../rules/rows'
import type { StatusRecord } from '../rules/statusRecord'
import { summarizeCondenser } from '../rules/summarySets'
import { CondenserSchematic } from '../schematics/CondenserSchematic'

export function CondenserStatusView({ chart, ...source }: StatusViewProps) {
  const usesSet = useFeatureFlag('EquipmentStatusCondenserView')
  return (
    <DeviceDataFetcher fetchBaseKey="condenser" fetchFn={fetchCondenser} {...source}>
      {({ polled, isLoading }) => {
        // `||` lets an empty string fall through as well as undefined. The search covers just the
        // parameters that the record brings along, as `polled` holds no others.
        const ambient = polled.ambient || polled.parameters.find(({ tag }) => tag === 'sc3')?.value
        // A copy, because `polled` belongs to the memoised bundle and must not be changed during
        // rendering.
        const condenser = { ...polled, ambient }
        return (
          <>
            {usesSet ? (
              <SetSummary {...summarizeCondenser(condenser)} isLoading={isLoading} />
            ) : (
              <FixedSummary condenser={condenser} isLoading={isLoading} />
            )}
            <StatusPanels testId="equipment-accodion-condenser-container">
              {chart}
              <SchematicSection name={condenser.name} isLoading={isLoading}>
                <CondenserSchematic record={condenser} />
              </SchematicSection>
              <CondenserDevicesTile condenser={condenser} isLoading={isLoading} />
            </StatusPanels>
          </>
        )
      }}
    </DeviceDataFetcher>
  )
}

/**
 * Takes the completed condenser instead of the bundle; given `polled` directly, it would miss an
 * ambient value found among the parameters.
 */
function FixedSummary({ condenser, isLoading }: { condenser: StatusRecord; isLoading: boolean }) {
  const { value, ctrl_val, status, ambient } = condenser
  return (
    <StatusSummarySection
      summaryContent1={
        <ValueColumn text={value} rows={toSetpointRows(ctrl_val, status)} isLoading={isLoading} />
      }
      summaryContent2={
        <ValueColumn textId="t954" text={ambient} testId="ambientValue" isLoading={isLoading} />
      }
    />
  )
}
