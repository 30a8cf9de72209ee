import {
  type CSSProperties,
  cloneElement,
  type KeyboardEvent,
  type MouseEvent,
  memo,
  type ReactNode,
  type Ref,
  useImperativeHandle,
} from 'react'
import { focusRing } from '../keyboard/focusRing'
import { isClickKey } from '../keyboard/keyboardClick'
import { Div } from '../styling/primitives'
import { styled } from '../styling/styled'
import { SIDEWAYS_PULL } from '../styling/touch'
import { ShadowAsArrow } from './ShadowAsArrow'
import { type ScrollMenuSettings, type StripItem, useScrollMenu } from './useScrollMenu'

export type ScrollMenuHandle = ReturnType<typeof useScrollMenu>['operations']

export interface ScrollMenuProps extends ScrollMenuSettings {
  ref?: Ref<ScrollMenuHandle>
  arrowLeft?: ReactNode
  arrowRight?: ReactNode
  arrowClass?: string
  arrowDisabledClass?: string
  innerWrapperClass?: string
  itemClass?: string
  itemClassActive?: string
  menuWrapperStyle?: CSSProperties
  menuStyle?: CSSProperties
  innerWrapperStyle?: CSSProperties
  itemStyle?: CSSProperties
  /** Off for items that are tabs or links themselves: they then take the focus and the keys. */
  wrapInButtons?: boolean
}

/** A row of items wider than its space, moved by dragging or by its arrows. */
export function ScrollMenu({
  ref,
  arrowLeft,
  arrowRight,
  arrowClass = 'scroll-menu-arrow',
  arrowDisabledClass = 'scroll-menu-arrow--disabled',
  innerWrapperClass = 'menu-wrapper--inner',
  itemClass = 'menu-item-wrapper',
  itemClassActive = 'active',
  menuWrapperStyle,
  menuStyle = { display: 'flex', alignItems: 'center', userSelect: 'none' },
  innerWrapperStyle = {
    textAlign: 'left',
    userSelect: 'none',
    whiteSpace: 'nowrap',
    height: '100%',
  },
  itemStyle,
  wrapInButtons = true,
  ...settings
}: ScrollMenuProps) {
  const menu = useScrollMenu(settings)
  useImperativeHandle(ref, () => menu.operations)
  if (!settings.data?.length) return null

  const drawArrow = (arrow: ReactNode, side: 'left' | 'right', isDisabled: boolean) =>
    arrow && (
      <Arrow
        className={`${arrowClass} ${isDisabled ? arrowDisabledClass : ''}`}
        data-disabled={isDisabled}
        style={{ [side]: 0 }}
        onClick={() => menu.operations.handleArrowClick(side === 'left')}
      >
        {arrow}
      </Arrow>
    )

  // In the capture phase, so that the click that ends a drag reaches no link inside the item.
  function handleClick(event: MouseEvent, item: StripItem) {
    item.props.onClick?.()
    const isFromPointer = event.detail > 0
    if (isFromPointer && menu.isEndOfDrag()) {
      event.preventDefault()
      event.stopPropagation()
    } else menu.operations.onItemClick(item.key ?? '')
  }

  return (
    <OuterRow style={menuWrapperStyle}>
      {drawArrow(arrowLeft, 'left', menu.isLeftDisabled)}
      <DragArea
        ref={menu.areaRef}
        style={menuStyle}
        onPointerDown={menu.handleDragStart}
        onDragStart={(event) => event.preventDefault()}
      >
        <div className={innerWrapperClass} style={{ ...menu.movement, ...innerWrapperStyle }}>
          {settings.data.map((item, index) => {
            const isSelected = item.key === menu.selectedKey
            return (
              // biome-ignore lint/a11y/noStaticElementInteractions: it is a button, or its item is the control
              <div
                key={item.key ?? index}
                className={`${itemClass} ${isSelected ? itemClassActive : ''}`}
                style={{ display: 'inline-block', ...itemStyle, height: '100%' }}
                {...(wrapInButtons && AS_BUTTON)}
                onClickCapture={(event) => handleClick(event, item)}
                onFocus={({ target }) =>
                  target.matches(':focus-visible') && menu.bringIntoView(index)
                }
              >
                <Item element={item} selected={isSelected} />
              </div>
            )
          })}
        </div>
      </DragArea>
      {drawArrow(arrowRight, 'right', menu.isRightDisabled)}
    </OuterRow>
  )
}

ScrollMenu.ShadowAsArrow = ShadowAsArrow

/** Memoised, so that a movement of the strip redraws no item. */
const Item = memo(({ element, selected }: { element: StripItem; selected: boolean }) =>
  // The wrapper has taken over the element's own click.
  cloneElement(element, { selected, onClick: () => {} }),
)

/** Not a real one, which could not hold an item that is a link. */
const AS_BUTTON = { role: 'button', tabIndex: 0, onKeyDown: clickItemByKey }

function clickItemByKey(event: KeyboardEvent<HTMLElement>) {
  const wrapper = event.currentTarget
  if (event.target !== wrapper || !isClickKey(event)) return
  event.preventDefault()
  const target = wrapper.querySelector<HTMLElement>('a, button') ?? wrapper
  target.click()
}

// `clip`, as the browser would scroll a `hidden` box to a focused item behind the strip's back.
const OuterRow = styled(Div)`
  position: relative;
  display: flex;
  flex-grow: 1;
  align-items: center;
  min-width: 0;
  height: 100%;
  overflow: clip;
  /* The arrows lie over the items, but not over a menu that drops across the strip. */
  isolation: isolate;
  user-select: none;
`

const DragArea = styled(Div)`
  position: relative;
  flex: 1 1 0;
  min-width: 0;
  height: 100%;
  overflow: clip;
  touch-action: ${SIDEWAYS_PULL};

  & > div > div {
    vertical-align: top;
    outline: none;
  }
  & > div > [role='button']:focus-visible > * {
    ${focusRing(-4)}
  }
`

const Arrow = styled(Div)`
  position: absolute;
  top: 0;
  bottom: 0;
  z-index: 1;
  display: flex;
  align-items: center;
  cursor: pointer;

  &[data-disabled='true'] {
    opacity: ${({ theme }) => theme.palette.action.disabledOpacity};
  }
`
