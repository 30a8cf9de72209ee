import { fetchDevicesByCombo, hasComboList } from '@/unit/devices/comboLists'
import type { DeviceRecord } from '@/unit/devices/deviceRecord'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { useKept } from '../hooks/useKept'
import { usePoll } from '../request-cache/usePoll'
import { useAuth } from '../session/AuthProvider'
import { useXmlUrl } from '../session/useXmlUrl'

const NO_DEVICES: DeviceRecord[] = []

/**
 * The devices of one unit that the selector of a configuration menu offers. They stay while the same
 * ones are read again.
 */
export function useDevicesByCombo({
  unit,
  combo,
  stype,
}: {
  unit: UnitRecord | null | undefined
  combo: string | null | undefined
  stype?: string | null
}) {
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const key =
    unit && combo && hasComboList(combo, stype) ? ([url, unit, combo, stype, user] as const) : null
  const { data, error, isRefreshing, refresh, mutate } = usePoll(key, (key) =>
    fetchDevicesByCombo(key),
  )
  const devices = useKept(data, `${unit?.unit_addr} ${combo} ${stype}`)
  return {
    devices: devices ?? NO_DEVICES,
    isLoading: Boolean(key) && !devices && !error,
    error,
    isRefreshing,
    refresh,
    mutate,
  }
}
