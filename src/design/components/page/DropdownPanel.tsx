import { Div } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import { spacingPx } from '../../foundation/theme/theme'

interface Placement {
  /** Covers the whole window. */
  isMobile?: boolean
  alignRight?: boolean
  autoWidth?: boolean
}

const OVER_THE_WINDOW = {
  position: 'fixed',
  inset: 0,
  flexDirection: 'column',
  overflow: 'auto',
}

/** The panel under an input, which must be its positioned parent. */
export const DropdownPanel = styled(Div).attrs<Placement>(
  ({ theme, isMobile, alignRight, autoWidth }) => ({
    display: 'flex',
    boxSizing: 'border-box',
    zIndex: 101,
    width: autoWidth ? 'auto' : '100%',
    padding: spacingPx(theme).md,
    bg: theme.palette.common.white,
    ...(isMobile
      ? OVER_THE_WINDOW
      : {
          position: 'absolute',
          top: `${theme.shape.inputHeight - 1}px`,
          [alignRight ? 'right' : 'left']: 0,
          border: `1px solid ${theme.palette.divider}`,
          boxShadow: 3,
        }),
  }),
)``

export const DropdownPanelLabel = styled(Div).attrs(({ theme }) => ({
  flex: 'none',
  width: 80,
  mr: spacingPx(theme).md,
  fontSize: theme.typography.pxToRem(11),
  color: theme.palette.text.secondary,
}))``
