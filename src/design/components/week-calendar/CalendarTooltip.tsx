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
  return (
    <ClickOutside
      role="tooltip"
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
