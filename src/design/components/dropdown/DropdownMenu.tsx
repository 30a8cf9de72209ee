import {
  type ComponentProps,
  type CSSProperties,
  cloneElement,
  type MouseEvent,
  type ReactElement,
  type ReactNode,
} from 'react'
import { ClickOutside } from '../../foundation/layout/ClickOutside'
import { ButtonElement } from '../../foundation/styling/primitives'
import type { StyleProps } from '../../foundation/styling/styleProps'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { PopoverList } from '../page/PopoverList'
import { usePopup } from './usePopup'

export interface DropdownMenuProps {
  /** The trigger; it must hand `ref` to its element. */
  button?: ReactElement<ComponentProps<'button'>>
  children?: ReactNode
  wrapperStyle?: CSSProperties
  closeOnSelect?: boolean
}

/** A menu under its trigger. Unlike with `Dropdown`, the click that closes it reaches the page. */
export function DropdownMenu(props: DropdownMenuProps) {
  return (
    <AnchoredMenu
      {...props}
      outsideTestId="dropdown-clickOutside"
      listProps={{ testId: 'dropDown-menu-div', minWidth: 180 }}
    />
  )
}

export function DotsDropdownMenu(props: DropdownMenuProps) {
  return <AnchoredMenu {...props} outsideTestId="dropdown-menu-clickOutside" />
}

interface AnchoredMenuProps extends DropdownMenuProps {
  outsideTestId: string
  listProps?: StyleProps & { testId: string }
}

function AnchoredMenu({ button = dots, children, ...props }: AnchoredMenuProps) {
  const { zIndex } = useTheme()
  const menu = usePopup({ overlap: 5 })
  return (
    <>
      {cloneElement(button, {
        ref: menu.setAnchor,
        'aria-expanded': menu.isOpen,
        onClick(event: MouseEvent<HTMLButtonElement>) {
          event.preventDefault()
          menu.open()
          button.props.onClick?.(event)
        },
      })}
      <ClickOutside testId={props.outsideTestId} onClickOutside={menu.close}>
        {/* Hidden, not removed: check boxes among the entries keep their marks. */}
        <PopoverList
          elRef={menu.setPopup}
          isVisible={menu.isOpen}
          zIndex={zIndex.selectInput}
          style={{ ...menu.position, ...props.wrapperStyle }}
          onClick={props.closeOnSelect ? menu.close : undefined}
          {...props.listProps}
        >
          {children}
        </PopoverList>
      </ClickOutside>
    </>
  )
}

const dots = (
  <ButtonElement
    type="button"
    className="dots"
    border="none"
    bg="transparent"
    color="inherit"
    cursor="pointer"
  >
    ...
  </ButtonElement>
)
