import { useTranslation } from 'react-i18next'
import { Div } from '@/design/foundation/styling/primitives'
import { OutsideLink } from '@/design/foundation/text/OutsideLink'
import { isIpv4 } from '@/unit/session/address'
import type { UnitNetwork } from '@/unit/site/unitRecord'
import { buildNetworkUrl } from '@/unit/site/unitUrls'
import { splitUrl, stripPort, stripXmlCgi } from '@/unit/wire/urls'
import { LOGIN_QUERY_SUFFIX } from '../settings/constants'
import { isDesktopPackage, isEmbedded } from '../settings/settings'
import { isLocalIpv4, useLocalNetworkDenied } from './localNetworkAccess'

export interface HttpsUnitLinkNoticeProps {
  network?: UnitNetwork
  /** Host and optional port, where no network is given. */
  unitIp?: string
}

/**
 * Says what may keep a browser from a unit over HTTPS. Mostly that is its certificate, which a
 * browser offers to accept on the unit's own page only.
 */
export function HttpsUnitLinkNotice({ network, unitIp }: HttpsUnitLinkNoticeProps) {
  const { t } = useTranslation()
  const isLocalNetworkDenied = useLocalNetworkDenied()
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
  // The query leads back to the web application. Whoever uses a unit's own pages has not come from there.
  const link = `${ownPage}/${isEmbedded ? '' : LOGIN_QUERY_SUFFIX}`
  const host = stripPort(splitUrl(ownPage).host)
  // A name can stand for an address of either kind.
  const isName = !isIpv4(host)
  const isKeptOut = isLocalNetworkDenied && (isName || isLocalIpv4(host))
  return (
    <Div>
      {isKeptOut && (
        <Div mb={isName ? 2 : 0}>
          <Div fontWeight="bold">{t('t5342')}</Div>
          <Div>{t('t5343')}</Div>
        </Div>
      )}
      {(!isKeptOut || isName) && (
        <>
          <Div fontWeight="bold">{t('t3474')}</Div>
          <Div>{t('t3144')}</Div>
          <Div mb={1}>{t('t3145')}</Div>
          <OutsideLink href={link} target={isEmbedded ? '_blank' : '_self'}>
            {link}
          </OutsideLink>
        </>
      )}
    </Div>
  )
}
