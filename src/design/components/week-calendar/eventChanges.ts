import { createUuid } from '@/lib/uuid'
import type { CalendarEventRecord, DateSpan, ManageEventMode } from './calendarTypes'
import type { TimeSlotGetter } from './timeSlots'

export interface EventChange {
  mode: ManageEventMode
  event: CalendarEventRecord
}

/** The range between a drag's anchor and the slot under the pointer: one slot when they agree. */
export function rangeBetween(anchor: Date, slot: Date, slots: TimeSlotGetter): DateSpan {
  if (slot < anchor) return { startDate: slot, endDate: anchor }
  return { startDate: anchor, endDate: slot > anchor ? slot : slots.nextTimeSlot(slot) }
}

/** What a finished selection means for the column's events: those it touches are merged with it. */
export function mergeRange(
  range: DateSpan,
  events: readonly CalendarEventRecord[],
  resized?: CalendarEventRecord,
): EventChange[] {
  const others = events.filter((event) => event.id !== resized?.id)
  const absorbed = others
    .filter((event) => range.startDate < event.startDate && event.endDate < range.endDate)
    .map(deletionOf)
  const extended = others.findLast(
    (event) => contains(event, range.startDate) || contains(event, range.endDate),
  )
  if (!extended) return [...absorbed, rangeChange(range, resized?.id)]

  const joined = contains(extended, range.endDate)
    ? { startDate: range.startDate, endDate: extended.endDate }
    : { startDate: extended.startDate, endDate: range.endDate }
  // The range itself is not reported as well: the extended event holds it now.
  return [...(resized ? [deletionOf(resized)] : []), rangeChange(joined, extended.id), ...absorbed]
}

/** An edit of the event with that id, or without one a new event. */
export function rangeChange({ startDate, endDate }: DateSpan, id?: string): EventChange {
  const event = { startDate, endDate, id: id ?? createUuid() }
  if (+startDate === +endDate) return { mode: 'delete', event }
  return { mode: id === undefined ? 'create' : 'edit', event }
}

export function instantCreation(instant: Date): EventChange {
  return {
    mode: 'create',
    event: { startDate: instant, endDate: new Date(instant), id: createUuid() },
  }
}

function deletionOf(event: CalendarEventRecord): EventChange {
  return { mode: 'delete', event }
}

function contains({ startDate, endDate }: DateSpan, instant: Date) {
  return startDate <= instant && instant <= endDate
}
