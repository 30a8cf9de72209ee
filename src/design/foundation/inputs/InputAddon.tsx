/*
 * An addon is a box placed absolutely at one side of a field, its top worked out from the field's
 * height.
 */
import { Div, type DivProps } from '../styling/primitives'
import type { PartStyles } from '../styling/styleProps'
import { useTheme } from '../theme/ThemeProvider'
import { spacingPx } from '../theme/theme'
import { type FieldSize, fieldHeight } from './fieldLook'

export type InputAddonProps = Omit<DivProps, 'size' | 'position'> & {
  size?: FieldSize
  position?: 'start' | 'end'
  isPointerEventsDisabled?: boolean
  styles?: PartStyles
}

export function InputAddon({
  size,
  position,
  isPointerEventsDisabled,
  styles,
  ...props
}: InputAddonProps) {
  const theme = useTheme()
  const { xs } = spacingPx(theme)
  // A height of 40 would put the top at 40 / 4 - 1 = 9px. Without a `position` neither side is
  // set. Later spreads win, so plain props override `styles.root`.
  return (
    <Div
      position="absolute"
      top={`${fieldHeight(theme, size) / 4 - 1}px`}
      left={position === 'start' && xs}
      right={position === 'end' && xs}
      lineHeight={0}
      pointerEvents={isPointerEventsDisabled && 'none'}
      {...styles?.root}
      {...props}
    />
  )
}
