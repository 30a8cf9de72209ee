import useSWR from 'swr'
import { fetchDevicesByCombo, hasComboList } from '@/unit/devices/comboLists'
import type { DeviceRecord } from '@/unit/devices/deviceRecord'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { useAuth } from '../session/AuthProvider'
import { useXmlUrl } from '../session/useXmlUrl'

const NO_DEVICES: DeviceRecord[] = []

/** The devices of one unit that the selector of a configuration menu offers. */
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
  const { data, error, isLoading, mutate } = useSWR(
    unit && combo && hasComboList(combo, stype) ? ([url, unit, combo, stype, user] as const) : null,
    fetchDevicesByCombo,
    { revalidateOnFocus: false, revalidateIfStale: true, shouldRetryOnError: true },
  )
  return { devices: data ?? NO_DEVICES, isLoading: isLoading && !error, error, mutate }
}
