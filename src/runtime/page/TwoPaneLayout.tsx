/*
 * Places two panes side by side on a large screen, and at most one on a small screen, where it
 * takes the full width.
 */
import type { ReactNode } from 'react'
import { Pane, SplitPane } from '@/design/components/page/SplitPane'
import { useIsSmallScreen } from '@/design/foundation/layout/useScreenSize'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'

export interface TwoPaneLayoutProps {
  leftPane: ReactNode
  rightPane: ReactNode
  /** The one pane that a small screen has room for. */
  visiblePaneOnSm?: 'left' | 'right'
}

/**
 * On a small screen without `visiblePaneOnSm` neither pane is drawn. The hidden pane is unmounted
 * rather than covered, so state kept inside it is lost when the screen narrows or the choice
 * changes. The shares of both panes add up to 100% at each wider step: 25 and 75, then 20 and 80.
 */
export function TwoPaneLayout({ leftPane, rightPane, visiblePaneOnSm }: TwoPaneLayoutProps) {
  const { palette } = useTheme()
  const isSmallScreen = useIsSmallScreen()
  return (
    <SplitPane>
      {(!isSmallScreen || visiblePaneOnSm === 'left') && (
        <Pane
          width={isSmallScreen ? '100%' : ['100%', '25%', '20%']}
          boxSizing="border-box"
          overflow="auto"
          bg={palette.common.white}
          borderRight={`1px solid ${palette.divider}`}
        >
          {leftPane}
        </Pane>
      )}
      {(!isSmallScreen || visiblePaneOnSm === 'right') && (
        <Pane width={isSmallScreen ? '100%' : ['100%', '75%', '80%']}>{rightPane}</Pane>
      )}
    </SplitPane>
  )
}
