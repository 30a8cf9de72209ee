import { useCallback, useMemo } from 'react'
import { useNavigate } from 'react-router'
import { useIsSmallScreen } from '@/design/foundation/layout/useScreenSize'
import { useDevicesByType } from '@/runtime/devices/useDevicesByType'
import { useQueryParams } from '@/runtime/hooks/useQueryParams'
import { SiteGuard } from '@/runtime/page/SiteGuard'
import { TwoPaneLayout } from '@/runtime/page/TwoPaneLayout'
import { routes } from '@/runtime/routing/routes'
import { Redirect } from '@/runtime/routing/useRedirect'
import { useUnit } from '@/runtime/site/UnitProvider'
import {
  type DeviceTypeName,
  getDeviceTypesPresent,
  isDeviceTypeName,
} from '@/unit/devices/deviceTypes'
import { FILTER_KEY_DEVICE_TYPE } from '@/unit/devices/enumerations'
import { getRefreshIntervals } from '@/unit/site/refreshIntervals'
import { DeviceListPane } from './DeviceListPane'
import { DeviceTree } from './DeviceTree'
import { KindAccordion } from './KindAccordion'

const { showDevice: showKind } = routes.pages.equipment
/** A hung unit is named long before its read runs out of time. */
const PATIENCE_MS = 10_000

/** The site's devices by kind: a searchable tree of each, and the chosen kind's live values. */
export function EquipmentPage() {
  const kind = useQueryParams().get(FILTER_KEY_DEVICE_TYPE)
  return (
    <SiteGuard>
      {isDeviceTypeName(kind) ? <Panes kind={kind} /> : <Redirect to={showKind('refrig')} />}
    </SiteGuard>
  )
}

function Panes({ kind }: { kind: DeviceTypeName }) {
  const { units } = useUnit()
  const navigate = useNavigate()
  const hasTable = !useIsSmallScreen()
  const { isHm60A, HM60_refreshInterval, HM60A_refreshInterval } = getRefreshIntervals(units)
  const intervalMs = isHm60A ? HM60A_refreshInterval : HM60_refreshInterval
  // The tree alone shows no values, and is read once.
  const devices = useDevicesByType(kind, {
    patienceMs: PATIENCE_MS,
    ...(hasTable && { intervalMs, tellsReadAt: true }),
  })

  // A unit that is away may be the only one with this kind, and its section holds the warning.
  const isInDoubt = devices.unreadUnits.length > 0
  const kinds = useMemo(() => {
    const present = getDeviceTypesPresent(units)
    return isInDoubt && !present.includes(kind) ? [...present, kind] : present
  }, [units, kind, isInDoubt])
  const choose = useCallback(
    (kind: DeviceTypeName) => void navigate(showKind(kind), { replace: true }),
    [navigate],
  )

  return (
    <>
      {devices.pollers}
      <TwoPaneLayout
        visiblePaneOnSm="left"
        leftPane={
          <KindAccordion kinds={kinds} chosen={kind} onChoose={choose}>
            <DeviceTree
              nodes={devices.groupedDevices}
              isLoading={devices.isLoadingGroupedDevices}
              hasFailed={isInDoubt}
              unreadUnits={hasTable ? undefined : devices.unreadUnits}
            />
          </KindAccordion>
        }
        rightPane={<DeviceListPane kind={kind} devices={devices} />}
      />
    </>
  )
}
