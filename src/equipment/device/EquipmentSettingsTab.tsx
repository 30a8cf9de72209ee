/*
 * Shows the device's configuration lists in a card, beneath a history chart if the
 * EquipmentSettingsTable flag is on. Alongside, it polls the device's active alarms just to report
 * them to the page, and leaves the result of that poll unused.
 */
import { DeviceConfigurationView } from '@/configuration/device/DeviceConfigurationView'
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { EquipmentHistoryPlot } from '../history/EquipmentHistoryPlot'
import { DeviceFrame, FillingCard } from './DeviceFrame'
import { type DeviceViewProps, useDeviceAlarms } from './useDeviceAlarms'

export interface EquipmentSettingsTabProps extends DeviceViewProps {
  selectedGroup: string
  handleDeviceGroupChange: (group: string) => void
  selectedSubGroup: string
  handleDeviceSubGroupChange: (subGroup: string) => void
}

/** Beneath an open chart the lists keep this much, and the page scrolls. */
const LEAST_LIST_HEIGHT = 360

export function EquipmentSettingsTab({ onAlarmData, ...props }: EquipmentSettingsTabProps) {
  const { device } = props
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const { units } = useUnit()
  const hasChart = useFeatureFlag('EquipmentSettingsTable')
  useDeviceAlarms({ device, onAlarmData })

  // The absolute box takes the lists out of the card's own height. The card is thus sized by the
  // room that is left, or by its 360 pixels beneath a chart, and not by the length of the lists.
  return (
    <DeviceFrame device={device} hasCards={hasChart}>
      {hasChart && <EquipmentHistoryPlot device={device} isCollapsed={false} />}
      <FillingCard $minHeight={hasChart ? LEAST_LIST_HEIGHT : 0}>
        <div style={{ position: 'absolute', inset: 0 }}>
          <DeviceConfigurationView {...props} {...{ units, user }} xmlBackendUrl={url} />
        </div>
      </FillingCard>
    </DeviceFrame>
  )
}
