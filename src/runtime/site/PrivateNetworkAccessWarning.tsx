import { useTranslation } from 'react-i18next'
import { Div, P, Span } from '@/design/foundation/styling/primitives'
import { OutsideLink } from '@/design/foundation/text/OutsideLink'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { privateNetworkAccessUrl } from '../settings/addresses'

/** Explains why a browser keeps this page from a private address. `link` leads to the desktop version. */
export function PrivateNetworkAccessWarning({ link }: { link?: string }) {
  const { t } = useTranslation()
  const theme = useTheme()
  return (
    <Div>
      <Span testId="warning">{t('t3139')}</Span>{' '}
      <OutsideLink href={privateNetworkAccessUrl} fontWeight="inherit">
        {t('t3140')}
      </OutsideLink>{' '}
      {t('t3141')}
      <P my={spacingPx(theme).md} color="inherit" fontSize="inherit">
        {t('t3143')}
      </P>
      {link && <OutsideLink href={link}>{t('t3138')}</OutsideLink>}
    </Div>
  )
}
