/*
 * Draws a button, or a link in its place, with optional icon, front component, text and tooltip.
 * `Button` gathers the props that only affect appearance into one `$look` object, from which
 * `ButtonBox` derives size, colours and state rules; the remaining props go on to the element.
 * With a tooltip the finished button is wrapped once more, and the wrapper takes over what a
 * disabled button cannot do itself.
 */
import type { ComponentProps, MouseEvent, ReactNode } from 'react'
import { css, type Interpolation } from 'styled-components'
import { Tooltip, type TooltipProps } from '../feedback/Tooltip'
import { Icon, type IconProps } from '../icons/Icon'
import { focusRing } from '../keyboard/focusRing'
import { ButtonElement, Span } from '../styling/primitives'
import { styled } from '../styling/styled'
import type { PartStyles } from '../styling/styleProps'
import { useTheme } from '../theme/ThemeProvider'
import { spacingPx, type Theme } from '../theme/theme'
import { createTransition } from '../theme/transitions'
import { type ButtonVariant, buttonColors } from './buttonColors'

interface Look {
  variant?: ButtonVariant
  /** Wins over `large`. */
  small?: boolean
  large?: boolean
  block?: boolean
  shape?: 'default' | 'circle'
  /** Shows the hover colours at rest. */
  active?: boolean
  /**
   * Without a value from the caller this follows from an icon with no children. It drops the text
   * box, evens out the padding and asks for an `aria-label`.
   */
  iconOnly?: boolean
  disabled?: boolean
  /**
   * Placed after the variant's hover colours, so these win. They also apply at rest while `active`
   * is set.
   */
  getHoverStyles?: () => Interpolation<object>
  /**
   * Has no effect on a disabled button, which gets no pressed rules.
   */
  getActiveStyles?: () => Interpolation<object>
}

export interface ButtonProps extends Look, ComponentProps<typeof ButtonElement> {
  iconProps?: IconProps
  /** Drawn after the icon and before the text, in a box of an icon's size. */
  frontComponent?: ReactNode
  textCenter?: boolean
  /** For a button that is disabled for a moment: a browser takes the focus from a disabled one. */
  keepsFocus?: boolean
  toolTip?: TooltipProps
  /**
   * Spread last on their elements, so they win over the props and defaults set there.
   */
  styles?: PartStyles<'root' | 'text'>
  /** The target, where `as` is a router link. */
  to?: string
}

/**
 * A child of `0` is falsy but still text, so it is excluded from the icon-only default.
 */
export function Button({
  children,
  iconProps,
  iconOnly = Boolean(iconProps) && !children && children !== 0,
  frontComponent,
  textCenter,
  keepsFocus,
  toolTip,
  styles,
  // A link that stands in for the button would write these to the page.
  variant = 'default',
  small,
  large,
  block,
  shape,
  active,
  getHoverStyles,
  getActiveStyles,
  ...props
}: ButtonProps) {
  const theme = useTheme()
  const { disabled } = props
  // Holds the caller's `disabled`, so a button that keeps its focus still looks disabled although
  // its element is not.
  const look = { variant, small, large, block, shape, active, iconOnly, disabled }
  // The order of the spreads matters: the caller's `aria-label` replaces the derived one, while
  // `BARRED` comes after the props to replace their `disabled` and `onClick`.
  const button = (
    <ButtonBox
      $look={{ ...look, getHoverStyles, getActiveStyles }}
      aria-label={iconOnly ? firstText(children, toolTip?.message) : undefined}
      // A disabled button would swallow the pointer events that open its tooltip.
      pointerEvents={toolTip && disabled && 'none'}
      {...props}
      {...(keepsFocus && disabled && BARRED)}
      {...styles?.root}
    >
      {iconProps && <Icon weight="400" {...iconProps} />}
      {frontComponent && (
        <Span display="block" flex="none" width={24} height={24} my="auto">
          {frontComponent}
        </Span>
      )}
      {!iconOnly && (
        <Span
          display="flex"
          alignItems="center"
          ml={Boolean(iconProps || frontComponent) && spacingPx(theme).xxs}
          {...(textCenter && { width: '100%', justifyContent: 'center' })}
          {...styles?.text}
        >
          {children}
        </Span>
      )}
    </ButtonBox>
  )
  // Below, a tooltip without a message is switched off unless the caller decides otherwise. The
  // wrapper shows the `not-allowed` cursor, because a button without pointer events cannot show
  // its own.
  if (!toolTip) return button

  return (
    <Tooltip
      {...toolTip}
      disableToolTip={toolTip.disableToolTip ?? !toolTip.message}
      styles={{
        ...toolTip.styles,
        root: { width: '100%', ...toolTip.styles?.root },
        div: { cursor: disabled && 'not-allowed', ...toolTip.styles?.div },
      }}
    >
      {button}
    </Tooltip>
  )
}

/**
 * Keeps the element focusable while telling assistive technology that it is disabled.
 */
const BARRED = {
  disabled: false,
  'aria-disabled': true,
  // Takes the place of the caller's handler, which therefore does not run. Preventing the default
  // also keeps a router link from navigating.
  onClick: (event: MouseEvent) => event.preventDefault(),
}

/**
 * Skips elements and other children that are not strings: no children and the message 'Refresh'
 * give 'Refresh'. If nothing fits, the result is undefined and no label is set.
 */
function firstText(...candidates: unknown[]) {
  return candidates.find((candidate) => typeof candidate === 'string')
}

/**
 * Paddings are names of theme spacing steps. An undefined font size leaves the one from the
 * theme's button typography.
 */
const SIZES = {
  small: { fontPixels: 13, vertical: 'xs', horizontal: 'sm' },
  default: { fontPixels: undefined, vertical: 'sm', horizontal: 'md' },
  large: { fontPixels: 15, vertical: 'md', horizontal: 'lg' },
} as const

/**
 * Icon-only buttons use the horizontal step on all sides, so a small one gets `sm` all round
 * instead of `xs` and `sm`.
 */
function sizeOf({ small, large, iconOnly }: Look, theme: Theme) {
  const { fontPixels, vertical, horizontal } = SIZES[small ? 'small' : large ? 'large' : 'default']
  const steps = spacingPx(theme)
  return {
    ...(fontPixels && { fontSize: theme.typography.pxToRem(fontPixels) }),
    padding: iconOnly ? steps[horizontal] : `${steps[vertical]} ${steps[horizontal]}`,
  }
}

/**
 * `:active` follows `:hover` because a pressed button is usually hovered too, and of two equally
 * specific rules the later one wins.
 */
function stateRules({ $look, theme }: { $look: Look; theme: Theme }) {
  const colors = buttonColors($look.variant ?? 'default', theme.palette)
  const hover = css`
    ${colors.hover}
    ${$look.getHoverStyles?.()}
  `
  const focus = css`
    &:focus-visible {
      ${focusRing(1, colors.focusRing)}
    }
  `
  // The disabled colours come after the hover colours, so they win where both set a property.
  // Hover and pressed rules are left out, but the focus ring stays for a button that keeps its
  // focus.
  if ($look.disabled) return [$look.active && hover, colors.disabled, focus]
  return css`
    ${$look.active && hover}
    &:hover {
      ${hover}
    }
    &:active {
      ${colors.pressed}
      ${$look.getActiveStyles?.()}
    }
    ${focus}
  `
}

/**
 * `sizeOf` is spread after the typography so that its font size wins. The explicit type keeps a
 * button in a form from submitting it; with `as` there is none, since a link has no use for it.
 */
const ButtonBox = styled(ButtonElement).attrs<{ $look: Look }>(({ $look, as, theme }) => ({
  type: as ? undefined : 'button',
  ...theme.typography.button,
  ...sizeOf($look, theme),
  position: 'relative',
  display: $look.block ? 'flex' : 'inline-flex',
  width: $look.block && '100%',
  alignItems: 'center',
  justifyContent: 'center',
  boxSizing: 'border-box',
  border: 'none',
  borderRadius: $look.shape === 'circle' ? '50%' : 2,
  outline: 'none',
  overflow: 'hidden',
  whiteSpace: 'nowrap',
  textDecoration: 'none',
  backgroundColor: 'transparent',
  cursor: $look.disabled ? 'not-allowed' : 'pointer',
  transition: createTransition(['color', 'background-color'], { duration: 'shorter' }),
  ...buttonColors($look.variant ?? 'default', theme.palette).rest,
}))`
  user-select: none;
  ${stateRules}
`
