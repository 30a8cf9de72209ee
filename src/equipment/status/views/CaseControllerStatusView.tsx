/*
 * Shows a device's status as a summary, the chart and cards for further sections. A feature flag
 * and the presence of a `device_id` choose one of three summaries, all fed by the same bundle from
 * `DeviceDataFetcher`. They read `working`, not `polled`, because the rows and icons need the
 * parameters of every source. `ControllerSummary` delegates its values to `summarizeCase`, while
 * the other two share `readMainValue`.
 */
import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { styled } from '@/design/foundation/styling/styled'
import { colors } from '@/design/foundation/theme/colors'
import { parseLeadingNumber } from '@/lib/parseLeadingNumber'
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { fetchDeviceValue } from '@/unit/devices/deviceFetchers'
import { TileSection } from '../../panels/TileSection'
import { StatusPanels } from '../blocks/panels'
import { StatusIconBar } from '../blocks/StatusIconBar'
import { StatusRows } from '../blocks/StatusRow'
import { StatusSummarySection } from '../blocks/StatusSummarySection'
import { SetSummary, ValueColumn } from '../blocks/summaries'
import { DeviceDataFetcher, type StatusViewProps } from '../DeviceDataFetcher'
import { findStatusParameter } from '../rules/lookups'
import { DEFAULT_ENTRIES } from '../rules/parameterSets'
import { type Row, toEntryRows, toSetpointRows } from '../rules/rows'
import { isOffline, type StatusRecord } from '../rules/statusRecord'
import { summarizeCase } from '../rules/summarySets'
import type { StatusBundle } from '../useDeviceStatus'

/** Also the view of every device whose kind has none of its own. */
export function CaseControllerStatusView({ chart, ...source }: StatusViewProps) {
  // The flag is read by a hook, so it stays at the top level and is called on every render,
  // whichever summary is used.
  const usesSet = useFeatureFlag('EquipmentStatusDefaultView')
  // Decided from the list's copy of the device, so the layout is known before the first answer and
  // doesn't change with a poll.
  const setLayout = source.initialData.device_id ? ControllerSummary : IoSummary
  const Summary = usesSet ? setLayout : FixedSummary
  return (
    <DeviceDataFetcher fetchBaseKey="device_value" fetchFn={fetchDeviceValue} {...source}>
      {(status) => (
        <>
          <Summary {...status} />
          <StatusPanels>
            {chart}
            <SectionCards {...status} />
          </StatusPanels>
        </>
      )}
    </DeviceDataFetcher>
  )
}

function ControllerSummary({ working, isLoading }: StatusBundle) {
  // `entry` is taken out here since it serves the lookup alone; the remaining fields go to the
  // icon bar as they are.
  const icons = STATE_ICONS.map(({ entry, ...icon }) => {
    const relay = working.parameters.find(
      ({ vid, tag }) => vid === entry?.vid || tag === entry?.tagName,
    )
    // Just the string '1' lights an icon. A parameter that is absent, as before the values arrive,
    // leaves it unlit.
    return { ...icon, isActive: relay?.parval === '1' }
  })
  return (
    <SetSummary
      {...summarizeCase(working)}
      icons={<StatusIconBar items={icons} size={32} />}
      isLoading={isLoading}
    />
  )
}

// biome-ignore format: a table reads best with one row to a line
const STATE_ICONS = [
  { key: 'lighting_icon', entry: DEFAULT_ENTRIES.lights, label: 't412', glyph: ICON.LIGHTING, color: colors.yellow[100] },
  { key: 'fan_icon', entry: DEFAULT_ENTRIES.fan, label: 't389', glyph: ICON.CASE_FAN, color: '#1BBC9B' },
  { key: 'defrost_icon', entry: DEFAULT_ENTRIES.defrost, label: 't403', glyph: ICON.DEFROST, color: '#FEBB20' },
  { key: 'night_setback_icon', entry: DEFAULT_ENTRIES.nightSetback, label: 't411', glyph: ICON.NIGHT_SETBACK, color: '#7C7C7C' },
]

/** For a device that the unit runs through its own inputs and outputs. */
function IoSummary({ working, isLoading }: StatusBundle) {
  // `type` falls back to an empty string because `includes` below needs a string.
  const { deviceType, type = '', ctrl_val, status, cpt, compressors } = working
  // Both conditions must hold to count as uncontrolled: `misc` with type `OVR` loses its setpoint
  // rows and the second column, while another device type with `OVR` keeps them.
  const isControlled = deviceType !== 'misc' || !UNCONTROLLED_TYPES.includes(type)
  // `compressors` may be missing; its rows then stay in place with an undefined value.
  const plantRows: Row[] = [
    { textId: 't401', value: ctrl_val },
    { textId: 't400', value: compressors?.refrigerant },
    { textId: 't393', value: compressors?.sctntemp },
  ]
  return (
    <StatusSummarySection
      summaryContent1={
        <ValueColumn
          text={readMainValue(working)}
          rows={
            isControlled ? [...toSetpointRows(ctrl_val, status), { label: 'CPT', value: cpt }] : []
          }
          isLoading={isLoading}
        />
      }
      summaryContent2={isControlled && <StatusRows rows={plantRows} isLoading={isLoading} />}
    />
  )
}

/**
 * Compared exactly, including case, and consulted just for devices of type `misc`.
 */
const UNCONTROLLED_TYPES = ['ECFAN', 'OVR', 'NULL', 'SI_RH', 'RO_RH']

function FixedSummary({ working, isLoading }: StatusBundle) {
  // The level setpoint comes from the parameters, the other two values from the record itself, so
  // those can be there while parameters are still loading.
  const rows = [
    ...toEntryRows(DEFAULT_ENTRIES.levelSetpoint, working.parameters),
    { textId: 't42', value: working.status },
    { label: 'CPT', value: working.cpt },
  ]
  return (
    <StatusSummarySection
      summaryContent1={
        <ValueColumn text={readMainValue(working)} rows={rows} isLoading={isLoading} />
      }
    />
  )
}

function readMainValue(device: StatusRecord) {
  // Comes before both lookups, so that an offline device shows no last known reading as its main
  // value.
  if (isOffline(device)) return undefined
  // The parameter takes precedence over the record's own value. `??` falls back just for null or
  // undefined, so an empty parameter value is kept.
  return (
    findStatusParameter(device.parameters, DEFAULT_ENTRIES.airTemperature, true)?.value ??
    device.value
  )
}

/** The further evaporators of a controller that runs two or three. */
function SectionCards({ working, isLoading }: StatusBundle) {
  const { t } = useTranslation()
  return (
    <Cards>
      {SECTIONS.map(({ title, entries }) => {
        // The first row decides whether the section exists: without a leading number there, the
        // whole card is left out, even if later rows have values. Each entry set must therefore
        // start with a row that is numeric whenever the section is in use.
        const rows = toEntryRows(entries, working.parameters)
        if (Number.isNaN(parseLeadingNumber(rows[0]?.value))) return null
        const heading = (
          <Heading>
            <span>{t(title)}</span>
            <span>{t('t3664')}</span>
          </Heading>
        )
        return (
          <TileSection key={title} name={title} title={heading} contentStyles={{ p: '8px' }}>
            <StatusRows rows={rows} isLoading={isLoading} testId="case-section" />
          </TileSection>
        )
      })}
    </Cards>
  )
}

/**
 * Cards appear in this order, and the title doubles as the React key, so it must be unique.
 */
const SECTIONS = [
  { title: 't3662', entries: DEFAULT_ENTRIES.sectionB },
  { title: 't3663', entries: DEFAULT_ENTRIES.sectionC },
]

const Cards = styled('div')`
  display: grid;
  grid-template-columns: repeat(auto-fill, min(400px, 100%));
  align-items: start;
  gap: ${({ theme }) => theme.spacing.md}px 30px;
`

const Heading = styled('div')`
  display: flex;
  justify-content: space-between;
`
