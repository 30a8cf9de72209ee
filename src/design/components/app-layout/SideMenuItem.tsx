/*
 * Draws one tile of a menu as a list item holding a tooltip, a link and, inside the link, a tile
 * button rendered as a span, so that no button is nested in the link. The list item sets colour
 * and cursor, and the link inherits both. A click goes through `choose`, which stops it when the
 * item is disabled and otherwise calls the caller's handler and then the menu's toggle. The menu's
 * open state decides whether the link can be reached with the Tab key.
 */
import type { ComponentProps, MouseEvent } from 'react'
import { TileButton } from '../../foundation/buttons/TileButton'
import { Tooltip } from '../../foundation/feedback/Tooltip'
import type { IconProps } from '../../foundation/icons/Icon'
import { focusRing } from '../../foundation/keyboard/focusRing'
import { keyboardClick } from '../../foundation/keyboard/keyboardClick'
import { useIsSmallScreen } from '../../foundation/layout/useScreenSize'
import { A, Li } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import type { PartStyles } from '../../foundation/styling/styleProps'
import { darken } from '../../foundation/theme/colors'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'

type LinkProps = ComponentProps<typeof A>

/** What is not named here goes to the link. */
export interface SideMenuItemProps extends LinkProps {
  title?: string
  icon?: IconProps
  /** The target, for a router link given as `as`. */
  to?: string
  /** The item stands for the current page. */
  active?: boolean
  /**
   * Stops the click, fades the tile and drops `as`, but the link keeps its place in the tab order
   * while the menu is open.
   */
  disabled?: boolean
  showBanner?: boolean
  bannerText?: string
  /**
   * An empty text turns the tooltip off.
   */
  toolTipMessage?: string
  /**
   * Spread after the built-in attributes, so a key given here replaces them: an `onClick` in `a`
   * takes the place of `choose`, along with its disabled check and the menu's toggle.
   */
  props?: { root?: ComponentProps<typeof Li>; a?: LinkProps }
  /**
   * Only `root` is read, and it wins over `props.root` for the same key.
   */
  styles?: PartStyles
  /** Given by the menu. */
  isSidebarMenuOpen?: boolean
  /** Given by the menu. */
  toggleSidebarMenu?: (event: MouseEvent) => void
}

// The bubble is kept narrow, or the menu's edge would cut it beside the outer tiles.
const TOOLTIP_STYLES = {
  root: { display: 'block', size: '100%' },
  div: { size: '100%' },
  bubble: { maxWidth: 128 },
}

export function SideMenuItem({
  title = 'Title',
  icon,
  as,
  active = false,
  disabled = false,
  onClick,
  showBanner,
  bannerText,
  toolTipMessage = '',
  props,
  styles,
  isSidebarMenuOpen,
  toggleSidebarMenu,
  ...linkProps
}: SideMenuItemProps) {
  const theme = useTheme()
  const { palette, shadows } = theme
  const { xxs, xs } = spacingPx(theme)
  // Decides the icon size, 32 or 48, which also overrides a size given in `icon`.
  const isSmall = useIsSmallScreen()

  function choose(event: MouseEvent<HTMLAnchorElement>) {
    // Preventing the default keeps the browser from following the link, and the early return keeps
    // both callbacks from running.
    if (disabled) return event.preventDefault()
    onClick?.(event)
    toggleSidebarMenu?.(event)
  }

  return (
    <Entry
      color={active ? palette.common.white : palette.black[20]}
      cursor={disabled ? 'not-allowed' : 'pointer'}
      {...props?.root}
      {...styles?.root}
    >
      <Tooltip
        placement="bottom"
        message={toolTipMessage}
        disableToolTip={!toolTipMessage}
        styles={TOOLTIP_STYLES}
      >
        <Link
          {...linkProps}
          // Drawn plainly when disabled: a router link could still be opened in a new tab.
          as={disabled ? undefined : as}
          role="link"
          aria-current={active ? 'page' : undefined}
          aria-disabled={disabled}
          tabIndex={isSidebarMenuOpen ? 0 : -1}
          onClick={choose}
          onKeyDown={keyboardClick.onKeyDown}
          {...props?.a}
        >
          <TileButton
            as="span"
            title={title}
            icon={icon && { styles: { root: { mb: xs } }, ...icon, size: isSmall ? 32 : 48 }}
            isDisabled={disabled}
            showBanner={showBanner}
            bannerText={bannerText}
            styles={{
              title: { lineHeight: 1.2, flex: 'none' },
              root: {
                padding: xxs,
                bg: palette.black[80],
                borderColor: active ? palette.black[60] : darken(palette.black[60], 0.2),
                hoverBorderColor: palette.black[60],
                hoverBoxShadow: shadows[4],
                opacity: disabled ? 0.2 : 1,
              },
            }}
          />
        </Link>
      </Tooltip>
    </Entry>
  )
}

const Entry = styled(Li).attrs(({ theme }) => {
  // Used for the right and the bottom margin alike, so tiles stand equally far apart in both
  // directions.
  const gap = [spacingPx(theme).sm, spacingPx(theme).xlg]
  return {
    position: 'relative',
    display: 'inline-block',
    height: [90, 100, 100, 110],
    width: [100, 110, 110, 120],
    mr: gap,
    mb: gap,
    bg: theme.palette.black[80],
  }
})``

/**
 * Fills the whole entry, so the tile's full area can be clicked. React writes `aria-disabled` out
 * as "false" too, which is what the hover rule matches.
 */
const Link = styled(A)`
  position: relative;
  display: block;
  width: 100%;
  height: 100%;
  color: inherit;
  cursor: inherit;
  text-decoration: none;
  transition: color 0.2s;

  &[aria-disabled='false']:hover {
    color: ${({ theme }) => theme.palette.common.white};
  }
  &:focus-visible {
    ${({ theme }) => focusRing(1, theme.palette.common.white)}
  }
`
