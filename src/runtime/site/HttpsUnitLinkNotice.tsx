import { useTranslation } from 'react-i18next'
import { Div } from '@/design/foundation/styling/primitives'
import { OutsideLink } from '@/design/foundation/text/OutsideLink'
import type { UnitNetwork } from '@/unit/site/unitRecord'
import { stripPort } from '@/unit/wire/urls'
import { useXmlUrl } from '../session/useXmlUrl'
import { LOGIN_QUERY_SUFFIX } from '../settings/constants'

export interface HttpsUnitLinkNoticeProps {
  network?: Pick<UnitNetwork, 'ip' | 'port'>
  /** Host and optional port; wins over `network`. */
  unitIp?: string
}

/** Leads to the unit's own page: only there does a browser offer to accept its certificate. */
export function HttpsUnitLinkNotice({ network, unitIp }: HttpsUnitLinkNoticeProps) {
  const { t } = useTranslation()
  const { ip } = useXmlUrl()
  const address = unitIp || [network?.ip || stripPort(ip), network?.port].filter(Boolean).join(':')
  const link = `https://${address}/${LOGIN_QUERY_SUFFIX}`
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
