/*
 * Shows an event's message and content in a small box at the place its block has worked out. The
 * event's `hover` flag chooses between two kinds. A pinned box takes the pointer, closes on a
 * click outside and is shifted into view; the other lets the pointer through.
 */
import { useLayoutEffect, useRef } from 'react'
import { ClickOutside } from '../../foundation/layout/ClickOutside'
import { Div } from '../../foundation/styling/primitives'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'
import type { CalendarEventRecord } from './calendarTypes'
import { unlessStyled } from './placement'

interface CalendarTooltipProps {
  event: CalendarEventRecord
  place: { left: number; top: number }
  onClose: () => void
}

export function CalendarTooltip({ event, place, onClose }: CalendarTooltipProps) {
  const theme = useTheme()
  const { palette, typography } = theme
  const { xxs, xs } = spacingPx(theme)
  const wrapper = event.styles?.tooltip?.wrapper
  const box = useRef<HTMLDivElement>(null)
  // A layout effect, so that the shift is made before the browser paints and the box does not
  // jump.
  useLayoutEffect(() => {
    if (event.hover) moveIntoView(box.current)
  }, [event.hover])

  return (
    <ClickOutside
      role="tooltip"
      elRef={box}
      position="absolute"
      zIndex={1}
      boxSizing="border-box"
      width="max-content"
      minWidth={120}
      maxWidth={280}
      maxHeight={210}
      overflow="auto"
      p={xs}
      bg={palette.common.white}
      borderRadius={theme.shape.borderRadius}
      boxShadow={theme.shadows[4]}
      fontSize={typography.fontSizeSmall}
      // One that follows the pointer must not come between it and the block.
      pointerEvents={event.hover ? 'auto' : 'none'}
      {...wrapper}
      style={unlessStyled(place, wrapper)}
      onClickOutside={() => event.hover && onClose()}
      // A press here is not one on the slot underneath.
      onMouseDown={(press) => press.stopPropagation()}
      onTouchStart={(press) => press.stopPropagation()}
    >
      <Div
        mb={xxs}
        pb={xxs}
        borderBottom={`1px solid ${palette.divider}`}
        fontWeight={typography.fontWeightBold}
      >
        {event.tooltipMessage}
      </Div>
      {event.tooltipContent}
    </ClickOutside>
  )
}

/** The hours scroll, and would cut off a pinned tooltip near their edge. */
function moveIntoView(tooltip: HTMLElement | null) {
  const hours = tooltip?.closest('.week-calendar_grid-column')?.parentElement
  if (!tooltip || !hours) return
  // An earlier shift has to go first, or it would be part of the measured position.
  tooltip.style.translate = ''
  const [own, room] = [tooltip.getBoundingClientRect(), hours.getBoundingClientRect()]
  // `clientWidth` leaves out a scroll bar. In a room from 0 to 300, a box from 250 to 370 moves by
  // -70. One from 50 to 450 is too wide and moves by -50, as the outer `Math.max` favours the left
  // edge.
  const x = Math.max(Math.min(room.left + hours.clientWidth - own.right, 0), room.left - own.left)
  const y = Math.max(Math.min(room.top + hours.clientHeight - own.bottom, 0), room.top - own.top)
  tooltip.style.translate = `${x}px ${y}px`
}
