import type { Placement } from '@floating-ui/react-dom'
import { type ReactNode, type Ref, useEffect, useImperativeHandle } from 'react'
import { createPortal } from 'react-dom'
import { Button, type ButtonProps } from '../../foundation/buttons/Button'
import { ICON } from '../../foundation/icons/glyphs'
import { Icon, type IconProps } from '../../foundation/icons/Icon'
import { ClickOutside } from '../../foundation/layout/ClickOutside'
import { MenuDivider, MenuItem } from '../../foundation/layout/MenuItem'
import { Div, Span } from '../../foundation/styling/primitives'
import type { PartStyles } from '../../foundation/styling/styleProps'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'
import { usePopup } from './usePopup'

export interface DropdownHandle {
  openDropdown: () => void
  closeDropdown: () => void
  toggleDropdown: () => void
}

export interface DropdownTrigger extends DropdownHandle {
  isDropdownOpened: boolean
  /** For the element that the menu is placed against. */
  ref: (element: HTMLElement | null) => void
}

export interface DropdownProps {
  label?: string
  icon?: IconProps
  iconOnly?: boolean
  showCaret?: boolean
  placement?: Placement
  isDisabled?: boolean
  testIds?: { button?: string; contentContainer?: string }
  buttonProps?: ButtonProps
  renderButton?: (trigger: DropdownTrigger) => ReactNode
  renderList?: (menu: Pick<DropdownHandle, 'closeDropdown'>) => ReactNode
  children?: ReactNode
  openByDefault?: boolean
  onIsOpenChange?: (isOpen: boolean) => void
  portalContainer?: Element | null
  /** Replaces the closing on an outside click; the click is swallowed all the same. */
  onClickOutside?: (closeDropdown: () => void, event: Event) => void
  styles?: PartStyles<'root' | 'menu'> & {
    active?: PartStyles
    button?: PartStyles<'root' | 'text'>
    label?: PartStyles<'root' | 'text'>
  }
  ref?: Ref<DropdownHandle>
}

/** A button with a floating menu. While it is open, a click elsewhere does nothing but close it. */
export function Dropdown(props: DropdownProps) {
  const { placement, openByDefault, onIsOpenChange, portalContainer, renderButton, styles } = props
  const { palette, shape, zIndex } = useTheme()
  const menu = usePopup({ placement, openByDefault })
  const { isOpen, anchor, popup, close: closeDropdown } = menu
  const handle = { openDropdown: menu.open, closeDropdown, toggleDropdown: menu.toggle }
  const trigger = { ...handle, isDropdownOpened: isOpen, ref: menu.setAnchor }
  useImperativeHandle(props.ref, () => handle)

  useEffect(() => {
    onIsOpenChange?.(isOpen)
  }, [isOpen, onIsOpenChange])

  // Selects open, and fields take the focus, on the press that comes before the click.
  useEffect(() => {
    if (!popup) return
    function swallowOutside(event: Event) {
      if (!event.composedPath().some((node) => node === popup || node === anchor)) swallow(event)
    }
    document.addEventListener('mousedown', swallowOutside, true)
    return () => document.removeEventListener('mousedown', swallowOutside, true)
  }, [anchor, popup])

  // A menu drawn elsewhere in the page does not follow its button in the tab order.
  const takesFocus = Boolean(portalContainer) && !renderButton
  useEffect(() => {
    if (takesFocus) popup?.focus({ preventScroll: true })
  }, [takesFocus, popup])

  const content = isOpen && (
    <ClickOutside
      position="relative"
      {...(styles?.active?.root ?? styles?.root)}
      onClickOutside={(event) => {
        swallow(event)
        if (props.onClickOutside) props.onClickOutside(closeDropdown, event)
        else closeDropdown()
      }}
    >
      <Div
        testId={props.testIds?.contentContainer ?? 'dropdownContent'}
        elRef={menu.setPopup}
        style={menu.position}
        tabIndex={-1}
        zIndex={zIndex.selectInput}
        whiteSpace="nowrap"
        outline="none"
        bg={palette.common.white}
        color={palette.text.primary}
        boxShadow={10}
        borderRadius={shape.borderRadius}
        cursor="pointer"
        {...styles?.menu}
      >
        {props.renderList ? props.renderList({ closeDropdown }) : props.children}
      </Div>
    </ClickOutside>
  )

  return (
    <>
      {renderButton ? renderButton(trigger) : <DropdownButton dropdown={props} trigger={trigger} />}
      {portalContainer ? createPortal(content, portalContainer) : content}
    </>
  )
}

Dropdown.Item = MenuItem
Dropdown.Divider = MenuDivider

function DropdownButton({
  dropdown,
  trigger,
}: {
  dropdown: DropdownProps
  trigger: DropdownTrigger
}) {
  const { label = 'Open', icon, iconOnly, showCaret, buttonProps, styles } = dropdown
  const { xs } = spacingPx(useTheme())
  return (
    <Button
      testId={dropdown.testIds?.button ?? 'dropdownButton'}
      disabled={dropdown.isDisabled}
      aria-label={iconOnly ? label : undefined}
      aria-expanded={trigger.isDropdownOpened}
      {...buttonProps}
      styles={{
        root: { ...buttonProps?.styles?.root, ...styles?.button?.root },
        text: { width: '100%', ...buttonProps?.styles?.text, ...styles?.button?.text },
      }}
      elRef={trigger.ref}
      onClick={(event) => {
        trigger.toggleDropdown()
        buttonProps?.onClick?.(event)
      }}
    >
      <Span display="flex" alignItems="center" {...styles?.label?.root}>
        {icon && <Icon {...icon} />}
        {!iconOnly && (
          <Span ml={icon && xs} mr={showCaret && xs} {...styles?.label?.text}>
            {label}
          </Span>
        )}
        {showCaret && (
          <Icon
            glyph={ICON.CHEVRON_DOWN}
            rotate={trigger.isDropdownOpened ? 0 : -90}
            styles={{ root: { ml: 'auto' } }}
          />
        )}
      </Span>
    </Button>
  )
}

/** Also the default action, or a link would still be followed and a check box ticked. */
function swallow(event: Event) {
  event.stopPropagation()
  if (event.cancelable) event.preventDefault()
}
