/*
 * Finds the device that the route's id names and shows the view that the path asks for. The id
 * yields a device type and an address, the address leads to a unit, and that unit's device list is
 * searched for the device. As long as no device is found, the page shows a spinner, an empty state
 * or an error with a retry. Once it is found, the status, alarms, settings and graph views all get
 * the device and the callback for its alarms.
 */
import { useEffect, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation, useParams } from 'react-router'
import { ContentEmpty } from '@/design/components/page-state/ContentEmpty'
import { ContentError } from '@/design/components/page-state/ContentError'
import { SpinnerOverlay } from '@/design/components/page-state/Overlay'
import { TRUSTS_LIVE_LIST, useUnitDevices } from '@/runtime/devices/useDevicesByType'
import { useQueryParams } from '@/runtime/hooks/useQueryParams'
import { SiteGuard } from '@/runtime/page/SiteGuard'
import { FlaggedRouteSwitch } from '@/runtime/routing/FlaggedRouteSwitch'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import { PromptSuspense } from '@/runtime/routing/PromptSuspense'
import { routes } from '@/runtime/routing/routes'
import { useUnit } from '@/runtime/site/UnitProvider'
import { findUnitByHost } from '@/unit/devices/deviceAddress'
import { parseEquipmentId } from '@/unit/devices/deviceIds'
import { isDeviceTypeName } from '@/unit/devices/deviceTypes'
import { resolveEquipmentRecord } from '@/unit/devices/equipment'
import { isbdPtSelected } from '@/unit/menus/enumerations'
import { isSameAddress } from '@/unit/site/unitRecord'
import { listUnreadUnits } from '@/unit/site/unitsState'
import type { EquipmentSettingsTabProps } from './EquipmentSettingsTab'
import { EquipmentStatusView } from './EquipmentStatusView'
import type { DeviceViewProps } from './useDeviceAlarms'

/**
 * The dynamic imports let the code of these three views load apart from the page, while the status
 * view is imported along with it.
 */
const EquipmentAlarmsTab = lazyComponent<DeviceViewProps>(
  async () => (await import('./EquipmentAlarmsTab')).EquipmentAlarmsTab,
)
const EquipmentSettingsTab = lazyComponent<EquipmentSettingsTabProps>(
  async () => (await import('./EquipmentSettingsTab')).EquipmentSettingsTab,
)
const EquipmentGraphTab = lazyComponent<DeviceViewProps>(
  async () => (await import('./EquipmentGraphTab')).EquipmentGraphTab,
)

interface EquipmentItemPageProps {
  getAlarmData: DeviceViewProps['onAlarmData']
}

const { equipment } = routes.pages
const NEW_ADDRESS_WAIT_MS = 3000

/** One device of the site: its status, its alarms, its settings and its graph. */
export function EquipmentItemPage({ getAlarmData }: EquipmentItemPageProps) {
  return (
    <SiteGuard>
      <RouteDevice getAlarmData={getAlarmData} />
    </SiteGuard>
  )
}

/** Asks only the device's own unit, so that no other's trouble keeps the page from opening. */
function RouteDevice({ getAlarmData }: EquipmentItemPageProps) {
  const { t } = useTranslation()
  const { units, unreadNetworks, dispatch } = useUnit()
  const { equipmentId } = useParams()
  const { deviceType, deviceId } = parseEquipmentId(equipmentId)
  // An unknown type leaves both kind and host undefined, so no unit address is taken from such an
  // id.
  const kind = isDeviceTypeName(deviceType) ? deviceType : undefined
  // Every id begins with the address of its unit.
  const host = kind && deviceId?.split('-')[0]
  // For a deviceId such as 5-12-1 the host is 5. The unit can be missing here although its network
  // is known, which is why unreadNetworks is looked at further down.
  const unit = findUnitByHost(units, { host })
  const { groupedDevices, poll } = useUnitDevices(kind, unit, TRUSTS_LIVE_LIST)
  const device = useMemo(
    () => resolveEquipmentRecord(deviceId, groupedDevices),
    [deviceId, groupedDevices],
  )

  // As a hook this has to run in every render, so it stands ahead of the first return that depends
  // on a condition.
  if (useIsAwaitingNewAddress()) return <SpinnerOverlay />
  // A device that was found is shown even if the latest poll failed. The key gives each device
  // fresh state: the selected groups start at 0 again, and the clean-up of the former views
  // empties the badge.
  if (device) return <DeviceViews key={equipmentId} device={device} onAlarmData={getAlarmData} />

  // Gathers the trouble at this one address: the unit if its poll failed, and unread networks with
  // the same address. If unread stays undefined, a missing device counts as not existing rather
  // than as out of reach.
  const [unread] = listUnreadUnits(
    unit && poll.error ? [unit] : [],
    unreadNetworks.filter(({ addr }) => isSameAddress(addr, host)),
  )
  // A missing device is final only once an answer is in: a refresh may still bring it, and a unit
  // with neither data nor trouble is still being read.
  if (poll.isRefreshing || (unit && !poll.data && !unread)) return <SpinnerOverlay />
  if (!unread) return <ContentEmpty title={t('t952')} message={t('t953')} />
  return (
    <ContentError
      title={t('t17')}
      message={t('t4110', { units: unread })}
      // A unit that was away at login has to be loaded first.
      onRetryClick={unit ? poll.refresh : () => dispatch({ type: 'RECONNECT' })}
    />
  )
}

function DeviceViews(props: DeviceViewProps) {
  const { onAlarmData } = props
  const { pathname } = useLocation()
  // Both selections are held above the route switch, because the settings view is unmounted when
  // another tab opens and would lose them.
  const [selectedGroup, handleDeviceGroupChange] = useState('0')
  const [selectedSubGroup, handleDeviceSubGroupChange] = useState('0')
  // The badge lives in the header, which outlasts the device.
  useEffect(() => () => onAlarmData([]), [onAlarmData])

  const settings = {
    ...{ selectedGroup, handleDeviceGroupChange },
    ...{ selectedSubGroup, handleDeviceSubGroupChange },
  }
  return (
    // Without the key, a click on a tab would show no effect until that tab's code has come.
    <PromptSuspense key={pathname} fallback={<SpinnerOverlay />}>
      <FlaggedRouteSwitch
        routes={[
          { path: equipment.showStatusPath, component: EquipmentStatusView, props },
          {
            path: equipment.showAlarmsPath,
            component: EquipmentAlarmsTab,
            props,
            flag: 'AlarmManagement',
          },
          {
            path: equipment.showSettingsPath,
            component: EquipmentSettingsTab,
            props: { ...props, ...settings },
            flag: 'DeviceConfiguration',
          },
          { path: equipment.showGraphPath, component: EquipmentGraphTab, props },
        ]}
      />
    </PromptSuspense>
  )
}

/** A unit needs a moment to move a point. Meanwhile the header's selector reads the tree again. */
function useIsAwaitingNewAddress() {
  const hasNewAddress = useQueryParams().get(isbdPtSelected) === 'true'
  // The key differs for each navigation, so a second move that leads to the same query is waited
  // for again.
  const { key: navigation } = useLocation()
  const [awaited, setAwaited] = useState<string>()
  // Leaving before the time is up clears the timer, so an old navigation cannot end the wait of a
  // newer one.
  useEffect(() => {
    if (!hasNewAddress) return
    const timer = setTimeout(() => setAwaited(navigation), NEW_ADDRESS_WAIT_MS)
    return () => clearTimeout(timer)
  }, [hasNewAddress, navigation])
  // awaited holds the navigation whose wait is over, so a new one counts as waiting from its first
  // render, before the effect has run. For navigation a the result is true until 3000 ms have
  // passed and awaited is a; when b follows with the same query, b differs from a and the result
  // is true again.
  return hasNewAddress && awaited !== navigation
}
