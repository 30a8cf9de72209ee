/*
 * Draws the frame that holds the choices on larger screens and places it in one of two ways.
 * Outside a dialog, plain CSS offsets it from the positioned parent. Inside one, floating-ui
 * measures the box, and its inline styles take over from those offsets.
 */
import { autoUpdate, flip, offset, shift, useFloating } from '@floating-ui/react-dom'
import type { ReactNode, RefObject } from 'react'
import { type FieldSize, fieldHeight } from '../../foundation/inputs/fieldLook'
import { useIsInDialog } from '../../foundation/modal/useIsInDialog'
import { Div } from '../../foundation/styling/primitives'
import type { StyleProps } from '../../foundation/styling/styleProps'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'

interface RangePanelProps {
  box: RefObject<HTMLElement | null>
  label: string
  /**
   * Has to be the box's own size, as the top offset is reckoned from it: a field 40px high puts
   * the panel at 39px, one pixel over the box.
   */
  size?: FieldSize
  alignRight?: boolean
  styles?: StyleProps
  children: ReactNode
}

/** Hangs under the box. In a dialog it is placed in the window instead, wherever it fits. */
export function RangePanel({ box, label, size, alignRight, styles, children }: RangePanelProps) {
  const theme = useTheme()
  const { palette } = theme
  const isInDialog = useIsInDialog(box)
  // Without a reference nothing is measured. With one, the panel overlaps the box by a pixel,
  // flips above it when there is no room below, and through `crossAxis` may slide over the box to
  // stay in view. `autoUpdate` repeats this on scrolling and resizing.
  const { refs, floatingStyles } = useFloating({
    elements: { reference: isInDialog ? box.current : null },
    strategy: 'fixed',
    placement: alignRight ? 'bottom-end' : 'bottom-start',
    middleware: [offset(-1), flip(), shift({ crossAxis: true })],
    whileElementsMounted: autoUpdate,
  })

  return (
    <Div
      testId="filterContainer"
      elRef={refs.setFloating}
      role="dialog"
      aria-label={label}
      // So that a click on its bare ground keeps the focus, and with it Escape, in the picker.
      tabIndex={-1}
      position="absolute"
      top={`${fieldHeight(theme, size) - 1}px`}
      {...(alignRight ? { right: 0 } : { left: 0 })}
      zIndex={101}
      width="max-content"
      p={spacingPx(theme).md}
      bg={palette.common.white}
      border={`1px solid ${palette.grey[60]}`}
      borderTopColor={palette.grey[40]}
      outline="none"
      boxShadow="0 7px 10px -5px rgba(0, 0, 0, 0.3)"
      {...styles}
      style={isInDialog ? floatingStyles : undefined}
    >
      {children}
    </Div>
  )
}
