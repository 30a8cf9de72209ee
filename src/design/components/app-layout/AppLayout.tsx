import {
  cloneElement,
  type ReactElement,
  type ReactNode,
  useCallback,
  useEffect,
  useState,
} from 'react'
import { Article, Div } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import type { PartStyles } from '../../foundation/styling/styleProps'

/** What `AppLayout` adds to its header and its side menu. */
export interface SideMenuControls {
  isSideMenuOpen?: boolean
  toggleSideMenu?: () => void
  closeSideMenu?: () => void
}

export interface AppLayoutProps {
  header?: ReactElement<SideMenuControls & { hasSideMenu?: boolean }>
  sideMenu?: ReactElement<SideMenuControls>
  children?: ReactNode
  /** Off, the children follow the header directly instead of scrolling under it. */
  isScrollableContent?: boolean
  styles?: PartStyles
  testId?: string
}

/** The page frame. It fills its parent. */
export function AppLayout({
  header,
  sideMenu,
  children,
  isScrollableContent = true,
  styles,
  testId,
}: AppLayoutProps) {
  const [isSideMenuOpen, setSideMenuOpen] = useState(false)
  const toggleSideMenu = useCallback(() => setSideMenuOpen((isOpen) => !isOpen), [])
  const closeSideMenu = useCallback(() => setSideMenuOpen(false), [])
  // It would go on covering the page while that goes back.
  useEffect(() => {
    if (!isSideMenuOpen) return
    addEventListener('popstate', closeSideMenu)
    return () => removeEventListener('popstate', closeSideMenu)
  }, [isSideMenuOpen, closeSideMenu])
  const controls = { isSideMenuOpen, toggleSideMenu, closeSideMenu }

  return (
    <Frame
      as="main"
      testId={testId && `root-${testId}`}
      display={isScrollableContent ? 'flex' : 'block'}
      {...styles?.root}
    >
      {/* The side menu takes its place from the header's lower edge, so they share a block. */}
      <Div flex="none">
        {header && cloneElement(header, { ...controls, hasSideMenu: Boolean(sideMenu) })}
        {sideMenu && cloneElement(sideMenu, controls)}
      </Div>
      {isScrollableContent ? (
        <Article flex="1 1 0" minHeight={0} width="100%">
          <Div testId={testId && `scroll-content-${testId}`} size="100%" overflow="auto">
            {children}
          </Div>
        </Article>
      ) : (
        children
      )}
    </Frame>
  )
}

// Isolated: the side menu and the pop-ups of the pages have higher levels than a dialog.
const Frame = styled(Div).attrs(() => ({
  flexDirection: 'column',
  size: '100%',
  overflow: 'hidden',
}))`
  isolation: isolate;
`
