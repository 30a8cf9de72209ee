import type { ReactNode } from 'react'

/** In columns and rows. Further fields, such as `minW`, go to the grid unchanged. */
export interface WidgetLayout {
  x: number
  y: number
  w: number
  h: number
  /** Locked: neither moved nor resized. */
  static?: boolean
  isResizable?: boolean
  [further: string]: unknown
}

/** What the dashboard gives every view, before the widget's `props` and further fields. */
export interface WidgetViewProps {
  id: string
  isMaximized: boolean
  isLocked: boolean
  width: number
  height: number
  top: number
  right: number
  bottom: number
  left: number
}

export interface DashboardWidget {
  id: string
  /** Takes `WidgetViewProps` and whatever this widget adds to them. */
  Component: (props: never) => ReactNode | Promise<ReactNode>
  props?: object
  layout: WidgetLayout
  [further: string]: unknown
}

export interface DashboardState {
  /** None until the caller supplies a list. */
  widgets: DashboardWidget[] | undefined
  /** The undo stack, the last removed at the end. */
  deletedWidgets: DashboardWidget[]
  currentFullScreen: DashboardWidget | undefined
}

export type DashboardAction =
  | { type: 'LAYOUT_CHANGE'; payload: { widgets: DashboardWidget[] | undefined } }
  | {
      type: 'LOCK_LAYOUT' | 'UNLOCK_LAYOUT' | 'REMOVE_LAYOUT' | 'SET_FULLSCREEN'
      payload: { id: string }
    }
  | { type: 'UNDO_REMOVE_LAYOUT' | 'REMOVE_FULLSCREEN' }

export const initialDashboardState: DashboardState = {
  widgets: [],
  deletedWidgets: [],
  currentFullScreen: undefined,
}

/** Every known action gives a new record, even one that finds nothing to do. */
export function dashboardReducer(state: DashboardState, action: DashboardAction): DashboardState {
  const { widgets = [], deletedWidgets, currentFullScreen } = state
  switch (action.type) {
    case 'LAYOUT_CHANGE':
      return { ...state, widgets: action.payload.widgets }
    case 'LOCK_LAYOUT':
    case 'UNLOCK_LAYOUT': {
      const isLocked = action.type === 'LOCK_LAYOUT'
      const widget = findWidget(widgets, action.payload.id)
      const changed = withLayout(widget, { static: isLocked, isResizable: !isLocked })
      return { ...state, widgets: widgets.with(widgets.indexOf(widget), changed) }
    }
    case 'REMOVE_LAYOUT': {
      const removed = findWidget(widgets, action.payload.id)
      return {
        widgets: widgets.filter((widget) => widget !== removed),
        deletedWidgets: [...deletedWidgets, removed],
        // The button that ends full screen goes away with the widget.
        currentFullScreen: currentFullScreen?.id === removed.id ? undefined : currentFullScreen,
      }
    }
    case 'UNDO_REMOVE_LAYOUT': {
      const restored = deletedWidgets.at(-1)
      if (!restored) return { ...state }
      const others = widgets.filter(({ id }) => id !== restored.id)
      return {
        ...state,
        widgets: [...others, restored],
        deletedWidgets: deletedWidgets.slice(0, -1),
      }
    }
    case 'SET_FULLSCREEN':
      return { ...state, currentFullScreen: findWidget(widgets, action.payload.id) }
    case 'REMOVE_FULLSCREEN':
      return { ...state, currentFullScreen: undefined }
    default:
      return state
  }
}

type Placement = Pick<WidgetLayout, 'x' | 'y' | 'w' | 'h'> & { i: string }

/** The widgets in the order and at the places that the grid reports. */
export function applyArrangement(widgets: DashboardWidget[], arrangement: readonly Placement[]) {
  return arrangement.flatMap(({ i, x, y, w, h }) => {
    const widget = widgets.find(({ id }) => id === i)
    return widget ? [withLayout(widget, { x, y, w, h })] : []
  })
}

function findWidget(widgets: DashboardWidget[], id: string) {
  const widget = widgets.find((candidate) => candidate.id === id)
  if (!widget) throw new Error(`could not find widget with id ${id}`)
  return widget
}

function withLayout(widget: DashboardWidget, changes: Partial<WidgetLayout>): DashboardWidget {
  return { ...widget, layout: { ...widget.layout, ...changes } }
}
