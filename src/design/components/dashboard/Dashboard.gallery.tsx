/*
 * Sets up three sample dashboards. Two show the same three widgets, once with an undo button
 * beside the grid and once with fixed rows and no compaction; the third gets no list. Each
 * widget's view prints the size it is given, so a resize can be read in the tile itself.
 */
import { Button } from '../../foundation/buttons/Button'
import { ICON } from '../../foundation/icons/glyphs'
import { Div } from '../../foundation/styling/primitives'
import { Dashboard, type DashboardProps } from './Dashboard'
import { DashboardProvider, useDashboard } from './DashboardProvider'
import { DashboardTile, type DashboardTileProps } from './DashboardTile'
import type { DashboardWidget, WidgetViewProps } from './dashboardState'

/**
 * `props` is spread last, so a widget's own fields replace the tooltips and test ids set here.
 */
function SizeView(props: WidgetViewProps & DashboardTileProps) {
  return (
    <DashboardTile
      iconTooltipExpand="Maximise"
      iconTooltipCollapse="Restore"
      iconTooltipLock="Lock"
      iconTooltipUnlock="Unlock"
      testIds={{ root: `tile-${props.id}`, content: `content-${props.id}` }}
      {...props}
    >
      <Div p={3}>
        {Math.round(props.width)} by {Math.round(props.height)} px
      </Div>
    </DashboardTile>
  )
}

const buttons = { expandable: true, lockable: true, removable: true }
/**
 * Kept outside the components so that its identity is stable: a new array on a render would
 * overwrite the user's arrangement.
 */
const widgets: DashboardWidget[] = [
  {
    id: 'alarms',
    Component: SizeView,
    props: { title: 'Alarms', subTitle: 'Updated: 10:42', icon: ICON.ALARM_URGENT, ...buttons },
    layout: { x: 0, y: 0, w: 4, h: 1, isResizable: true },
  },
  {
    id: 'cases',
    Component: SizeView,
    props: { title: 'Refrigeration', icon: ICON.REFRIGERATION, ...buttons },
    layout: { x: 4, y: 0, w: 4, h: 2 },
  },
  { id: 'bare', Component: SizeView, layout: { x: 8, y: 0, w: 2, h: 1, isResizable: true } },
]

/**
 * The outer provider puts the button and the grid on one store. Without it `useDashboard` would
 * throw in `UndoButton`.
 */
export function Arrangeable({ onWidgetsChanged }: DashboardProps) {
  return (
    <DashboardProvider>
      <UndoButton />
      <Div height={500} overflowY="auto">
        <Dashboard widgets={widgets} onWidgetsChanged={onWidgetsChanged} />
      </Div>
    </DashboardProvider>
  )
}

function UndoButton() {
  const [{ deletedWidgets }, dispatch] = useDashboard()
  return (
    <Button
      variant="secondary"
      small
      disabled={deletedWidgets.length === 0}
      onClick={() => dispatch({ type: 'UNDO_REMOVE_LAYOUT' })}
    >
      Undo removal
    </Button>
  )
}

/**
 * Rows are 270 / 3 - 10 = 80 px high.
 */
export function FixedRowsWithoutCompaction() {
  return (
    <Div height={300} overflowY="auto">
      <Dashboard widgets={widgets} height={270} fixedHeight={3} verticalCompact={false} />
    </Div>
  )
}

export function AwaitingItsWidgets() {
  return <Dashboard height={100} />
}
