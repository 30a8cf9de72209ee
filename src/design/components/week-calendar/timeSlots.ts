import { addMinutes, differenceInCalendarDays, startOfDay, startOfMinute } from 'date-fns'
import type { DateSpan, VerticalPlace } from './calendarTypes'
import { MINUTES_PER_DAY, minuteOfDay } from './weekDates'

export interface SlotSpan {
  min: Date
  max: Date
  /** Minutes per slot; must divide 60. */
  timeStep: number
}

export interface SlotRange extends DateSpan, VerticalPlace {
  /** Minutes from the column's start; negative on an earlier day. */
  start: number
  end: number
}

/** The slots of one column, and the way between times and places in it. */
export interface TimeSlotGetter {
  timeStep: number
  /** Slots per hour. */
  timeSlotCount: number
  /** For every hour, the starts of its slots. */
  groups: Date[][]
  /** This very getter when the span is the same to the minute. */
  update: (min: Date, max: Date, timeStep: number) => TimeSlotGetter
  nextTimeSlot: (slot: Date) => Date
  closestTimeSlotToPosition: (fraction: number) => Date
  closestTimeSlotFromPoint: (point: { y: number }, bounds: { top: number; bottom: number }) => Date
  getRange: (startDate: Date, endDate: Date) => SlotRange
}

export function createTimeSlotGetter(span: SlotSpan): TimeSlotGetter {
  const { min, max, timeStep } = span
  // Where the clocks go forward at midnight, that day begins at 01:00; its column does not.
  const firstMinute = +min === +startOfDay(min) ? 0 : minuteOfDay(min)
  // As the clock on the wall counts them: a day with a daylight-saving change has 1440 too.
  const minutesTo = (date: Date) =>
    differenceInCalendarDays(date, min) * MINUTES_PER_DAY + minuteOfDay(date) - firstMinute
  const totalMinutes = 1 + minutesTo(max)
  const hours = Math.ceil(totalMinutes / 60)
  const timeSlotCount = 60 / timeStep
  const slotCount = hours * timeSlotCount

  const slotAt = (index: number) =>
    new Date(min.getFullYear(), min.getMonth(), min.getDate(), 0, firstMinute + index * timeStep)
  // The last entry is the end boundary.
  const slots = Array.from({ length: slotCount + 1 }, (_, index) => slotAt(index))
  const positionOf = (date: Date) => Math.min(minutesTo(date), totalMinutes)
  const percentOf = (position: number) => (position / (timeStep * slotCount)) * 100

  const getter: TimeSlotGetter = {
    timeStep,
    timeSlotCount,
    groups: Array.from({ length: hours }, (_, hour) =>
      slots.slice(hour * timeSlotCount, (hour + 1) * timeSlotCount),
    ),
    update(min, max, timeStep) {
      const next = { min, max, timeStep }
      return keyOf(next) === keyOf(span) ? getter : createTimeSlotGetter(next)
    },
    nextTimeSlot: (slot) => slots.find((other) => other > slot) ?? addMinutes(slot, timeStep),
    closestTimeSlotToPosition: (fraction) =>
      slotAt(Math.min(Math.max(Math.floor(fraction * slotCount), 0), slotCount)),
    closestTimeSlotFromPoint: ({ y }, { top, bottom }) =>
      getter.closestTimeSlotToPosition((y - top) / Math.abs(top - bottom)),
    getRange(startDate, endDate) {
      const [start, end] = [positionOf(startDate), positionOf(endDate)]
      // Grown upwards, so that even an instant can be seen.
      const top = percentOf(end - start < timeStep ? start - timeStep : start)
      return { top, height: percentOf(end) - top, start, end, startDate, endDate }
    },
  }
  return getter
}

function keyOf({ min, max, timeStep }: SlotSpan) {
  return [+startOfMinute(min), +startOfMinute(max), timeStep].join()
}
