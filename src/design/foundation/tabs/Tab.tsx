/*
 * Draws one tab as a link with the tab role, around an icon and a label or around whatever
 * `onRender` returns. It keeps no state: `Tabs` clones it with the value, the active mark and the
 * callback, and a click only reports the value through that callback. The link's styles read the
 * disabled and active states from its aria attributes, so what is announced and what is seen
 * cannot differ.
 */
import type { ComponentProps, MouseEvent, ReactNode } from 'react'
import { Icon, type IconProps } from '../icons/Icon'
import { focusRing } from '../keyboard/focusRing'
import { keyboardClick } from '../keyboard/keyboardClick'
import { A, Div, type DivProps, Span } from '../styling/primitives'
import { styled } from '../styling/styled'
import type { PartStyles } from '../styling/styleProps'
import { useTheme } from '../theme/ThemeProvider'
import { spacingPx } from '../theme/theme'

export interface TabProps<Value> {
  /** The label. */
  tab?: ReactNode
  value?: Value
  icon?: IconProps['glyph']
  disabled?: boolean
  /** Replaces icon and label. */
  onRender?: () => ReactNode
  props?: { root?: DivProps; a?: ComponentProps<typeof A>; icon?: IconProps }
  /** The `bg` of `iconContainer` colours the icon. */
  styles?: PartStyles<'root' | 'a' | 'iconContainer'>
  /** Given by `Tabs`. */
  isActive?: boolean
  /** Given by `Tabs`. */
  onChange?: (value?: Value) => void
}

export function Tab<Value>({
  tab,
  value,
  icon,
  disabled = false,
  onRender,
  props = {},
  styles = {},
  isActive = false,
  onChange,
}: TabProps<Value>) {
  const theme = useTheme()
  const { palette, shape, typography } = theme
  // `bg` is split off before the rest is spread onto the container, so it colours the icon and
  // paints nothing behind it.
  const { bg: iconColor, ...iconContainer } = styles.iconContainer ?? {}

  function choose(event: MouseEvent) {
    // The tab is a link, which would otherwise navigate if `props.a` gave it an address.
    event.preventDefault()
    onChange?.(value)
  }

  const content = (
    <>
      {icon && (
        <Div
          display="flex"
          position="relative"
          color={iconColor ?? (isActive ? palette.primary.main : palette.text.secondary)}
          mr={tab ? spacingPx(theme).xs : 0}
          {...iconContainer}
        >
          <Icon size={32} glyph={icon} {...props.icon} />
        </Div>
      )}
      <Span letterSpacing={typography.button.letterSpacing}>{tab}</Span>
    </>
  )

  // The order of the spreads decides what a caller may change: `props.a` can replace the role and
  // the key handling, but not the aria states or the click handler, which come after it.
  return (
    <Div
      position="relative"
      display="flex"
      alignItems="center"
      height={shape.tabsHeight}
      whiteSpace="nowrap"
      {...props.root}
      {...styles.root}
    >
      <TabLink
        role="tab"
        {...keyboardClick}
        {...props.a}
        aria-selected={isActive}
        aria-disabled={disabled}
        onClick={disabled ? undefined : choose}
        {...styles.a}
      >
        {onRender ? onRender() : content}
      </TabLink>
    </Div>
  )
}

/**
 * The underline of the active tab has no colour of its own and so takes the text colour. A tab
 * that is both active and disabled gets only the disabled look, as the other rules ask for
 * `aria-disabled='false'`.
 */
const TabLink = styled(A).attrs(({ theme }) => ({
  ...theme.typography.button,
  position: 'relative',
  display: 'flex',
  alignItems: 'center',
  px: spacingPx(theme).md,
  height: theme.shape.tabsHeight,
  color: theme.palette.text.secondary,
  userSelect: 'none',
  textDecoration: 'none',
}))`
  cursor: pointer;
  transition: color 0.2s, filter 0.2s, box-shadow 0.2s;

  &:focus-visible {
    ${focusRing(-4)}
  }
  &[aria-disabled='true'] {
    color: ${({ theme }) => theme.palette.text.disabled};
    cursor: not-allowed;
  }
  &[aria-disabled='false']:hover {
    filter: brightness(0.7);
  }
  &[aria-disabled='false'][aria-selected='true'] {
    color: ${({ theme }) => theme.palette.text.primary};
    box-shadow: inset 0 -2px;
  }
`
