/*
 * Puts the history page of one device into the device frame, without card spacing around it.
 */
import { HistoryPage } from '@/history/page/HistoryPage'
import type { DeviceRecord } from '@/unit/devices/deviceRecord'
import { DeviceFrame } from './DeviceFrame'

export function EquipmentGraphTab({ device }: { device: DeviceRecord }) {
  return (
    <DeviceFrame device={device}>
      <HistoryPage device={device} />
    </DeviceFrame>
  )
}
