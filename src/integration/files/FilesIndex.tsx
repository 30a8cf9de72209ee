/*
 * Shows three tiles to choose from, two of them links to the editors that `FilesPage` mounts under
 * the same paths.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { Card } from '@/design/foundation/layout/Card'
import { Div, P } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { Heading4 } from '@/design/foundation/text/Headings'
import { routes } from '@/runtime/routing/routes'

export function FilesIndex() {
  const { t } = useTranslation()
  const { files } = routes.pages
  return (
    <Tiles>
      <Link to={files.deviceIntegrationPath}>
        <Tile>{t('t928')}</Tile>
      </Link>
      <Tile>{t('t930')}</Tile>
      <Link to={files.deviceManagementPath}>
        <Tile>{t('t931')}</Tile>
      </Link>
    </Tiles>
  )
}

/**
 * The full height makes tiles in one grid row equally tall, and `flex="none"` keeps a long heading
 * from squeezing the icon. The text below the heading is the same on every tile.
 */
function Tile({ children: heading }: { children: ReactNode }) {
  const { t } = useTranslation()
  return (
    <Card styles={{ root: { height: '100%' }, content: { display: 'flex', alignItems: 'center' } }}>
      <Div flex="none" display="flex" mr="16px">
        <Icon glyph={ICON.LIST_VIEW_BORDERED} size={128} />
      </Div>
      <div>
        <Heading4>{heading}</Heading4>
        <P mb={0}>{t('t929')}</P>
      </div>
    </Card>
  )
}

/**
 * The third tile starts a second row, or all stand in one column on a narrow screen. The
 * breakpoint is inserted as it is, so the theme has to give it with its unit.
 */
const Tiles = styled(Div)`
  display: grid;
  grid-template-columns: 1fr 1fr;
  gap: 16px;
  padding: 16px;
  @media (max-width: ${({ theme }) => theme.breakpoints[1]}) {
    grid-template-columns: 1fr;
  }
  a {
    text-decoration: none;
  }
`
