/*
 * Presents the alarms and device-type tiles as widgets on a dashboard and stores their layouts
 * when the user changes them. Each widget component wraps its tile in a dashboard frame, and
 * maximising goes through the dashboard's shared state instead of the address. That state comes
 * from the provider, so everything that draws a tile must stay inside it.
 */
import { type ReactNode, useCallback, useMemo } from 'react'
import { Dashboard } from '@/design/components/dashboard/Dashboard'
import { DashboardProvider, useDashboard } from '@/design/components/dashboard/DashboardProvider'
import { DashboardTile } from '@/design/components/dashboard/DashboardTile'
import type { DashboardWidget, WidgetViewProps } from '@/design/components/dashboard/dashboardState'
import { ResizeDetector } from '@/design/foundation/layout/ResizeDetector'
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { type DeviceTypeName, isDeviceTypeName, toDeviceGroup } from '@/unit/devices/deviceTypes'
import { ActiveAlarmsTile } from './ActiveAlarmsTile'
import { DevicesByTypeTile } from './DevicesByTypeTile'
import { readStoredLayout, storeLayouts } from './storedLayout'

/**
 * In pixels, taken off the measured height: 800 leaves 750 for the dashboard.
 */
const PAGE_MARGINS = 50

/** The tiles as widgets that the user moves and resizes. */
export function FlexibleDashboard({ deviceTypes }: { deviceTypes: DeviceTypeName[] }) {
  return (
    <DashboardProvider>
      <FlexibleDashboardLayout deviceTypes={deviceTypes} />
    </DashboardProvider>
  )
}

function FlexibleDashboardLayout({ deviceTypes }: { deviceTypes: DeviceTypeName[] }) {
  const hasAlarms = useFeatureFlag('AlarmManagement')
  // By content: a new list of widgets would undo a drag that is under way.
  const names = deviceTypes.join()
  // Turns the joined names back into a list: 'refrig,hvac' gives the two types again. An empty
  // list would come back as one empty string, which the type guard is there to filter out.
  const widgets = useMemo(
    () => buildWidgets(names.split(',').filter(isDeviceTypeName), hasAlarms),
    [names, hasAlarms],
  )

  return (
    <ResizeDetector>
      {({ height }) => (
        <div style={{ height: height - PAGE_MARGINS }}>
          <Dashboard
            testId="homePage-dashboard"
            widgets={widgets}
            onWidgetsChanged={storeLayouts}
          />
        </div>
      )}
    </ResizeDetector>
  )
}

function buildWidgets(deviceTypes: DeviceTypeName[], hasAlarms: boolean): DashboardWidget[] {
  // A single device type gets a width of 12, several get 4 each.
  const w = deviceTypes.length === 1 ? 12 : 4
  // A stored layout wins over the default place. It is looked up by id, so changing how ids are
  // formed would lose the layouts that users have saved.
  const place = (id: string, x: number) => ({
    id,
    testIds: { content: `device-widget-${id}` },
    layout: readStoredLayout(id) ?? { x, y: 0, w, h: 3, isResizable: true },
  })
  // With a width of 4, types start at x 0, 4 and 8, and the fourth is back at 0. A device widget's
  // id is its group as a string, not the type's name.
  return [
    ...(hasAlarms ? [{ Component: AlarmsDashboardWidget, ...place('alarms', 0) }] : []),
    ...deviceTypes.map((type, index) => ({
      Component: DeviceTypeDashboardWidget,
      props: { type },
      ...place(String(toDeviceGroup(type)), (index % 3) * w),
    })),
  ]
}

type WidgetProps = WidgetViewProps & { testIds: { content: string } }

function AlarmsDashboardWidget(widget: WidgetProps) {
  return (
    <WidgetFrame widget={widget} testId="dashboardAlarms-widget">
      <ActiveAlarmsTile {...useTileProps(widget)} />
    </WidgetFrame>
  )
}

/**
 * `type` is taken out here, so that the frame gets only the widget's own props.
 */
function DeviceTypeDashboardWidget({ type, ...widget }: WidgetProps & { type: DeviceTypeName }) {
  return (
    <WidgetFrame widget={widget} testId="dashboardDevice-widget">
      <DevicesByTypeTile {...useTileProps(widget)} type={type} />
    </WidgetFrame>
  )
}

/**
 * Adds the root test id to those of the widget, so the content id set in `buildWidgets` is kept.
 */
function WidgetFrame(props: { widget: WidgetProps; testId: string; children: ReactNode }) {
  const { widget, testId, children } = props
  return (
    <DashboardTile {...widget} testIds={{ ...widget.testIds, root: testId }}>
      {children}
    </DashboardTile>
  )
}

/**
 * The tiles call `onMaximize` with their own name, which is ignored here: the dashboard knows a
 * widget by its id. Both callbacks are memoised because `BaseTile` is drawn again when they
 * change.
 */
function useTileProps({ id, height, isMaximized }: WidgetProps) {
  const [, dispatch] = useDashboard()
  return {
    height,
    isMaximized,
    rowCount: 1,
    isWidget: true,
    onMaximize: useCallback(
      () => dispatch({ type: 'SET_FULLSCREEN', payload: { id } }),
      [dispatch, id],
    ),
    onMinimize: useCallback(() => dispatch({ type: 'REMOVE_FULLSCREEN' }), [dispatch]),
  }
}
