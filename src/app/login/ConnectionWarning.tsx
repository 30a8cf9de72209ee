import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { Alert } from '@/design/foundation/feedback/Alert'
import { Div } from '@/design/foundation/styling/primitives'
import { OutsideLink } from '@/design/foundation/text/OutsideLink'
import { faqUrl } from '@/runtime/settings/addresses'
import { desktopInstallerUrl, isDesktopPackage } from '@/runtime/settings/settings'
import { HttpsUnitLinkNotice } from '@/runtime/site/HttpsUnitLinkNotice'
import { PrivateNetworkAccessWarning } from '@/runtime/site/PrivateNetworkAccessWarning'
import { LoginErrorKind } from './loginErrorKind'
import { forgetAskedScheme } from './pageScheme'

export function ConnectionWarning({ kind, address }: { kind: LoginErrorKind; address: string }) {
  const notices = {
    [LoginErrorKind.CORS]: <PrivateNetworkAccessWarning link={desktopInstallerUrl} />,
    [LoginErrorKind.CERTIFICATE]: isDesktopPackage ? (
      <TrustUnitNotice />
    ) : (
      <HttpsUnitLinkNotice unitIp={address} />
    ),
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

/** The desktop window offers no page on which to accept a certificate: the system has to trust it. */
function TrustUnitNotice() {
  const { t } = useTranslation()
  return (
    <>
      <Div fontWeight="bold">{t('t3474')}</Div>
      <Div>{t('t4140')}</Div>
    </>
  )
}

function HttpAccessNotice() {
  const { t } = useTranslation()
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
