/*
 * Draws the rows of a menu and the line between them. Each row is a link element in looks and
 * markup; whether it has a target decides if it also takes on the role and the keyboard handling
 * of a button. Colours, font and spacing come from the theme, and a caller can override them for a
 * single row.
 */
import type { ComponentProps } from 'react'
import { innerFocusRing } from '../keyboard/focusRing'
import { keyboardClick } from '../keyboard/keyboardClick'
import { A, Div } from '../styling/primitives'
import { styled } from '../styling/styled'
import type { PartStyles } from '../styling/styleProps'
import { useTheme } from '../theme/ThemeProvider'
import { spacingPx } from '../theme/theme'

export interface MenuItemProps extends ComponentProps<typeof A> {
  /**
   * Background under the pointer or the keyboard focus, by default the theme's grey 10. While
   * pressed, the row is grey 20 in either case, because that rule comes later.
   */
  hoverBg?: string
  /**
   * Only `root` is read here.
   */
  styles?: PartStyles
  /** The target when the item is drawn `as` a router link. */
  to?: string
}

export function MenuItem({ hoverBg, styles, ...props }: MenuItemProps) {
  // Only `undefined` counts as no target: an empty `href` still makes a link.
  const isLink = props.href !== undefined || props.to !== undefined
  // Later spreads win. A caller's handler therefore replaces one of the same name from
  // `keyboardClick`; the two are not both called.
  return <MenuLink $hoverBg={hoverBg} {...(!isLink && actsAsButton)} {...styles?.root} {...props} />
}

export function MenuDivider({ dividerColor }: { dividerColor?: string }) {
  const { palette } = useTheme()
  return <Div borderTop={`1px solid ${dividerColor ?? palette.divider}`}> </Div>
}

/** A link element without a target is out of the keyboard's reach by itself. */
const actsAsButton = { role: 'button', ...keyboardClick }

const MenuLink = styled(A).attrs<{ $hoverBg?: string }>(({ theme }) => ({
  fontFamily: theme.typography.fontFamily,
  display: 'flex',
  alignItems: 'center',
  height: 40,
  px: spacingPx(theme).lg,
  py: spacingPx(theme).md,
  color: theme.palette.text.primary,
  textDecoration: 'none',
}))`
  box-sizing: border-box;
  cursor: pointer;
  ${innerFocusRing}

  &:hover,
  &:focus-visible {
    background-color: ${({ theme, $hoverBg }) => $hoverBg ?? theme.palette.grey[10]};
  }

  &:active {
    background-color: ${({ theme }) => theme.palette.grey[20]};
  }
`
