import { useUnitPreferences } from '@/runtime/site/UnitProvider'
import { formatTime } from '@/unit/site/preferences'

/** A poll's `readAt` as `EquipmentItemHeader` shows it; empty until a read has succeeded. */
export function useLastFetched(readAt: number | undefined): string {
  const { timeFormat } = useUnitPreferences()
  return readAt ? formatTime(timeFormat, readAt) : ''
}
