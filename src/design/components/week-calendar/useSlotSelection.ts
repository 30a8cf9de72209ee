/*
 * Turns presses on a column into a previewed range and, at the end, into create, edit and delete
 * callbacks. An effect attaches the slot selector; each press asks `beforeSelect` for a gesture,
 * whose moves update the selection state and whose click or completion goes through `report`. An
 * event block has to hand its event to `setPressedEvent` before the press reaches the document,
 * because the gesture reads it once, at its start.
 */
import { type RefObject, useCallback, useEffect, useEffectEvent, useRef, useState } from 'react'
import type { CalendarEventRecord, ColumnOptions, DateSpan } from './calendarTypes'
import {
  type EventChange,
  instantCreation,
  mergeRange,
  rangeBetween,
  rangeChange,
} from './eventChanges'
import { attachSlotSelector, type Gesture, type Point } from './slotSelector'
import type { TimeSlotGetter } from './timeSlots'
import { isCovered } from './weekDates'

interface Selection extends DateSpan {
  resized?: CalendarEventRecord
}

/** Drawing and resizing events in one column: the running selection, reported when it is done. */
export function useSlotSelection(
  column: RefObject<HTMLElement | null>,
  slots: TimeSlotGetter,
  events: readonly CalendarEventRecord[],
  options: ColumnOptions,
) {
  const { isSelectable, isSingleTimeSelection: isSingleTime, pressThreshold = 250 } = options
  const [selection, setSelection] = useState<Selection>()
  // A ref, so that the press handler sees the value at once, without waiting for a render.
  const pressedEvent = useRef<CalendarEventRecord>(undefined)
  const setPressedEvent = useCallback((event?: CalendarEventRecord) => {
    pressedEvent.current = event
  }, [])

  // The owner may bring new events and callbacks in the middle of a drag.
  const report = useEffectEvent((changesOf: (latest: typeof events) => EventChange[]) => {
    const { onCreateEvent, onEditEvent, onDeleteEvent } = options
    const callbacks = { create: onCreateEvent, edit: onEditEvent, delete: onDeleteEvent }
    for (const { mode, event } of changesOf(events)) callbacks[mode]?.(event)
  })

  const beforeSelect = useEffectEvent(
    (element: Element, start: Point, target: Element): Gesture => {
      // The column is measured anew for each point, so scrolling during a drag does not shift the
      // slots.
      const slotAt = (point: Point) =>
        slots.closestTimeSlotFromPoint(point, element.getBoundingClientRect())
      const pressed = pressedEvent.current
      const pressedSlot = slotAt(start)
      const marker = target.closest('.isStart, .isEnd')
      const isFree = !isCovered(events, pressedSlot)
      const canSelect = !pressed?.disabled && (isSingleTime ? !marker : isFree)
      const resized = marker ? pressed : undefined
      // The far edge's own time, not its slot: it may lie between two slots or on another day.
      const anchor = resized?.[marker?.matches('.isStart') ? 'endDate' : 'startDate'] ?? pressedSlot
      // Stays undefined until a permitted move, and completing without one reports nothing. With
      // single times mouse moves are not followed, so only a long touch, which moves once by
      // itself, can complete with a creation.
      let range: DateSpan | undefined

      return {
        move(point, isDrag) {
          if (!canSelect) return
          // Within the click tolerance a new selection stays one slot long, while a resize follows
          // the pointer at once.
          const next = rangeBetween(anchor, isDrag || resized ? slotAt(point) : anchor, slots)
          if (range && isSameSpan(range, next)) return
          range = next
          setSelection({ ...next, resized })
        },
        click() {
          setSelection(undefined)
          if (pressed || !isFree) return
          const slot = rangeBetween(pressedSlot, pressedSlot, slots)
          report(() => [isSingleTime ? instantCreation(pressedSlot) : rangeChange(slot)])
        },
        complete() {
          setSelection(undefined)
          report((latest) => {
            if (!range) return []
            return isSingleTime
              ? [instantCreation(pressedSlot)]
              : mergeRange(range, latest, resized)
          })
        },
        discard: () => setSelection(undefined),
      }
    },
  )

  // When a dependency changes, the returned function detaches the listeners and discards a running
  // press. New events do not cause that, since `beforeSelect` is an effect event and no
  // dependency.
  useEffect(() => {
    const element = column.current
    if (!element || !isSelectable) return
    return attachSlotSelector(element, {
      pressThreshold,
      followsMoves: !isSingleTime,
      beforeSelect: (point, target) => beforeSelect(element, point, target),
    })
  }, [column, isSelectable, isSingleTime, pressThreshold])

  return { selection, setPressedEvent }
}

/**
 * Compares the times, because two `Date` objects for the same slot are never identical.
 */
function isSameSpan(a: DateSpan, b: DateSpan) {
  return +a.startDate === +b.startDate && +a.endDate === +b.endDate
}
