import { type PropsWithChildren, type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { NavLink, useLocation } from 'react-router'
import { CommandBar } from '@/design/foundation/buttons/CommandBar'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { innerFocusRing } from '@/design/foundation/keyboard/focusRing'
import { useIsSmallScreen } from '@/design/foundation/layout/useScreenSize'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { bodyText } from '@/design/foundation/theme/bodyText'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { TwoPaneLayout } from '@/runtime/page/TwoPaneLayout'

interface ListAndPaneProps extends PropsWithChildren {
  /** The name of the list, for screen readers. */
  label: string
  entries: readonly { to: string; label: string; glyph?: string }[]
  aboveList?: ReactNode
  listTestId: string
  commandBarTestId: string
}

/** A page's sections as links, and the chosen one beside them. A phone starts with the links. */
export function ListAndPane(props: ListAndPaneProps) {
  const { t } = useTranslation()
  const theme = useTheme()
  const isSmallScreen = useIsSmallScreen()
  const { pathname } = useLocation()
  const [chosenPath, choose] = useState<string>()
  // Only once the location has followed: on the page's bare path, the pane would lead to its first
  // section, whichever was chosen.
  const visiblePane = pathname === chosenPath ? 'right' : 'left'
  const dismiss = {
    key: 'dismiss',
    text: t('t3236'),
    iconOnly: true,
    iconProps: { glyph: ICON.CLOSE },
    tooltipProps: { disableToolTip: true },
    onClick: () => choose(undefined),
  }

  const list = (
    <nav aria-label={props.label} data-testid={props.listTestId}>
      {props.entries.map(({ to, label, glyph }) => (
        <Entry key={to} as={NavLink} to={to} onClick={() => choose(to)}>
          <Icon glyph={glyph} />
          {label}
        </Entry>
      ))}
    </nav>
  )

  return (
    // Isolated, so that the bar and an open selector stay below the menus of the page's header.
    <Div height="100%" {...bodyText(theme)} style={{ isolation: 'isolate' }}>
      <TwoPaneLayout
        visiblePaneOnSm={visiblePane}
        leftPane={
          <>
            {props.aboveList}
            {list}
          </>
        }
        rightPane={
          <Div display="flex" flexDirection="column" height="100%">
            {isSmallScreen && <CommandBar testId={props.commandBarTestId} farItems={[dismiss]} />}
            <Div position="relative" flex="1 1 0" minHeight={0} overflow="auto">
              {props.children}
            </Div>
          </Div>
        }
      />
    </Div>
  )
}

const Entry = styled('a')`
  display: flex;
  align-items: center;
  gap: ${({ theme }) => theme.spacing.sm}px;
  box-sizing: border-box;
  min-height: 50px;
  padding: ${({ theme: { spacing } }) => `${spacing.xxs}px ${spacing.sm}px`};
  border-bottom: 1px solid ${({ theme }) => theme.palette.divider};
  border-left: 3px solid transparent;
  color: ${({ theme }) => theme.palette.text.primary};
  text-decoration: none;

  &:hover {
    background: ${({ theme }) => theme.palette.action.hover};
  }
  &[aria-current='page'] {
    border-left-color: ${({ theme }) => theme.palette.primary.main};
    background: ${({ theme }) => theme.palette.common.bg};
    font-weight: ${({ theme }) => theme.typography.fontWeightBold};
  }
  ${innerFocusRing}
`
