import { useTranslation } from 'react-i18next'
import { CommandBar } from '@/design/foundation/buttons/CommandBar'
import { TileButton } from '@/design/foundation/buttons/TileButton'
import { Tooltip } from '@/design/foundation/feedback/Tooltip'
import { useIsSmallScreen } from '@/design/foundation/layout/useScreenSize'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { bodyText } from '@/design/foundation/theme/bodyText'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'

interface Tile {
  title: string
  icon: string
  onClick: () => void
  disabled?: boolean
}

export interface TileSection {
  heading: string
  tiles: Tile[]
}

export function QuickSetupLayout({ sections }: { sections: readonly TileSection[] }) {
  const { t } = useTranslation()
  // There the configuration page's own header has the title, beside the way back to the menu.
  const isSmallScreen = useIsSmallScreen()
  return (
    <Div display="flex" flexDirection="column" height="100%">
      {!isSmallScreen && (
        <CommandBar items={[{ key: 'quickSetup', onRender: () => <Title>{t('t460')}</Title> }]} />
      )}
      <Sections testId="quick-setup-layout-container">
        {sections.map(({ heading, tiles }) => (
          <section key={heading} aria-label={heading}>
            <Heading>{heading}</Heading>
            <Div display="flex" flexWrap="wrap" style={{ gap: 16 }}>
              {tiles.map((tile) => (
                <QuickSetupTile key={tile.title} {...tile} />
              ))}
            </Div>
          </section>
        ))}
      </Sections>
    </Div>
  )
}

function QuickSetupTile({ title, icon, onClick, disabled = false }: Tile) {
  const { t } = useTranslation()
  const theme = useTheme()
  const { palette } = theme
  return (
    <Tooltip message={t('t3850')} placement="top" disableToolTip={!disabled}>
      <Div
        testId={`quick-setup-tile-button-${title.toLowerCase()}`}
        width={120}
        height={110}
        bg={palette.common.white}
        cursor={disabled ? 'not-allowed' : undefined}
      >
        <TileButton
          {...{ title, onClick }}
          isDisabled={disabled}
          icon={{ glyph: icon, size: 48, color: palette.text.secondary }}
          styles={{ root: { padding: spacingPx(theme).xxs } }}
        />
      </Div>
    </Tooltip>
  )
}

const Title = styled(Div).attrs(({ theme }) => ({
  ...bodyText(theme),
  alignSelf: 'center',
  px: `${theme.spacing.md}px`,
  fontWeight: theme.typography.fontWeightBold,
}))``

const Sections = styled(Div).attrs(({ theme }) => bodyText(theme))`
  display: flex;
  flex-direction: column;
  gap: ${({ theme }) => theme.spacing.lg}px;
  flex: 1 1 0;
  padding: ${({ theme }) => theme.spacing.md}px;
  overflow: auto;
`

const Heading = styled('h2')`
  margin: 0 0 ${({ theme }) => theme.spacing.xs}px;
  font: inherit;
  font-weight: ${({ theme }) => theme.typography.fontWeightBold};
`
