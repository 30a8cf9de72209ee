import { usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { ConfigurationUnitSelect } from '@/runtime/site/ConfigurationUnitSelect'
import { useUnit } from '@/runtime/site/UnitProvider'
import { findUnitByHost } from '@/unit/devices/deviceAddress'
import type { DeviceRecord } from '@/unit/devices/deviceRecord'
import { fetchHistoryConfig, readDeviceHistoryConfig } from '@/unit/history/pointConfig'
import { withoutReadings } from '@/unit/menus/listTarget'
import { isOlderGeneration, unitOrSite } from '@/unit/site/generations'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { getUnitUrl } from '@/unit/site/unitUrls'
import { HistoryLiveLayout } from './HistoryLiveLayout'

interface UnitHistoryProps {
  url: string
  unit: UnitRecord | undefined
  selectUnit: (unit: UnitRecord) => void
}

export function UnitHistory({ url, unit, selectUnit }: UnitHistoryProps) {
  const { units } = useUnit()
  const pointList = useHistoryConfig(url, isOlderGeneration(unitOrSite(unit, units)))

  const unitSelect = <ConfigurationUnitSelect selectedUnit={unit} onUnitSelection={selectUnit} />
  return <HistoryLiveLayout {...{ url, unit, pointList, unitSelect }} />
}

export function DeviceHistory({ device }: { device: DeviceRecord }) {
  const { url: loginUrl } = useXmlUrl()
  const unit = findUnitByHost(useUnit().units, device)
  const pointList = useDeviceHistory(loginUrl, unit, device)
  const url = unit ? getUnitUrl(loginUrl, unit) : ''
  return <HistoryLiveLayout {...{ url, unit, pointList }} deviceName={device.name} />
}

function useHistoryConfig(url: string, isPaged: boolean) {
  const { user } = useAuth()
  return usePoll(
    user && ['history-config', url, user, isPaged],
    ([, url, user, isPaged]) => fetchHistoryConfig(url, user, isPaged),
    { skipsRetries: true },
  )
}

function useDeviceHistory(loginUrl: string, unit: UnitRecord | undefined, device: DeviceRecord) {
  const { user } = useAuth()
  const poll = usePoll(
    unit && user && ['deviceHistory', loginUrl, user, unit, withoutReadings(device)],
    ([, url, user, unit, device]) => readDeviceHistoryConfig(url, user, unit, device, true),
    { skipsRetries: true },
  )
  return unit ? poll : undefined
}
