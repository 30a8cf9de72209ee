/*
 * Shows the time of the slot under the pointer in a label above it, at the column's left edge.
 * Pointer events on the column are gathered into one update per frame, which sets the state that
 * the label is drawn from. The label is put in `document.body`, where its fixed position follows
 * window coordinates and the column cannot cut it off.
 */
import { type RefObject, useEffect, useState } from 'react'
import { createPortal } from 'react-dom'
import { Div } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import { bodyText } from '../../foundation/theme/bodyText'
import { spacingPx } from '../../foundation/theme/theme'
import type { TimeSlotGetter } from './timeSlots'
import { timeText } from './weekDates'

interface HoverTimeLabelProps {
  column: RefObject<HTMLElement | null>
  slots: TimeSlotGetter
  timeFormat: string
}

const HEIGHT_ABOVE_POINTER = 20

/** The time of the free slot under the pointer. It listens by itself, so the column stays at rest. */
export function HoverTimeLabel({ column, slots, timeFormat }: HoverTimeLabelProps) {
  const [hoverCursor, setHoverCursor] = useState<{ time: Date; x: number; y: number }>()

  useEffect(() => {
    const element = column.current
    if (!element) return
    let frame = 0
    const follow = ({ type, target, clientY: y }: PointerEvent) => {
      // Over an event there is no hour row around the target, so the label goes away, as it does
      // when the pointer leaves.
      const isOverSlot =
        type === 'pointermove' && target instanceof Element && target.closest('[data-hour]')
      // The latest event replaces one still waiting for its frame.
      cancelAnimationFrame(frame)
      frame = requestAnimationFrame(() => {
        if (!isOverSlot) return setHoverCursor(undefined)
        // Measured anew in the frame, as scrolling moves the column.
        const bounds = element.getBoundingClientRect()
        setHoverCursor({ time: slots.closestTimeSlotFromPoint({ y }, bounds), x: bounds.left, y })
      })
    }
    const listening = new AbortController()
    for (const type of ['pointermove', 'pointerleave'] as const) {
      element.addEventListener(type, follow, { signal: listening.signal })
    }
    return () => {
      listening.abort()
      // Otherwise a waiting frame could still set the state after the listeners are gone.
      cancelAnimationFrame(frame)
    }
  }, [column, slots])

  if (!hoverCursor) return null
  return createPortal(
    <Label
      role="tooltip"
      style={{ left: hoverCursor.x, top: hoverCursor.y - HEIGHT_ABOVE_POINTER }}
    >
      {timeText(hoverCursor.time, timeFormat)}
    </Label>,
    document.body,
  )
}

const Label = styled(Div).attrs(({ theme }) => ({
  ...bodyText(theme),
  position: 'fixed',
  zIndex: 9999,
  px: spacingPx(theme).xxs,
  borderRadius: theme.shape.borderRadius,
  bg: theme.palette.secondary.main,
  color: theme.palette.common.white,
  fontSize: theme.typography.fontSizeSmall,
  whiteSpace: 'nowrap',
  pointerEvents: 'none',
}))``
