import { useScreenSize } from '@/design/foundation/layout/useScreenSize'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { bodyText } from '@/design/foundation/theme/bodyText'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { breakpointWidths, spacingPx } from '@/design/foundation/theme/theme'

/** The white card of a page that stands in `EmbeddedPageFrame`. */
export const FrameCard = styled(Div).attrs(({ theme }) => ({
  ...bodyText(theme),
  boxSizing: 'border-box',
  width: [342, 342, 460],
  maxWidth: `calc(100vw - ${theme.spacing.md}px)`,
  p: [spacingPx(theme).md, spacingPx(theme).md, spacingPx(theme).xlg],
  color: theme.palette.text.primary,
  bg: theme.palette.common.white,
  borderRadius: theme.shape.borderRadius,
  boxShadow: '0 8px 32px rgba(76, 2, 9, 0.35)',
}))``

/** Whether the card has its narrow width. */
export function useIsNarrowCard() {
  return useScreenSize(breakpointWidths(useTheme())).screenIsAtMost('sm')
}
