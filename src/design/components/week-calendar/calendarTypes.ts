import type { DOMAttributes, ReactNode } from 'react'
import type { PartStyles } from '../../foundation/styling/styleProps'

export interface DateSpan {
  startDate: Date
  endDate: Date
}

/** An event as its owner supplies it; further fields pass through untouched. */
export interface CalendarEventRecord extends DateSpan {
  id: string
  /** Drawn faint; covers no time and cannot be resized. */
  disabled?: boolean
  /** Despite the name: the tooltip opens on a click, which then does not select the event. */
  hover?: boolean
  /** The tooltip's title; without it there is no tooltip. */
  tooltipMessage?: string
  tooltipContent?: ReactNode
  hideEventMarkers?: boolean
  styles?: PartStyles<'root' | 'label'> & { tooltip?: PartStyles<'wrapper'> }
  onRender?: (props: EventRenderProps) => ReactNode
}

export interface CalendarLegendItem {
  name: string
  color: string
}

export type ManageEventMode = 'create' | 'edit' | 'delete'

/** In percent of the column's height. */
export interface VerticalPlace {
  top: number
  height: number
}

/** `width` and `xOffset`, in percent of the column, set overlapping events side by side. */
export interface EventPlace extends VerticalPlace {
  width: number
  xOffset: number
}

export interface EventBlockProps {
  event: CalendarEventRecord
  style: EventPlace
  timeFormat: string
  /** The block is the preview of a selection. */
  isSelecting?: boolean
  /** The event is being resized, and a preview stands for it. */
  isEditing?: boolean
  isToday?: boolean
  isTodayDisabled?: boolean
  /** The part that has passed of an event that is running now. */
  currentTimePointDimensions?: VerticalPlace
  isTimeStartLabelHidden?: boolean
  isTimeEndLabelHidden?: boolean
}

export interface EventRenderProps extends CalendarEventRecord, EventBlockProps {
  isPastTimeTillNowVisible: boolean
  renderTimeLabel: (date: Date) => string
  /** Handlers that make a custom drawing answer the pointer as the default block does. */
  getContainerProps: () => DOMAttributes<HTMLElement>
}

/** What the owner sets for all day columns alike. */
export interface ColumnOptions {
  /** Turns drawing and resizing with the pointer on; then give all three change callbacks. */
  isSelectable?: boolean
  /** A selection is an instant: its end equals its start. */
  isSingleTimeSelection?: boolean
  /** Milliseconds that a touch must rest before it starts a selection. */
  pressThreshold?: number
  /** No "Today" marker, and a running event is not split. */
  isTodayDisabled?: boolean
  onCreateEvent?: (event: CalendarEventRecord) => void
  onEditEvent?: (event: CalendarEventRecord) => void
  onDeleteEvent?: (event: CalendarEventRecord) => void
  onSelectEvent?: (event: CalendarEventRecord) => void
  /** Draws the preview of a selection. */
  onNewEventRender?: (props: EventRenderProps) => ReactNode
}
