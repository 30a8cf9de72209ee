import { type ReactNode, useLayoutEffect, useMemo, useRef } from 'react'
import { useSeededState } from '@/design/foundation/hooks/useSeededState'
import { useScreenSize } from '@/design/foundation/layout/useScreenSize'
import { styled } from '@/design/foundation/styling/styled'
import { bodyText } from '@/design/foundation/theme/bodyText'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { breakpointWidths } from '@/design/foundation/theme/theme'
import { LeftPanelContext } from '../state/LeftPanelContext'

interface HistoryLayoutProps {
  banner?: ReactNode
  panelHeader?: ReactNode
  panel: ReactNode
  /** The chart area. */
  children: ReactNode
  testId: string
}

/** The panel beside the charts. A small screen has room for one of the two. */
export function HistoryLayout(props: HistoryLayoutProps) {
  const theme = useTheme()
  const isSmallScreen = useScreenSize({ lg: breakpointWidths(theme).lg }).screenIsAtMost('lg')
  const [isOpen = false, togglePanel] = useSeededState(!isSmallScreen)
  const toggleButton = useRef<HTMLButtonElement>(null)
  const leftPanel = useMemo(
    () => ({ isOpen, isSmallScreen, togglePanel, toggleButton }),
    [isOpen, isSmallScreen, togglePanel],
  )

  // The pressed button goes with its side, and the focus with it.
  const wasOpen = useRef(isOpen)
  useLayoutEffect(() => {
    const isLost = document.activeElement === document.body
    if (isOpen !== wasOpen.current && isLost) toggleButton.current?.focus({ preventScroll: true })
    wasOpen.current = isOpen
  }, [isOpen])

  const { fontFamily, fontSize } = bodyText(theme)
  const openWidth = isSmallScreen ? '100vw' : 'max(25vw, 320px)'

  return (
    <LeftPanelContext value={leftPanel}>
      <Page data-testid={props.testId} style={{ fontFamily, fontSize }}>
        {props.banner}
        <Row>
          <Panel style={{ width: isOpen ? openWidth : 0 }}>
            {isOpen && (
              <PanelContent style={{ width: openWidth }}>
                {props.panelHeader}
                <Menu>{props.panel}</Menu>
              </PanelContent>
            )}
          </Panel>
          <Charts inert={isOpen && isSmallScreen} $isWhole={isSmallScreen}>
            {props.children}
          </Charts>
        </Row>
      </Page>
    </LeftPanelContext>
  )
}

const Page = styled('div')`
  display: flex;
  flex-direction: column;
  height: 100%;
  /* The panel's button, and a point above it. */
  min-height: 110px;

  /* So that a field of the panel can be scrolled to above the keyboard of a phone held sideways.
     Without a keyboard, as much would push the button below the edge. */
  @media (max-height: 200px) {
    min-height: 180px;
  }
`

const Row = styled('div')`
  display: flex;
  flex: 1 1 0;
  min-height: 0;
  overflow: clip;
`

const Panel = styled('div')`
  display: flex;
  flex: none;
  justify-content: flex-end;
  background: ${({ theme }) => theme.palette.common.white};
  transition: width 0.3s;
`

const PanelContent = styled('div')`
  display: flex;
  flex: none;
  flex-direction: column;
  box-sizing: border-box;
  border-right: 1px solid ${({ theme }) => theme.palette.divider};
`

const Menu = styled('div')`
  position: relative;
  flex: 1 1 0;
  min-height: 0;
`

// On a small screen the panel pushes them aside: squeezed, they would be drawn again and again.
const Charts = styled('div')<{ $isWhole: boolean }>`
  position: relative;
  flex: ${({ $isWhole }) => ($isWhole ? '0 0 100%' : '1 1 0')};
  min-width: 0;
  isolation: isolate;
`
