/*
 * Works out where one column's events are drawn when some of them overlap, with places and widths
 * as percentages. The events are put in drawing order, nested by start time at most three levels
 * deep, and then each outermost event shares the width with those nested in it. The tree and the
 * flat list hold the same layout objects, so widths written through the tree reach the result.
 */
import type { DateSpan, EventPlace } from './calendarTypes'
import type { SlotRange, TimeSlotGetter } from './timeSlots'

/** A container has rows as its members, a row has leaves. */
interface CalendarEventLayout<Event> extends SlotRange {
  event: Event
  members: CalendarEventLayout<Event>[]
  width: number
  xOffset: number
}

/** Minutes within which two starts count as the same. */
const START_DIFFERENCE_LIMIT = 30
/** An event reaches under the one to its right by this factor. */
const OVERLAP_FACTOR = 1.7

/** The places of one column's events, in drawing order: later ones lie over earlier ones. */
export function layoutColumnEvents<Event extends DateSpan>(
  events: readonly Event[],
  slots: TimeSlotGetter,
): { event: Event; style: EventPlace }[] {
  const layouts = inDrawingOrder(events).map((event): CalendarEventLayout<Event> => {
    const range = slots.getRange(event.startDate, event.endDate)
    return { ...range, event, members: [], width: 100, xOffset: 0 }
  })
  for (const container of groupOverlapping(layouts)) shareWidth(container)
  return layouts.map(({ event, top, height, width, xOffset }) => ({
    event,
    style: { top, height, width, xOffset },
  }))
}

/**
 * On equal starts the longer event goes first. Each event is followed by the first waiting one
 * that starts at or after its end: 9:00-10:00, 9:30-11:00 and 10:00-11:00 come out as first,
 * third, second.
 */
function inDrawingOrder<Event extends DateSpan>(events: readonly Event[]) {
  const waiting = [...events].sort((a, b) => +a.startDate - +b.startDate || +b.endDate - +a.endDate)
  const ordered: Event[] = []
  for (let event = waiting.shift(); event; event = waiting.shift()) {
    const { endDate } = event
    const follower = waiting.findIndex(({ startDate }) => startDate >= endDate)
    ordered.push(event, ...(follower > 0 ? waiting.splice(follower, 1) : []))
  }
  return ordered
}

function groupOverlapping<Event>(layouts: CalendarEventLayout<Event>[]) {
  const containers: CalendarEventLayout<Event>[] = []
  for (const layout of layouts) {
    const { start } = layout
    const startsAlike = (other: SlotRange) => Math.abs(other.start - start) < START_DIFFERENCE_LIMIT
    const container = containers.find((other) => other.end > start || startsAlike(other))
    // The latest fitting row takes the layout as a leaf. Without a row it becomes one itself, and
    // without a container it opens a new one.
    const row = container?.members.findLast(
      (other) => startsAlike(other) || (other.start < start && start < other.end),
    )
    const siblings = (row ?? container)?.members ?? containers
    siblings.push(layout)
  }
  return containers
}

function shareWidth(container: CalendarEventLayout<unknown>) {
  const widened = (base: number) => Math.min(base * OVERLAP_FACTOR, 100)
  // A row with one leaf counts 2, so each base is 33.3 and the container is 56.7 wide. With no
  // members the count is 0, the base 100, and the cap keeps the width at 100.
  const longestRow = Math.max(0, ...container.members.map((row) => row.members.length + 1))
  const containerBase = 100 / (longestRow + 1)
  container.width = widened(containerBase)
  for (const row of container.members) {
    const line = [row, ...row.members]
    const base = (100 - containerBase) / line.length
    line.forEach((layout, position) => {
      layout.width = position < line.length - 1 ? widened(base) : base
      layout.xOffset = containerBase + position * base
    })
  }
}
