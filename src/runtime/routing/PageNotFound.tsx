import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { Button } from '@/design/foundation/buttons/Button'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { useIsExtraSmall } from '@/design/foundation/layout/useScreenSize'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { Heading3, TitleHeading } from '@/design/foundation/text/Headings'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { routes } from './routes'

export function PageNotFound() {
  const { t } = useTranslation()
  const { palette } = useTheme()
  const size = useIsExtraSmall() ? { width: 280, height: 150 } : { width: 560, height: 299 }
  return (
    <Page>
      <Heading3 testId="pageNotFound-header">{t('t3301')}</Heading3>
      <TitleHeading as="p">{t('t3302')}</TitleHeading>
      <Icon
        glyph={ICON.NOT_FOUND}
        viewBox="0 0 560 299"
        color={palette.grey[60]}
        styles={{ root: { ...size, maxWidth: '100%' } }}
      />
      <TitleHeading as="p">{t('t3303')}</TitleHeading>
      <Button as={Link} to={routes.pages.home} variant="primary" testId="page-notFound-button">
        {t('t3304')}
      </Button>
    </Page>
  )
}

const Page = styled(Div)`
  box-sizing: border-box;
  display: flex;
  flex-direction: column;
  align-items: center;
  justify-content: center;
  gap: ${({ theme }) => theme.spacing.md}px;
  min-height: 100%;
  padding: ${({ theme }) => theme.spacing.md}px;
  text-align: center;
`
