/*
 * Polls the alarms of one device in one state and, if that state is the active one, reports each
 * new list to the page.
 */
import { useEffect } from 'react'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { type AlarmRecord, AlarmState, fetchDeviceAlarms } from '@/unit/alarms/alarms'
import { findUnitByHost } from '@/unit/devices/deviceAddress'
import type { EquipmentRecord } from '@/unit/devices/equipment'
import { withoutReadings } from '@/unit/menus/listTarget'

export interface DeviceViewProps {
  device: EquipmentRecord
  /** Told the device's active alarms, whose number the header's tab shows. */
  onAlarmData: (alarms: AlarmRecord[]) => void
}

const INTERVAL_MS = 2000

/** While the cleared alarms are read, the last active ones stay reported. */
export function useDeviceAlarms(
  { device, onAlarmData }: DeviceViewProps,
  state = AlarmState.ACTIVE,
) {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const unit = findUnitByHost(useUnit().units, device)
  // The first entry only labels the key. The others are handed to fetchDeviceAlarms as they stand,
  // so their order has to match what it takes.
  const poll = usePoll(
    unit && ['device alarms', url, unit, state, user, withoutReadings(device)],
    ([, ...read], isBackground) => fetchDeviceAlarms(read, isBackground),
    { intervalMs: INTERVAL_MS, readsOnFocus: true },
  )

  // Left undefined for cleared alarms, which keeps the effect from reporting them. An empty active
  // list is still reported, since an empty array is truthy, and so the number can fall to 0.
  const active = state === AlarmState.ACTIVE ? poll.data : undefined
  useEffect(() => {
    if (active) onAlarmData(active)
  }, [active, onAlarmData])
  return poll
}
