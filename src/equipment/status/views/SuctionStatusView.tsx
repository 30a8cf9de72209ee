/*
 * Draws the status of a suction group: a summary, then the chart, the schematic, the tiles for
 * compressors and condenser, and a table of its cases. DeviceDataFetcher supplies one status
 * bundle that feeds them all. The summary comes in two forms, picked from a feature flag and the
 * initial record. The controller form reads the working record, the fixed form the polled one.
 */
import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { fetchSuction } from '@/unit/devices/deviceFetchers'
import type { DeviceNode } from '@/unit/devices/deviceRecord'
import { EquipmentTable } from '../../list/EquipmentTable'
import { EquipmentAlarmBaseTile } from '../../panels/EquipmentAlarmBaseTile'
import { CondenserDevicesTile, SuctionCompressorsTile } from '../blocks/machineTiles'
import { SchematicSection, SideBySide, StatusPanels } from '../blocks/panels'
import { StatusIconBar } from '../blocks/StatusIconBar'
import { StatusSummarySection } from '../blocks/StatusSummarySection'
import { SetSummary, ValueColumn } from '../blocks/summaries'
import { DeviceDataFetcher, type StatusViewProps } from '../DeviceDataFetcher'
import { isSwitchedOn } from '../rules/lookups'
import { summarizeSuction } from '../rules/summarySets'
import { SuctionSchematic } from '../schematics/SuctionSchematic'
import type { StatusBundle } from '../useDeviceStatus'

export function SuctionStatusView({ chart, ...source }: StatusViewProps) {
  // The result may be a device id and not a boolean; just its truth counts. The hook comes first
  // so that it runs on every render, whether or not there is an id.
  const usesSet = useFeatureFlag('EquipmentStatusSuctionView') && source.initialData.device_id
  const Summary = usesSet ? ControllerSummary : FixedSummary
  return (
    <DeviceDataFetcher fetchBaseKey="suction" fetchFn={fetchSuction} {...source}>
      {(status) => {
        const { working, isLoading } = status
        // The condenser may be absent or something other than an object. Its tile is drawn for an
        // object alone, and the compressor tile then stands by itself.
        const { condenser } = working
        return (
          <>
            <Summary {...status} />
            <StatusPanels testId="equipment-suction-graphic-compressor-container">
              {chart}
              <SchematicSection name={working.name} isLoading={isLoading}>
                <SuctionSchematic record={working} />
              </SchematicSection>
              <SideBySide>
                <SuctionCompressorsTile compressors={working.compressors} isLoading={isLoading} />
                {condenser && typeof condenser === 'object' && (
                  <CondenserDevicesTile condenser={condenser} isLoading={isLoading} />
                )}
              </SideBySide>
              <SuctionCasesTile cases={working.items} isLoading={isLoading} />
            </StatusPanels>
          </>
        )
      }}
    </DeviceDataFetcher>
  )
}

function ControllerSummary({ working, isLoading }: StatusBundle) {
  const { t } = useTranslation()
  // The icon depends on this parameter being present. Without it no icon bar is drawn, whereas a
  // parameter that is switched off still shows its icon, just not as active.
  const night = working.parameters.find(({ tag }) => tag === 'nightstatus')
  const isActive = isSwitchedOn(night, t)
  return (
    <SetSummary
      {...summarizeSuction(working)}
      icons={night && <StatusIconBar items={[{ ...NIGHT_ICON, isActive }]} size={32} />}
      isLoading={isLoading}
    />
  )
}

/**
 * The fixed part of the icon. The active state is added at each render, so this object is shared
 * and must not be changed.
 */
const NIGHT_ICON = {
  key: 'night_setback_icon',
  label: 't411',
  glyph: ICON.NIGHT_SETBACK,
  color: '#7C7C7C',
}

function FixedSummary({ polled, isLoading, isAwaited }: StatusBundle) {
  // The liquid field is either an object with a value or a plain reference to an input. A plain
  // reference shows no text, and counts as loading for as long as the fuller record is awaited.
  const { value, compressors, parameters, liquid } = polled
  // The discharge value of the compressors wins, and the parameter tagged pc steps in when that is
  // missing or empty. Because of ||, an empty text falls through as well, which ?? would let
  // stand.
  const discharge = compressors?.dsch || parameters.find(({ tag }) => tag === 'pc')?.value
  return (
    <StatusSummarySection
      summaryContent1={<ValueColumn textId="t402" text={value} isLoading={isLoading} />}
      summaryContent2={
        <ValueColumn textId="t396" text={discharge} testId="dschValue" isLoading={isLoading} />
      }
      summaryContent3={
        <ValueColumn
          textId="t456"
          text={typeof liquid === 'object' ? liquid?.value : undefined}
          testId="liquidValue"
          // The list only says which input it is.
          isLoading={isLoading || (isAwaited && Boolean(liquid))}
        />
      }
    />
  )
}

/**
 * A record without items is treated like one with an empty list, so the tile shows its empty
 * message and the length check has a list to work on.
 */
function SuctionCasesTile({ cases = [], isLoading }: { cases?: DeviceNode[]; isLoading: boolean }) {
  const { t } = useTranslation()
  return (
    <EquipmentAlarmBaseTile
      title={t('t956')}
      isLoading={isLoading}
      isEmpty={cases.length === 0}
      emptyMessage={t('t955', { equipment: t('t4905') })}
      styles={{ content: { p: 0 } }}
    >
      <EquipmentTable deviceType="refrig" devices={cases} height={300} />
    </EquipmentAlarmBaseTile>
  )
}
