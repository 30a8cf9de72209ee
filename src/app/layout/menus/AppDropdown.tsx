import { type ComponentProps, type KeyboardEvent, type MouseEvent, useRef } from 'react'
import { usePopup } from '@/design/components/dropdown/usePopup'
import {
  HeaderMenuItem,
  type HeaderMenuItemProps,
} from '@/design/foundation/buttons/HeaderMenuItem'
import { Badge } from '@/design/foundation/feedback/Badge'
import { useClickOutside } from '@/design/foundation/hooks/useClickOutside'
import { Icon } from '@/design/foundation/icons/Icon'
import { type FocusMove, focusAmong } from '@/design/foundation/keyboard/focusAmong'
import { ButtonElement, Div, Li, Ul } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { darken } from '@/design/foundation/theme/colors'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'

export interface AppDropdownProps extends HeaderMenuItemProps {
  /** A glyph, drawn as a warning over the button's corner. */
  badgeIcon?: string
  menuTestId?: string
}

const FOCUS_MOVES: Partial<Record<string, FocusMove>> = {
  ArrowDown: 'next',
  ArrowUp: 'previous',
  Home: 'first',
  End: 'last',
}

/** An item of the upper bar that opens a menu of `AppDropdownItem`s. */
export function AppDropdown({
  children,
  badgeText,
  badgeIcon,
  menuTestId,
  ...button
}: AppDropdownProps) {
  const theme = useTheme()
  const menu = usePopup({})
  const root = useRef<HTMLDivElement>(null)
  useClickOutside(root, menu.close)

  function moveFocus(event: KeyboardEvent) {
    const move = FOCUS_MOVES[event.key]
    if (!move || !menu.isOpen) return
    event.preventDefault()
    focusAmong(event.target as Element, 'AppDropdown', 'AppDropdownItem', move)
  }

  function closeAfterChoice({ target }: MouseEvent) {
    if (!(target as Element).closest('button')) return
    menu.close()
    // The chosen entry is about to be hidden; a dialog returns the focus to where it found it.
    menu.anchor?.querySelector('button')?.focus()
  }

  return (
    <Div
      elRef={root}
      data-component="AppDropdown"
      position="relative"
      flex="none"
      onKeyDown={moveFocus}
      onBlur={({ relatedTarget, currentTarget }) => {
        if (relatedTarget && !currentTarget.contains(relatedTarget)) menu.close()
      }}
    >
      <HeaderMenuItem
        as="button"
        aria-haspopup="menu"
        aria-expanded={menu.isOpen}
        active={menu.isOpen}
        aria-current={false}
        onClick={menu.toggle}
        props={{ root: { testId: 'appDropdown-headerNavItem', elRef: menu.setAnchor } }}
        {...button}
      />
      {badgeText && (
        <Corner top="10px" right="10px">
          <Badge text={badgeText} size="sm" isRound />
        </Corner>
      )}
      {badgeIcon && (
        <Corner testId="appDropdown-badgeIcon" top="6px" right="6px">
          <Icon glyph={badgeIcon} size={18} color={theme.palette.warning.main} />
        </Corner>
      )}
      <Popup elRef={menu.setPopup} style={menu.position} display={menu.isOpen ? 'flex' : 'none'}>
        <Ul
          role="menu"
          testId={menuTestId}
          m={0}
          px={0}
          py={spacingPx(theme).xs}
          onClick={closeAfterChoice}
        >
          {children}
        </Ul>
      </Popup>
    </Div>
  )
}

export function AppDropdownItem(props: ComponentProps<typeof ButtonElement>) {
  // The arrow keys would stop at a member that cannot take the focus.
  const member = props.disabled ? undefined : 'AppDropdownItem'
  return (
    <Li role="none" display="block">
      <Entry type="button" role="menuitem" data-component={member} {...props} />
    </Li>
  )
}

/** A line of the menu that cannot be chosen. */
export const AppDropdownLabel = styled(Li).attrs(({ theme }) => ({
  ...theme.typography.button,
  role: 'none',
  display: 'block',
  py: spacingPx(theme).xs,
  pl: INDENT,
  pr: spacingPx(theme).xlg,
  fontWeight: theme.typography.fontWeightBold,
}))``

export const AppDropdownDivider = styled(Li).attrs(({ theme }) => ({
  role: 'separator',
  display: 'block',
  mx: '5%',
  my: spacingPx(theme).xxs,
  borderBottom: `1px solid ${darken(theme.palette.black[60], 0.3)}`,
}))``

const INDENT = '40px'

const Corner = styled(Div)`
  position: absolute;
  display: flex;
  pointer-events: none;
`

const Popup = styled(Div).attrs(({ theme: { palette, shape } }) => ({
  flexDirection: 'column',
  zIndex: 999,
  width: 'max-content',
  maxWidth: '100vw',
  bg: palette.black[80],
  borderRadius: `0 0 ${shape.borderRadius}px ${shape.borderRadius}px`,
  boxShadow: '0 4px 10px rgb(0 0 0 / 30%)',
}))``

const Entry = styled(ButtonElement).attrs(({ theme }) => ({
  ...theme.typography.button,
  position: 'relative',
  display: 'block',
  width: '100%',
  minHeight: 36,
  py: spacingPx(theme).xxs,
  pl: INDENT,
  pr: spacingPx(theme).xlg,
  fontSize: '13px',
  textAlign: 'left',
  color: theme.palette.black[20],
  bg: 'transparent',
  border: 'none',
  outline: 'none',
  cursor: 'pointer',
}))`
  &:enabled:is(:hover, :focus, :active) {
    color: ${({ theme }) => theme.palette.common.white};
    background: ${({ theme }) => darken(theme.palette.black[80], 0.3)};
  }
  &:focus-visible {
    box-shadow: inset 2px 0;
  }
  &:disabled {
    opacity: 0.5;
    cursor: not-allowed;
  }
`
