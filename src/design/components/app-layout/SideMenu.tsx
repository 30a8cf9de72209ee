import { animated, useSpringValue } from '@react-spring/web'
import { Fragment, useEffect, useRef } from 'react'
import { HeaderMenuItem } from '../../foundation/buttons/HeaderMenuItem'
import { ICON } from '../../foundation/icons/glyphs'
import { ClickOutside } from '../../foundation/layout/ClickOutside'
import { useDoubleClickShield } from '../../foundation/modal/useDoubleClickShield'
import { Div, Ul } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import { Heading5 } from '../../foundation/text/Headings'
import { alpha, darken } from '../../foundation/theme/colors'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'
import type { SideMenuControls } from './AppLayout'
import { SideMenuItem, type SideMenuItemProps } from './SideMenuItem'

export interface SideMenuGroup {
  name?: string
  items: (SideMenuItemProps & { key?: string })[]
}

export interface SideMenuProps extends SideMenuControls {
  title?: string
  groups?: SideMenuGroup[]
  /** Of the scrolling list. */
  testId?: string
}

const SHOWN = 0
const HIDDEN = -100
const SLIDE_MS = 150

/** Without `isSideMenuOpen` the menu peeks: it shows itself briefly, once. */
export function SideMenu({
  title,
  groups = [],
  isSideMenuOpen,
  toggleSideMenu,
  closeSideMenu,
  testId,
}: SideMenuProps) {
  const theme = useTheme()
  const { palette, shape } = theme
  const { sm, md, xxlg } = spacingPx(theme)
  const x = useSlide(isSideMenuOpen)
  const panel = useFocusWhileOpen(isSideMenuOpen)
  useDoubleClickShield(Boolean(isSideMenuOpen))

  return (
    <animated.div
      className="sidebar"
      style={{
        position: 'fixed',
        zIndex: 810,
        width: '100%',
        height: '100%',
        // Over the header's bottom bar.
        marginTop: -shape.headerBottomHeight,
        paddingBottom: shape.headerBottomHeight,
        boxSizing: 'border-box',
        // While it slides away it still covers the page, and the button that opens it again.
        pointerEvents: isSideMenuOpen ? undefined : 'none',
        transform: x.to((percent) => `translateX(${percent}%)`),
        visibility: x.to((percent) => {
          if (isSideMenuOpen) return 'visible'
          // Not "visible" again: React would not write it at the next opening, and no focus go in.
          return percent > HIDDEN ? 'inherit' : 'hidden'
        }),
      }}
      // A tap beside the menu closes it, and the click that follows would press what lies below.
      onTouchEnd={(event) => {
        if (event.target === event.currentTarget && event.cancelable) event.preventDefault()
      }}
    >
      <ClickOutside
        width={['100%', '65%', '65%', '50%']}
        height="100%"
        onClickOutside={() => closeSideMenu?.()}
        onKeyDown={({ key }) => key === 'Escape' && closeSideMenu?.()}
        // Without a next element it is the window that lost the focus.
        onBlur={({ currentTarget, relatedTarget }) => {
          if (relatedTarget && !currentTarget.contains(relatedTarget)) closeSideMenu?.()
        }}
      >
        <Panel as="aside" ref={panel} tabIndex={-1} inert={!isSideMenuOpen}>
          <Div
            display="flex"
            alignItems="center"
            flex="none"
            height={shape.headerBottomHeight}
            bg={palette.black[80]}
            boxShadow={1}
            mb={[0, xxlg]}
          >
            <HeaderMenuItem
              bottom
              isToggle
              isToggleActive
              title="Menu"
              iconProps={{ glyph: ICON.CLOSE }}
              onClick={toggleSideMenu}
            />
            {title && (
              <Heading5 color={palette.black[40]} px={md}>
                {title}
              </Heading5>
            )}
          </Div>
          <ScrollingList testId={testId} pt={[md, 0]} pl={[md, xxlg]}>
            {groups.map(({ name, items }, index) => (
              <Fragment key={name ?? index}>
                <Heading5
                  color={palette.black[40]}
                  lineHeight={1}
                  mb={[sm, md]}
                  aria-hidden={!name}
                >
                  {name}
                </Heading5>
                <Ul
                  display="flex"
                  flexWrap="wrap"
                  width={['100%', '100%', 'calc(100% - 50px)']}
                  my={md}
                  p={0}
                >
                  {items.map(({ key, ...item }) => (
                    <SideMenuItem
                      key={key ?? item.title}
                      {...item}
                      isSidebarMenuOpen={isSideMenuOpen}
                      toggleSidebarMenu={toggleSideMenu}
                    />
                  ))}
                </Ul>
              </Fragment>
            ))}
          </ScrollingList>
        </Panel>
      </ClickOutside>
    </animated.div>
  )
}

/** The layer's place, in percent of its width. */
function useSlide(isOpen: boolean | undefined) {
  const x = useSpringValue(HIDDEN, { config: { duration: SLIDE_MS } })
  useEffect(() => {
    const slide = (to: number, delay: number) => setTimeout(() => x.start(to), delay)
    const timers =
      isOpen === undefined
        ? [slide(SHOWN, 500), slide(HIDDEN, 500 + 800)]
        : [isOpen ? slide(SHOWN, 0) : slide(HIDDEN, 100)]
    return () => timers.forEach(clearTimeout)
  }, [isOpen, x])
  return x
}

/** Takes the keyboard into the open menu, and afterwards back to where it was. */
function useFocusWhileOpen(isOpen: boolean | undefined) {
  const panelRef = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const [panel, opener] = [panelRef.current, document.activeElement]
    if (!isOpen || !panel) return
    panel.focus({ preventScroll: true })
    return () => {
      const { activeElement, body } = document
      const isStillOurs = activeElement === body || panel.contains(activeElement)
      if (isStillOurs && opener instanceof HTMLElement) opener.focus({ preventScroll: true })
    }
  }, [isOpen])
  return panelRef
}

const Panel = styled(Div).attrs(({ theme: { palette } }) => ({
  display: 'flex',
  flexDirection: 'column',
  size: '100%',
  boxSizing: 'border-box',
  overflow: 'hidden',
  outline: 'none',
  bg: alpha(palette.black[80], 0.98),
  border: `1px solid ${darken(palette.black[80], 0.1)}`,
  borderLeft: 'none',
}))``

const ScrollingList = styled(Div)`
  flex: 1 1 0;
  padding-bottom: 10em;
  overflow: hidden auto;
  scrollbar-width: none;
`
