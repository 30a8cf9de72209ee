/*
 * Sample calendars that show the main uses of `WeekCalendar`; the browser tests render some of
 * them too. Those that can be changed go through `Editable`, which keeps the events in state and
 * applies what the calendar reports. Sample events are mostly made by `span` from a day and hours.
 */
import { addMinutes } from 'date-fns'
import { useState } from 'react'
import type { CalendarEventRecord, EventRenderProps } from './calendarTypes'
import { WeekCalendar, type WeekCalendarProps } from './WeekCalendar'
import { manipulateDate } from './weekDates'

/**
 * The night event runs from 22 to 30, that is, until 6 on the following day.
 */
export function DrawResizeAndMerge() {
  return (
    <Editable
      events={[
        { ...span('morning', 1, 8, 9), tooltipMessage: 'Delivery', tooltipContent: 'Door 2' },
        span('noon', 2, 11, 13),
        span('evening', 2, 16, 18),
        { ...span('locked', 3, 8, 12), disabled: true },
        span('night', 4, 22, 30),
      ]}
    />
  )
}

/**
 * Start and end are both 14, since a single time is an event without length.
 */
export function SingleTimes() {
  return (
    <div style={{ height: 260 }}>
      <Editable
        isSingleTimeSelection
        timeStep={30}
        weekDaysCount={5}
        timeFormat="hh:mm A"
        scrollToTime={manipulateDate(1, 12, 0)}
        events={[span('defrost', 1, 14, 14)]}
      />
    </div>
  )
}

/**
 * Serves as the legend as well, which reads just the name and colour. The hours may be fractions:
 * 23.5 is half past eleven at night.
 */
const LANES = [
  { name: 'Sales floor', color: '#98C2EB', from: 6, to: 22 },
  { name: 'Car park', color: '#3185D8', from: 19, to: 23.5 },
  { name: 'Bakery', color: '#143D67', from: 4, to: 12 },
]

/**
 * Three lanes on six days give 18 bars. The lanes start at 0, 22 and 44 px, so that they fill a
 * column of 66 px. The second and third pin their tooltip at a place of their own.
 */
export function ScheduleLanes() {
  const events = LANES.flatMap(({ name, color, from, to }, lane) =>
    [1, 2, 3, 4, 5, 6].map((day) => ({
      ...span(`day ${day}`, day, from, to),
      hover: true,
      hideEventMarkers: true,
      tooltipMessage: name,
      tooltipContent: `On for ${to - from} hours`,
      styles: {
        root: { bg: color, left: `${22 * lane}px`, width: '10px', borderRadius: '12px' },
        tooltip: lane > 0 ? { wrapper: { top: '0', left: '42px', p: '16px' } } : undefined,
      },
    })),
  )
  return (
    <WeekCalendar
      testId="lanes"
      events={events}
      calendarBar={LANES}
      columnWidth="66px"
      isTodayDisabled
      isResponsive
    />
  )
}

/**
 * Times are taken from the clock, so the event has one hour behind it and two ahead whenever this
 * is opened.
 */
export function RunningNow() {
  const now = new Date()
  const running = { id: 'running', startDate: addMinutes(now, -60), endDate: addMinutes(now, 120) }
  return (
    <div style={{ height: 260 }}>
      <WeekCalendar
        events={[running]}
        scrollToTime={addMinutes(now, -180)}
        dayFormat="EEE d"
        isResponsive
      />
    </div>
  )
}

/**
 * The three events overlap between 1:30 and 4:00, so they need three places next to one another.
 */
export function OwnDrawingSideBySide() {
  const events = [span('Rack', 1, 1, 6), span('Case 1', 1, 1.25, 4), span('Case 2', 1, 1.5, 5)]
  return (
    <div style={{ height: 220 }}>
      <Editable
        isHeaderVisible={false}
        weekDaysCount={2}
        isResponsive
        events={events.map((event) => ({ ...event, onRender: drawCard }))}
        onNewEventRender={drawCard}
      />
    </div>
  )
}

/**
 * The place comes in percent of the column, so an `xOffset` of 50 starts halfway across it.
 */
function drawCard({ id, startDate, style, renderTimeLabel, getContainerProps }: EventRenderProps) {
  const { top, height, width, xOffset } = style
  const place = { top: `${top}%`, height: `${height}%`, width: `${width}%`, left: `${xOffset}%` }
  return (
    <div
      {...getContainerProps()}
      style={{ ...place, position: 'absolute', background: '#D3E0ED', outline: '1px solid white' }}
    >
      {renderTimeLabel(startDate)} {id}
    </div>
  )
}

/**
 * The given events are just the starting state; a later change of that prop has no effect here. An
 * edit is merged into the old event, which keeps its tooltip, styles and `onRender` if the report
 * leaves them out.
 */
function Editable({ events: first = [], ...props }: WeekCalendarProps) {
  const [events, setEvents] = useState(first)
  const remove = ({ id }: CalendarEventRecord) =>
    setEvents((all) => all.filter((event) => event.id !== id))
  return (
    <WeekCalendar
      {...props}
      events={events}
      isSelectable
      onCreateEvent={(created) => setEvents((all) => [...all, created])}
      onEditEvent={(edited) =>
        setEvents((all) =>
          all.map((event) => (event.id === edited.id ? { ...event, ...edited } : event)),
        )
      }
      onDeleteEvent={remove}
    />
  )
}

/**
 * Hours are passed on as minutes, so fractions and values above 24 work: 1.25 becomes 75, and 30
 * becomes 1800.
 */
function span(id: string, day: number, fromHour: number, toHour: number): CalendarEventRecord {
  return {
    id,
    startDate: manipulateDate(day, 0, fromHour * 60),
    endDate: manipulateDate(day, 0, toHour * 60),
  }
}
