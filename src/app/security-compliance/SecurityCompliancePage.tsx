import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Navigate } from 'react-router'
import { Button } from '@/design/foundation/buttons/Button'
import { Alert } from '@/design/foundation/feedback/Alert'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { notification } from '@/design/foundation/notifications/notification'
import { Div } from '@/design/foundation/styling/primitives'
import { Heading4 } from '@/design/foundation/text/Headings'
import { OutsideLink } from '@/design/foundation/text/OutsideLink'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { routes } from '@/runtime/routing/routes'
import { useAuth } from '@/runtime/session/AuthProvider'
import { securityInfoUrl } from '@/runtime/settings/addresses'
import {
  NO_SECURITY_LEVEL,
  type SecurityChoice,
  setSiteSecurityLevel,
} from '@/unit/menus/securityLevel'
import { AuthOutcome } from '@/unit/session/login'
import { logoutUser } from '@/unit/session/logout'
import { SecurityMode } from '@/unit/wire/metadata'
import { isXmlError } from '@/unit/wire/xmlError'
import { EmbeddedPageFrame } from '../page-frame/EmbeddedPageFrame'
import { FrameCard, useIsNarrowCard } from '../page-frame/FrameCard'

export function SecurityCompliancePage() {
  const { t } = useTranslation()
  const theme = useTheme()
  const isNarrow = useIsNarrowCard()
  const { user, dispatch } = useAuth()
  const [isBusy, setBusy] = useState(false)
  if (!user) return <Navigate to={routes.pages.login} replace />

  async function choose(choice: SecurityChoice) {
    setBusy(true)
    try {
      await setSiteSecurityLevel(choice)
      logoutUser(dispatch)
    } catch (error) {
      notification.error({
        message: t('t900'),
        description: t(describeFailure(error)),
        duration: 5,
        testId: 'security-compliance-notification',
        theme,
      })
    } finally {
      setBusy(false)
    }
  }

  const button = { block: true, small: isNarrow, disabled: isBusy }
  return (
    <EmbeddedPageFrame>
      <FrameCard width={[348, 348, 460]} display="grid" style={{ gap: theme.spacing.sm }}>
        <Heading4 testId="securityCompliance-ITInfo-header" fontWeight="bold">
          {t('t3668')}
        </Heading4>
        <Div>{t('t3669')}</Div>
        <Div>{t('t3670')}</Div>
        <Div>{t('t3671')}</Div>
        <Alert
          type="warning"
          testId="warning-Alert"
          message={t('t3675')}
          styles={{ root: { mb: 0 } }}
        />
        <OutsideLink href={securityInfoUrl} display="flex" alignItems="center" width="fit-content">
          {t('t3672')}
          <Icon glyph={ICON.EXTERNAL} size={18} styles={{ root: { ml: 1 } }} />
        </OutsideLink>
        <Div display="flex" mt={1} style={{ gap: theme.spacing.sm }}>
          <Button
            {...button}
            variant="tertiary"
            testId="security-select-compatible-button"
            onClick={() => choose(SecurityMode.COMPATIBLE)}
          >
            {t('t3673')}
          </Button>
          <Button
            {...button}
            variant="primary"
            testId="security-select-enforcing-button"
            onClick={() => choose(SecurityMode.ENFORCING)}
          >
            {t('t3674')}
          </Button>
        </Div>
      </FrameCard>
    </EmbeddedPageFrame>
  )
}

/** A message key, or the unit's own message. */
function describeFailure(error: unknown) {
  if (isXmlError(error)) return error.message
  const lacksLevel = error instanceof Error && error.message === NO_SECURITY_LEVEL
  return lacksLevel ? NO_SECURITY_LEVEL : AuthOutcome.UNREACHABLE
}
