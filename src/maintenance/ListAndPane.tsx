import { type PropsWithChildren, type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { NavigationType, NavLink, useLocation, useNavigationType } from 'react-router'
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

/**
 * A page's sections as links, and the chosen one beside them. A phone shows the section that its
 * address names, and the links on the page's bare path.
 */
export function ListAndPane(props: ListAndPaneProps) {
  const { t } = useTranslation()
  const theme = useTheme()
  const isSmallScreen = useIsSmallScreen()
  const [isPaneWanted, dismissPane] = usePaneWish()
  const { pathname } = useLocation()
  const isSection = props.entries.some(({ to }) => to === pathname)
  const dismiss = {
    key: 'dismiss',
    text: t('t3236'),
    iconOnly: true,
    iconProps: { glyph: ICON.CLOSE },
    tooltipProps: { disableToolTip: true },
    onClick: dismissPane,
  }

  const list = (
    <nav aria-label={props.label} data-testid={props.listTestId}>
      {props.entries.map(({ to, label, glyph }) => (
        <Entry key={to} as={NavLink} to={to}>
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
        visiblePaneOnSm={isSection && isPaneWanted ? 'right' : 'left'}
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

/** Each navigation asks for the pane, until the user goes back to the links. */
function usePaneWish() {
  const location = useLocation()
  const isReplaced = useNavigationType() === NavigationType.Replace
  const [wish, setWish] = useState({ location, isPaneWanted: true })
  if (wish.location !== location) {
    // A wide window leads from the bare path to the first section, for which nobody has asked.
    const isPaneWanted = !isReplaced || wish.location.pathname === location.pathname
    setWish({ location, isPaneWanted })
  }
  return [wish.isPaneWanted, () => setWish({ location, isPaneWanted: false })] as const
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
