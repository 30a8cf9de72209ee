/*
 * Draws one entry of a header bar as an outer box with the colours and the click handler, around a
 * link with the icon, the text and the keyboard focus. The flags are gathered into one look, from
 * which heights, paddings and colours are worked out, and the link inherits its colour from the
 * box. An entry without a target acts as a button, and a disabled one stays a link that leads
 * nowhere. If the owner says whether a badge shows, the entry is wrapped in one.
 */
import type { ComponentProps, MouseEvent, MouseEventHandler, ReactNode } from 'react'
import { Badge } from '../feedback/Badge'
import { Icon, type IconProps } from '../icons/Icon'
import { focusRing } from '../keyboard/focusRing'
import { keyboardClick } from '../keyboard/keyboardClick'
import { A, Div, type DivProps } from '../styling/primitives'
import { styled } from '../styling/styled'
import type { PartStyles, StyleProps } from '../styling/styleProps'
import { alpha, darken } from '../theme/colors'
import { useTheme } from '../theme/ThemeProvider'
import { spacingPx, type Theme } from '../theme/theme'
import { createTransition } from '../theme/transitions'

type LinkProps = ComponentProps<typeof A>

interface Look {
  /** An item of a lower bar, which looks like a tab. */
  bottom?: boolean
  /** Stands for the current page. In a lower bar its text is the page's heading. */
  active?: boolean
  isToggle?: boolean
  isToggleActive?: boolean
  isDisabled?: boolean
}

/**
 * Both names are taken out of the link's props because they mean something else here: `bottom` is
 * a flag, and `onClick` is put on the outer box.
 */
export interface HeaderMenuItemProps extends Look, Omit<LinkProps, 'bottom' | 'onClick'> {
  /** The target, where `as` is a router link. */
  to?: string
  /**
   * Null counts as not given and lets `iconProps` draw the icon; `false` draws neither.
   */
  icon?: ReactNode
  iconProps?: IconProps
  iconOnly?: boolean
  onClick?: MouseEventHandler<HTMLElement>
  /**
   * Has three states: left out, there is no badge around the item; `false` has one that is hidden;
   * `true` shows it.
   */
  showBadge?: boolean
  badgeText?: ReactNode
  /**
   * Spread after the built-in values, so what is given here wins, the root's click handler
   * included.
   */
  props?: { root?: DivProps; a?: LinkProps }
  styles?: PartStyles<'root' | 'a'>
}

export function HeaderMenuItem({
  bottom,
  active,
  isToggle,
  isToggleActive,
  isDisabled = false,
  icon,
  iconProps,
  iconOnly = false,
  children,
  onClick,
  showBadge,
  badgeText,
  props,
  styles,
  ...linkProps
}: HeaderMenuItemProps) {
  const theme = useTheme()
  const look = { bottom, active, isToggle, isToggleActive, isDisabled }
  const hasText = !iconOnly && Boolean(children)
  // An anchor without `href` is no link to assistive technology and is skipped by Tab, so with an
  // `onClick` it gets the button role and `keyboardClick`. What `as` names is left to bring its
  // own behaviour.
  const isBareAnchor = !linkProps.as && !linkProps.href && !props?.a?.href

  // An anchor knows no disabled state, so two steps stand in for it: the root drops the owner's
  // handler, and the link cancels its navigation and leaves the tab order. The disabled settings
  // follow the keyboard ones in order to win over them.
  const item = (
    <Root
      $look={look}
      onClick={isDisabled ? undefined : onClick}
      {...props?.root}
      {...styles?.root}
    >
      <Link
        {...linkSize(look, hasText, theme)}
        aria-current={active ? 'page' : undefined}
        aria-disabled={isDisabled || undefined}
        {...(isBareAnchor && onClick && { role: 'button', ...keyboardClick })}
        {...(isDisabled && { onClick: stayOnPage, tabIndex: -1 })}
        {...linkProps}
        {...props?.a}
        {...styles?.a}
      >
        {icon ?? (iconProps && <Icon {...iconProps} />)}
        {hasText && (bottom && active ? <PageName>{children}</PageName> : children)}
      </Link>
    </Root>
  )
  // The wrapper stays while the badge is hidden: a link made anew loses its focus, and a click.
  if (showBadge === undefined) return item

  // It may overlap an icon, but not the last letter of a text.
  const root = {
    pointerEvents: 'none',
    top: hasText ? 0 : spacingPx(theme).xs,
    ...(!showBadge && { display: 'none' }),
  }
  return (
    <Badge text={showBadge && badgeText} isRound iconOnly animationDisabled styles={{ root }}>
      {item}
    </Badge>
  )
}

/**
 * A router link also skips its navigation once the default is prevented, so this serves both kinds
 * of link.
 */
function stayOnPage(event: MouseEvent) {
  event.preventDefault()
}

/**
 * A pair holds the values for narrow and wide windows, so an upper bar is as low as a lower one
 * when the window is narrow.
 */
function barHeight(isLow: boolean | undefined, { shape }: Theme) {
  return isLow ? shape.headerBottomHeight : [shape.headerBottomHeight, shape.headerTopHeight]
}

/**
 * With spacings of 12 and 16, a text has 12px at its sides, or 16px on a wide window, and a lone
 * icon 13px or 18px. A lower bar keeps the narrow value throughout.
 */
function linkSize({ bottom, isToggle }: Look, hasText: boolean, theme: Theme) {
  const { sm, md } = theme.spacing
  const [narrow, wide] = hasText ? [`${sm}px`, `${md}px`] : [`${sm + 1}px`, `${md + 2}px`]
  return {
    px: bottom ? narrow : [narrow, wide],
    height: barHeight(bottom, theme),
    minHeight: barHeight(bottom || isToggle, theme),
  }
}

/**
 * Goes into a style rule as it is, so it needs full CSS names; `rest` goes in as style properties
 * and may use short ones such as `bg`.
 */
type Colors = { color?: string; backgroundColor?: string }

/**
 * The first case that fits wins, so a toggle ignores `bottom` and `active`. A part left out means
 * that the item adds no colour of its own in that state.
 */
function colorsOf(look: Look, { palette }: Theme): { rest?: StyleProps; hover?: Colors } {
  const { text, black, common, primary, divider, tonalOffset } = palette
  const deep = { backgroundColor: darken(black[80], tonalOffset) }
  const unlessDisabled = (hover: Colors) =>
    look.isDisabled ? { backgroundColor: 'transparent' } : hover

  if (look.isToggle && look.isToggleActive) {
    const borderRight = `1px solid ${darken(black[80], 0.1)}`
    return {
      rest: { color: common.white, bg: black[80], borderRight },
      hover: unlessDisabled(deep),
    }
  }
  if (look.isToggle) {
    return {
      rest: { color: text.primary, bg: common.white, borderRight: `1px solid ${divider}` },
      hover: unlessDisabled({ backgroundColor: alpha(text.secondary, 0.1) }),
    }
  }
  // An active item needs no hover colour here: at rest it already wears the one that others get
  // under the pointer.
  if (!look.bottom) return look.active ? { rest: deep } : { hover: unlessDisabled(deep) }
  // The underline is an inset shadow because a border would take up room and move the text.
  if (look.active) {
    return { rest: { color: primary.main, boxShadow: `inset 0 -2px ${text.primary}` } }
  }
  return {
    rest: { color: text.secondary },
    hover: { color: look.isDisabled ? text.secondary : primary.main },
  }
}

/**
 * The `$` keeps the look from reaching the DOM as an attribute.
 */
const Root = styled(Div).attrs<{ $look: Look }>(({ $look, theme }) => ({
  position: 'relative',
  display: 'flex',
  alignItems: 'center',
  alignSelf: 'stretch',
  flexShrink: 0,
  outline: 'none',
  cursor: $look.isDisabled ? 'not-allowed' : 'pointer',
  opacity: $look.isDisabled ? theme.palette.action.disabledOpacity : 1,
  minHeight: barHeight($look.bottom || $look.isToggle, theme),
  transition: createTransition(['color', 'background-color'], { duration: 'shorter' }),
  ...colorsOf($look, theme).rest,
}))`
  &:hover,
  &:active {
    ${({ $look, theme }) => colorsOf($look, theme).hover}
  }
`

/**
 * Without the reset, the browser's margins and larger type for a heading would set the active item
 * apart from its neighbours.
 */
const PageName = styled('h1')`
  margin: 0;
  font: inherit;
`

// The root's background shows through: inheriting it would paint a translucent one twice.
const Link = styled(A).attrs(({ theme }) => ({
  ...theme.typography.button,
  position: 'relative',
  display: 'flex',
  alignItems: 'center',
  margin: 0,
  py: 0,
  color: 'inherit',
  bg: 'transparent',
  textDecoration: 'none',
  userSelect: 'none',
  lineHeight: 'normal',
}))`
  gap: ${({ theme }) => theme.spacing.xs}px;
  cursor: inherit;
  &:where(button) {
    border: none;
  }
  &:focus-visible {
    ${focusRing(-4, 'currentColor')}
  }
`
