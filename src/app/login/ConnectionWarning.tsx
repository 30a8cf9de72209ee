/*
 * Explains why a unit cannot be reached from this page, with one notice for each kind of
 * connection trouble, all in the same warning frame. LoginForm picks the kind and passes the
 * address, which only the certificate notice uses.
 */
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { Alert } from '@/design/foundation/feedback/Alert'
import { Div } from '@/design/foundation/styling/primitives'
import { OutsideLink } from '@/design/foundation/text/OutsideLink'
import { faqUrl } from '@/runtime/settings/addresses'
import { desktopInstallerUrl } from '@/runtime/settings/settings'
import { HttpsUnitLinkNotice } from '@/runtime/site/HttpsUnitLinkNotice'
import { PrivateNetworkAccessWarning } from '@/runtime/site/PrivateNetworkAccessWarning'
import { LoginErrorKind } from './loginErrorKind'
import { forgetAskedScheme } from './pageScheme'

export function ConnectionWarning({ kind, address }: { kind: LoginErrorKind; address: string }) {
  // All three elements are created on each render, but only the chosen one is mounted, so the
  // effect in HttpAccessNotice does not run for the other kinds.
  const notices = {
    [LoginErrorKind.CORS]: <PrivateNetworkAccessWarning link={desktopInstallerUrl} />,
    [LoginErrorKind.CERTIFICATE]: <HttpsUnitLinkNotice unitIp={address} />,
    [LoginErrorKind.SECURITY]: <HttpAccessNotice />,
  }
  return (
    <Alert
      type="warning"
      testId="warning-Alert"
      message={notices[kind]}
      styles={{ root: { mb: 0, alignItems: 'flex-start' } }}
    />
  )
}

function HttpAccessNotice() {
  const { t } = useTranslation()
  // Runs after the notice has been drawn, and with the empty list not again on later renders.
  useEffect(forgetAskedScheme, [])
  return (
    <>
      <Div testId="security-warning" mb={1}>
        {t('t3681')}
      </Div>
      <OutsideLink href={desktopInstallerUrl}>{t('t3138')}</OutsideLink>
      <br />
      <OutsideLink href={faqUrl}>{t('t3682')}</OutsideLink>
    </>
  )
}
