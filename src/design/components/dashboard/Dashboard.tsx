import {
  type ComponentProps,
  type ComponentType,
  memo,
  type PointerEvent,
  useContext,
  useLayoutEffect,
  useMemo,
  useState,
} from 'react'
import { type EventCallback, Responsive, verticalCompactor } from 'react-grid-layout'
import { absoluteStrategy } from 'react-grid-layout/core'
import { Spinner } from '../../foundation/feedback/Spinner'
import { ResizeDetector } from '../../foundation/layout/ResizeDetector'
import type { PartStyles } from '../../foundation/styling/styleProps'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { breakpointWidths, type SizeClass } from '../../foundation/theme/theme'
import {
  DashboardContext,
  DashboardProvider,
  useDashboard,
  type WidgetsListener,
} from './DashboardProvider'
import { DashboardRoot } from './DashboardRoot'
import { applyArrangement, type DashboardWidget, type WidgetViewProps } from './dashboardState'
import { gapKeeper } from './gapKeeper'

export interface DashboardProps {
  /** Each new list replaces the user's arrangement, so keep its identity. None shows a spinner. */
  widgets?: DashboardWidget[]
  onWidgetsChanged?: WidgetsListener
  testId?: string
  /** In pixels when `fixedHeight` is given. */
  height?: number | string
  /** The number of rows that fill `height`, and the most that the grid has. */
  fixedHeight?: number
  columnSizes?: Partial<Record<SizeClass, number>>
  verticalCompact?: boolean
  spinnerProps?: ComponentProps<typeof Spinner>
  styles?: PartStyles
}

const COLUMNS = { lg: 12, md: 10, sm: 6, xs: 4 }
const PLACE = ['x', 'y', 'w', 'h'] as const
const ROW_HEIGHT = 150
const ROW_GAP = 10
// A drag that began on a control would swallow its tap, or follow its link at the release.
const DRAG_SETTINGS = { cancel: 'a, button, input, select, textarea' }
const NO_DRAG = { cancel: '*' }
/** The strip at a widget's top, where its header is. */
const GRIP_HEIGHT = 50

/** A grid of widgets that the user arranges. Works on the nearest `DashboardProvider`, or its own. */
export function Dashboard(props: DashboardProps) {
  const dashboard = <ProvidedDashboard {...props} />
  return useContext(DashboardContext) ? (
    dashboard
  ) : (
    <DashboardProvider>{dashboard}</DashboardProvider>
  )
}

function ProvidedDashboard({
  widgets: givenWidgets,
  onWidgetsChanged,
  testId = 'dashboard',
  height = '100%',
  fixedHeight,
  columnSizes,
  verticalCompact = true,
  spinnerProps,
  styles,
}: DashboardProps) {
  const theme = useTheme()
  const [{ widgets, currentFullScreen }, dispatch] = useDashboard(onWidgetsChanged)
  const [isSwipe, setSwipe] = useState(false)

  useLayoutEffect(() => {
    dispatch({ type: 'LAYOUT_CHANGE', payload: { widgets: givenWidgets } })
  }, [givenWidgets, dispatch])

  const { layouts, cells } = useMemo(() => describeGrid(widgets ?? []), [widgets])

  if (currentFullScreen) {
    const widget = widgets?.find(({ id }) => id === currentFullScreen.id)
    return widget && <WidgetView widget={widget} isMaximized />
  }

  // Not `onLayoutChange`: the grid also reports what it derives for a narrow window, and storing
  // that would destroy the user's arrangement.
  const writeBack: EventCallback = (arrangement, before) => {
    // Nor after a slip of the hand that left its widget where it was.
    const after = arrangement.find(({ i }) => i === before?.i)
    if (PLACE.every((field) => before?.[field] === after?.[field])) return
    const arranged = applyArrangement(widgets ?? [], arrangement)
    dispatch({ type: 'LAYOUT_CHANGE', payload: { widgets: arranged } })
  }

  const pixels = Number(height) || Number(styles?.root?.height) || 0
  return (
    <DashboardRoot
      testId={testId}
      height={height}
      onPointerDownCapture={(event) => setSwipe(startsSwipe(event))}
      {...styles?.root}
    >
      {widgets ? (
        <ResizeDetector>
          {({ width }) => (
            <Responsive
              width={width}
              breakpoints={breakpointWidths(theme)}
              cols={{ ...COLUMNS, ...columnSizes }}
              layouts={layouts}
              rowHeight={fixedHeight ? pixels / fixedHeight - ROW_GAP : ROW_HEIGHT}
              maxRows={fixedHeight}
              compactor={verticalCompact ? verticalCompactor : gapKeeper}
              // With transforms, the widgets would fly in from the corner at every first drawing.
              positionStrategy={absoluteStrategy}
              dragConfig={isSwipe ? NO_DRAG : DRAG_SETTINGS}
              onDragStop={writeBack}
              onResizeStop={writeBack}
            >
              {cells}
            </Responsive>
          )}
        </ResizeDetector>
      ) : (
        <Spinner {...spinnerProps} />
      )}
    </DashboardRoot>
  )
}

/** Widgets fill a phone's screen: if a finger dragged them anywhere, it could never scroll. */
function startsSwipe({ pointerType, target, clientY }: PointerEvent) {
  const cell = target instanceof Element ? target.closest('.react-grid-item') : null
  if (pointerType !== 'touch' || !cell) return false
  return clientY > cell.getBoundingClientRect().top + GRIP_HEIGHT
}

function describeGrid(widgets: DashboardWidget[]) {
  const items = widgets.map(({ id, layout }) => ({
    ...layout,
    i: id,
    isResizable: Boolean(layout.isResizable) && !layout.static,
  }))
  const cells = widgets.map((widget) => (
    <div key={widget.id}>
      <WidgetView widget={widget} isMaximized={false} />
    </div>
  ))
  return { layouts: { lg: items }, cells }
}

const WidgetView = memo(
  ({ widget, isMaximized }: { widget: DashboardWidget; isMaximized: boolean }) => {
    const { Component, props, id, layout, ...further } = widget
    const View = Component as ComponentType<WidgetViewProps>
    const state = { id, isMaximized, isLocked: Boolean(layout.static) }
    return (
      <ResizeDetector>
        {({ initiated, ...box }) => <View {...state} {...box} {...props} {...further} />}
      </ResizeDetector>
    )
  },
)
