import { Div } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import { spacingPx } from '../../foundation/theme/theme'

export const PopoverList = styled(Div).attrs<{ isVisible?: boolean }>(({ theme, isVisible }) => ({
  display: isVisible ? 'flex' : 'none',
  flexDirection: 'column',
  minWidth: 200,
  py: spacingPx(theme).xxs,
  bg: theme.palette.common.white,
  border: `1px solid ${theme.palette.divider}`,
  borderRadius: 2,
  boxShadow: 3,
}))`
  /* It scrolls where it is too long. */
  & > * {
    flex-shrink: 0;
  }
`
