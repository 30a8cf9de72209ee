import { useDimensions } from '@/design/foundation/hooks/useDimensions'
import { SiteGuard } from '@/runtime/page/SiteGuard'
import { FlaggedRouteSwitch, type RouteEntry } from '@/runtime/routing/FlaggedRouteSwitch'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import { routes } from '@/runtime/routing/routes'
import { useUnit } from '@/runtime/site/UnitProvider'
import { AlarmState } from '@/unit/alarms/alarms'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { AlarmListView } from './AlarmListView'

const StatusAlarmsView = lazyComponent<object>(
  async () => (await import('./StatusAlarmsView')).StatusAlarmsView,
)

export function AlarmsPage() {
  const { units } = useUnit()
  return (
    <SiteGuard>
      <AlarmRoutes units={units} />
    </SiteGuard>
  )
}

function AlarmRoutes({ units }: { units: readonly UnitRecord[] }) {
  const { ref, height } = useDimensions()
  const { listActivePath, listAckedPath, listClearedPath, listStatusPath } = routes.pages.alarms
  const list = (path: string, state: AlarmState): RouteEntry => ({
    path,
    component: AlarmListView,
    props: { state, units, height },
  })
  const entries: RouteEntry[] = [
    list(listActivePath, AlarmState.ACTIVE),
    list(listAckedPath, AlarmState.ACKED),
    list(listClearedPath, AlarmState.CLEARED),
    { path: listStatusPath, component: StatusAlarmsView, flag: 'AlarmManagement', exact: false },
  ]
  return (
    <div
      ref={ref}
      // On a phone held sideways the page scrolls instead: a list of half an alarm tells nothing.
      style={{ position: 'relative', height: '100%', minHeight: 260, isolation: 'isolate' }}
    >
      {/* The height decides the size of a list's pages. */}
      {height > 0 && <FlaggedRouteSwitch routes={entries} />}
    </div>
  )
}
