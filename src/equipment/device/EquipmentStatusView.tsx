import { useMemo } from 'react'
import { useUnit } from '@/runtime/site/UnitProvider'
import { EquipmentHistoryPlot } from '../history/EquipmentHistoryPlot'
import { DeviceStatus } from '../status/DeviceStatus'
import { type DeviceViewProps, useDeviceAlarms } from './useDeviceAlarms'

export function EquipmentStatusView(props: DeviceViewProps) {
  const { device } = props
  const { units } = useUnit()
  useDeviceAlarms(props)
  // The same element, so that a change of the alarms does not redraw the view.
  return useMemo(
    () => <DeviceStatus {...{ device, units }} chart={<EquipmentHistoryPlot device={device} />} />,
    [device, units],
  )
}
