/*
 * Shows an HVAC device's summary, its schematic and the chart. The summary has two forms: one
 * built from controller parameters out of `working`, the other from plain fields of `polled`. The
 * schematic takes `polled` in both cases, so parameters from the separate poll never reach it. Its
 * loading state is still the shared one, which lasts until that poll has answered or failed.
 */
import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { colors } from '@/design/foundation/theme/colors'
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { fetchHvac } from '@/unit/devices/deviceFetchers'
import { SchematicTile, StatusPanels } from '../blocks/panels'
import { StatusIconBar } from '../blocks/StatusIconBar'
import { StatusRows } from '../blocks/StatusRow'
import { StatusSummarySection } from '../blocks/StatusSummarySection'
import { ValueColumn } from '../blocks/summaries'
import { DeviceDataFetcher, type StatusViewProps } from '../DeviceDataFetcher'
import { findStatusParameter, isSwitchedOn } from '../rules/lookups'
import { HVAC_ENTRIES } from '../rules/parameterSets'
import { toEntryRows, toSetpointRows } from '../rules/rows'
import { isOffline } from '../rules/statusRecord'
import { HvacSchematic } from '../schematics/HvacSchematic'
import type { StatusBundle } from '../useDeviceStatus'

export function HvacStatusView({ chart, ...source }: StatusViewProps) {
  // The flag alone isn't enough: a device without a `device_id` keeps the fixed summary. The
  // result may be a string or undefined and is used just for its truthiness.
  const usesSet = useFeatureFlag('EquipmentStatusHvacView') && source.initialData.device_id
  // Both components take the whole bundle, so the choice needs no further branching below.
  const Summary = usesSet ? ControllerSummary : FixedSummary
  return (
    <DeviceDataFetcher fetchBaseKey="hvac" fetchFn={fetchHvac} {...source}>
      {(status) => (
        <>
          <Summary {...status} />
          <StatusPanels testId="equipment-hvac-graphic-container">
            <SchematicTile name={status.polled.name} isLoading={status.isLoading}>
              <HvacSchematic record={status.polled} />
            </SchematicTile>
            {chart}
          </StatusPanels>
        </>
      )}
    </DeviceDataFetcher>
  )
}

function ControllerSummary({ working, isLoading }: StatusBundle) {
  const { t } = useTranslation()
  const { parameters, value } = working
  // May be undefined, either because values are still loading or because the device has no such
  // parameter; the heading below tells the two apart.
  const zone = findStatusParameter(parameters, HVAC_ENTRIES.zoneTemperature, true)
  // A state that isn't found is passed on as undefined, so `isSwitchedOn` has to cope with it.
  const icons = STATE_ICONS.map(({ entry, ...icon }) => {
    const state = findStatusParameter(parameters, entry)
    return { ...icon, isActive: isSwitchedOn(state, t) }
  })
  // While loading, the heading is already the one for a zone reading, so it doesn't switch when
  // that reading arrives. Once loading ends without a zone, both heading and text fall back, the
  // text to the record's `value`. Offline blanks the text but leaves the heading.
  return (
    <StatusSummarySection
      summaryContent1={
        <ValueColumn
          textId={zone || isLoading ? 't3719' : 't133'}
          text={isOffline(working) ? undefined : (zone?.value ?? value)}
          isLoading={isLoading}
        />
      }
      summaryContent2={
        <>
          <StatusRows rows={toEntryRows(HVAC_ENTRIES.air, parameters)} isLoading={isLoading} />
          <StatusIconBar items={icons} size={34} />
        </>
      }
      summaryContent3={
        <StatusRows
          rows={toEntryRows(HVAC_ENTRIES.surroundings, parameters)}
          isLoading={isLoading}
        />
      }
    />
  )
}

// biome-ignore format: a table reads best with one row to a line
const STATE_ICONS = [
  { key: 'heating_icon', entry: HVAC_ENTRIES.heating, label: 't3334', glyph: ICON.HEATING, color: '#630304' },
  { key: 'refrigeration_icon', entry: HVAC_ENTRIES.refrigeration, label: 't150', glyph: ICON.REFRIGERATION, color: colors.blue[100] },
  { key: 'fan_icon', entry: HVAC_ENTRIES.fan, label: 't389', glyph: ICON.FAN, color: colors.turquoise[100] },
]

/**
 * Needs no parameters, yet its columns follow `isLoading` and so wait for the parameter poll too.
 */
function FixedSummary({ polled, isLoading }: StatusBundle) {
  // The setpoint is in `setpoint` here, whereas the case and condenser views pass `ctrl_val` to
  // `toSetpointRows`.
  const { value, setpoint, status, rh, ambient } = polled
  return (
    <StatusSummarySection
      summaryContent1={
        <ValueColumn text={value} rows={toSetpointRows(setpoint, status)} isLoading={isLoading} />
      }
      summaryContent2={
        <ValueColumn textId="t387" text={rh} testId="humidityValue" isLoading={isLoading} />
      }
      summaryContent3={
        <ValueColumn textId="t954" text={ambient} testId="ambientValue" isLoading={isLoading} />
      }
    />
  )
}
