/*
 * Lets the user pick one of two security modes for the site and sends the choice, with the login,
 * to `setSiteSecurityLevel`. Success ends the login. A lost session logs the user out, and any
 * other failure is shown as a notice that names the unit. While the command runs, both buttons are
 * disabled and logouts for lost sessions elsewhere are held back.
 */
import { useTranslation } from 'react-i18next'
import { Navigate } from 'react-router'
import { Button } from '@/design/foundation/buttons/Button'
import { Alert } from '@/design/foundation/feedback/Alert'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { Div } from '@/design/foundation/styling/primitives'
import { Heading4 } from '@/design/foundation/text/Headings'
import { OutsideLink } from '@/design/foundation/text/OutsideLink'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { describeFailure, useNotices } from '@/runtime/hooks/useNotices'
import { routes } from '@/runtime/routing/routes'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useHoldLostSessionLogout, useLostSessionLogout } from '@/runtime/session/lostSession'
import { useEndLogin } from '@/runtime/session/useEndLogin'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { securityInfoUrl } from '@/runtime/settings/addresses'
import { type SecurityLevelError, setSiteSecurityLevel } from '@/unit/menus/securityLevel'
import { SecurityMode } from '@/unit/wire/metadata'
import { isSessionLost, isXmlError } from '@/unit/wire/xmlError'
import { EmbeddedPageFrame } from '../page-frame/EmbeddedPageFrame'
import { FrameCard, useIsNarrowCard } from '../page-frame/FrameCard'

export function SecurityCompliancePage() {
  const { t } = useTranslation()
  const theme = useTheme()
  const isNarrow = useIsNarrowCard()
  const { user } = useAuth()
  const endLogin = useEndLogin()
  const logOut = useLostSessionLogout()
  const { showError } = useNotices()
  // `onFailure` below does both the logout and the notice itself, so the command's own handling of
  // the two is switched off.
  const { run: choose, isRunning } = useUserCommand(setSiteSecurityLevel, {
    onSuccess: () => endLogin(),
    failureNotice: false,
    declinesLogout: true,
    onFailure(error) {
      // Has to come before the cast, which checks nothing at run time. `ignoresHold` lets this
      // logout through the hold that the page itself sets further down; otherwise the page could
      // block its own way out.
      if (isSessionLost(error)) return logOut({ ignoresHold: true })
      const { unit, cause } = error as SecurityLevelError
      // An XML error brings its own message, while any other cause is put into words by
      // `describeFailure`.
      const failure = isXmlError(cause) ? cause.message : describeFailure(cause, t)
      showError(t('t4150', { unit, failure }), { testId: 'security-compliance-notification' })
    },
  })
  // A unit with its level has ended its session, and a poll must not cut the others off for that.
  useHoldLostSessionLogout(isRunning, () => {})
  // Stands after the last hook, because React needs the same hooks in the same order on every
  // render. From here on `user` is not null, which both click handlers rely on.
  if (!user) return <Navigate to={routes.pages.login} replace />

  // Shared by both buttons, so a second mode cannot be chosen while the first is still being sent.
  const button = { block: true, small: isNarrow, disabled: isRunning }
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
            onClick={() => choose(SecurityMode.COMPATIBLE, user)}
          >
            {t('t3673')}
          </Button>
          <Button
            {...button}
            variant="primary"
            testId="security-select-enforcing-button"
            onClick={() => choose(SecurityMode.ENFORCING, user)}
          >
            {t('t3674')}
          </Button>
        </Div>
      </FrameCard>
    </EmbeddedPageFrame>
  )
}
