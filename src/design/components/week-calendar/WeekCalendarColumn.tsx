/*
 * Draws one day of the week as a column: hour groups behind, event blocks above them, then the
 * selection preview or the hover label, and the marker for the present time. The day and step give
 * the slots, and the week's events are cut down to this day; both go into the layout that sets
 * overlapping blocks side by side. `slots.getRange` turns dates into percentages of the column's
 * height for the preview, the passed part of a running event and the marker alike, so they share
 * one scale.
 */
import { addHours, isSameDay } from 'date-fns'
import { memo, useMemo, useRef } from 'react'
import { Badge } from '../../foundation/feedback/Badge'
import { Div } from '../../foundation/styling/primitives'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { CalendarEventBlock } from './CalendarEventBlock'
import type { CalendarEventRecord, ColumnOptions, VerticalPlace } from './calendarTypes'
import { layoutColumnEvents } from './eventLayout'
import { HoverTimeLabel } from './HoverTimeLabel'
import { TimeSlotGroup } from './TimeSlotGroup'
import { useSlotSelection } from './useSlotSelection'
import { useTimeSlots } from './useTimeSlots'
import { eventsOfDay, isCovered } from './weekDates'

interface WeekCalendarColumnProps extends ColumnOptions {
  /**
   * Must keep its identity between renders, because the memos below depend on it: a new `Date` for
   * the same day would filter and lay out the events again.
   */
  day: Date
  /** Of the whole week. */
  events: readonly CalendarEventRecord[]
  timeStep: number
  timeFormat: string
}

const COLUMN_NAME = 'week-calendar_grid-column'

export const WeekCalendarColumn = memo(function WeekCalendarColumn(props: WeekCalendarColumnProps) {
  const { day, timeFormat, isTodayDisabled } = props
  const { palette } = useTheme()
  const column = useRef<HTMLDivElement>(null)
  const slots = useTimeSlots(day, props.timeStep)
  const events = useMemo(() => eventsOfDay(props.events, day), [props.events, day])
  // Depends on the day's events and the slots only, so a changing selection redraws the column
  // without a new layout.
  const blocks = useMemo(
    () =>
      layoutColumnEvents(events, slots).map((block) => ({
        ...block,
        ...hiddenMarkers(block.event, events),
      })),
    [events, slots],
  )
  const { selection, setPressedEvent } = useSlotSelection(column, slots, events, props)

  // Read once per render, so that the test for today, the passed part and the marker all use the
  // same instant.
  const now = new Date()
  const isToday = isSameDay(day, now)
  const marksNow = isToday && !isTodayDisabled
  // Both comparisons are strict. At 11:00 an event from 10:00 to 12:00 yields the range 10:00 to
  // 11:00; at exactly 10:00 or 12:00 it yields nothing.
  const pastPartOf = ({ startDate, endDate }: CalendarEventRecord) =>
    marksNow && startDate < now && now < endDate ? slots.getRange(startDate, now) : undefined

  return (
    <Div
      testId={COLUMN_NAME}
      className={COLUMN_NAME}
      elRef={column}
      position="relative"
      display="flex"
      flexDirection="column"
      borderLeft={`1px solid ${palette.divider}`}
      userSelect={props.isSelectable && 'none'}
      // A pressed block names its event after this.
      onPointerDown={() => setPressedEvent(undefined)}
    >
      {slots.groups.map((group, hour) => (
        <TimeSlotGroup key={hour} group={group} testId={`${COLUMN_NAME}-slot-group`} />
      ))}
      {blocks.map((block, position) => (
        <CalendarEventBlock
          // The events of a schedule all bear the id of their day.
          key={`${block.event.id}-${position}`}
          {...block}
          {...{ timeFormat, isToday, isTodayDisabled }}
          isEditing={block.event.id === selection?.resized?.id}
          currentTimePointDimensions={pastPartOf(block.event)}
          onPress={props.isSelectable ? setPressedEvent : undefined}
          onSelect={props.onSelectEvent}
        />
      ))}
      {selection ? (
        <CalendarEventBlock
          {...{ timeFormat, isToday, isTodayDisabled }}
          isSelecting
          event={{
            id: selection.resized?.id ?? '',
            startDate: selection.startDate,
            endDate: selection.endDate,
            onRender: props.onNewEventRender,
          }}
          style={{
            ...slots.getRange(selection.startDate, selection.endDate),
            width: 100,
            xOffset: 0,
          }}
        />
      ) : (
        <HoverTimeLabel {...{ column, slots, timeFormat }} />
      )}
      {marksNow && <NowIndicator {...slots.getRange(now, now)} />}
    </Div>
  )
})

/** A marker gives way to an event close by, over which it would be written. */
function hiddenMarkers(event: CalendarEventRecord, events: CalendarEventRecord[]) {
  // Compared by reference, not by id, since several events of a day may share one id and would
  // drop out together.
  const others = events.filter((other) => other !== event)
  // Looks one hour beyond each end. With events at 08:00-09:00 and 09:30-10:30, 10:00 lies in the
  // second, which hides the first one's end label, and 08:30 lies in the first, which hides the
  // second one's start label.
  return {
    isTimeStartLabelHidden: isCovered(others, addHours(event.startDate, -1)),
    isTimeEndLabelHidden: isCovered(others, addHours(event.endDate, 1)),
  }
}

function NowIndicator({ top, height }: VerticalPlace) {
  const { main } = useTheme().palette.primary
  return (
    <Div
      testId="week-calendar_now-indicator"
      position="absolute"
      right="100%"
      display="flex"
      alignItems="center"
      transform="translateY(-50%)"
      pointerEvents="none"
      style={{ top: `${top + height}%` }}
    >
      <Badge text="Today" styles={{ root: { bg: main } }} />
      <Div width={10} borderTop={`1px solid ${main}`} />
    </Div>
  )
}
