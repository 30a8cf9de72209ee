/*
 * Draws one translated sentence in the secondary text colour, centred both ways; the height of
 * 100% centres it vertically only where the parent has a height of its own.
 */
import { useTranslation } from 'react-i18next'
import { Div } from '@/design/foundation/styling/primitives'
import { Heading5 } from '@/design/foundation/text/Headings'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'

export function NotAvailablePage() {
  const { t } = useTranslation()
  const { palette } = useTheme()
  return (
    <Div display="flex" alignItems="center" justifyContent="center" height="100%" px={3}>
      <Heading5 as="p" color={palette.text.secondary} textAlign="center">
        {t('t4009')}
      </Heading5>
    </Div>
  )
}
