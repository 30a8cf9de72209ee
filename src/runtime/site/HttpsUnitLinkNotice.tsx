import { useTranslation } from 'react-i18next'
import { Div } from '@/design/foundation/styling/primitives'
import { OutsideLink } from '@/design/foundation/text/OutsideLink'
import type { UnitNetwork } from '@/unit/site/unitRecord'
import { buildNetworkUrl } from '@/unit/site/unitUrls'
import { stripXmlCgi } from '@/unit/wire/urls'
import { LOGIN_QUERY_SUFFIX } from '../settings/constants'
import { isDesktopPackage } from '../settings/settings'

export interface HttpsUnitLinkNoticeProps {
  network?: UnitNetwork
  /** Host and optional port, where no network is given. */
  unitIp?: string
}

/** Leads to the unit's own page: only there does a browser offer to accept its certificate. */
export function HttpsUnitLinkNotice({ network, unitIp }: HttpsUnitLinkNoticeProps) {
  const { t } = useTranslation()
  if (isDesktopPackage) {
    // Its window offers no page on which to accept a certificate: the system has to trust it.
    return (
      <Div>
        <Div fontWeight="bold">{t('t3474')}</Div>
        <Div>{t('t4140')}</Div>
      </Div>
    )
  }
  const ownPage = network ? stripXmlCgi(buildNetworkUrl(network, 'https:')) : `https://${unitIp}`
  const link = `${ownPage}/${LOGIN_QUERY_SUFFIX}`
  return (
    <Div>
      <Div fontWeight="bold">{t('t3474')}</Div>
      <Div>{t('t3144')}</Div>
      <Div mb={1}>{t('t3145')}</Div>
      <OutsideLink href={link} target="_self">
        {link}
      </OutsideLink>
    </Div>
  )
}
