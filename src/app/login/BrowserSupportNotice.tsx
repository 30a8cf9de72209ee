/*
 * Shows a card saying in translated text how browser support stands, with a button that opens the
 * page with the details.
 */
import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { Div } from '@/design/foundation/styling/primitives'
import { Heading4 } from '@/design/foundation/text/Headings'
import { browserEndOfSupportUrl } from '@/runtime/settings/addresses'
import { FrameCard } from '../page-frame/FrameCard'

export function BrowserSupportNotice() {
  const { t } = useTranslation()
  // The details open in a new tab, so the login page stays as it is; noreferrer also denies that
  // tab a handle on this window.
  return (
    <FrameCard textAlign="center">
      <Heading4 testId="browserSupportInfo-header">{t('t3288')}</Heading4>
      <Div my={3}>{t('t3289')}</Div>
      <Button
        variant="primary"
        testId="browser-support-button"
        onClick={() => window.open(browserEndOfSupportUrl, '_blank', 'noreferrer')}
      >
        {t('t3290')}
      </Button>
    </FrameCard>
  )
}
