import { useTranslation } from 'react-i18next'
import { Accordion } from '@/design/components/accordion/Accordion'
import { AccordionSection } from '@/design/components/accordion/AccordionSection'
import { OutsideLink } from '@/design/foundation/text/OutsideLink'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { SiteGuard } from '@/runtime/page/SiteGuard'
import { useApp } from '@/runtime/session/AppStateProvider'
import { isDesktopPackage } from '@/runtime/settings/settings'
import { describeAnswer } from '@/runtime/site/describeAnswer'
import { useUnit } from '@/runtime/site/UnitProvider'
import { isUnitGeneration, UnitGeneration } from '@/unit/site/generations'
import { getFailedNetworkAddress } from '@/unit/site/networkAddresses'
import { findNetworkWarnings } from '@/unit/site/networkWarnings'
import { getUnitLabel, isSameAddress, type UnitRecord } from '@/unit/site/unitRecord'
import { UnitProtocol } from '@/unit/wire/urls'
import { InfoLine } from './UnitInfoDataItem'
import { UnitSoftwareInfo, UnitUpdateStatus } from './UnitSoftwareInfo'
import { ConnectedUnitInfo, OfflineUnitInfo, UnitMinimalInfo, type UnitRowsProps } from './unitRows'

export function SiteInformation() {
  return (
    <SiteGuard>
      <UnitInformationPanel />
    </SiteGuard>
  )
}

/** The site, and then each of its networks, or only that of `unit`. */
export function UnitInformationPanel({ unit }: { unit?: UnitRecord }) {
  const { t } = useTranslation()
  const theme = useTheme()
  const [{ xmlBackendIp }] = useApp()
  const { units, unitInfo, allNetworks } = useUnit()
  const [loginUnit] = units
  if (!loginUnit) return null

  const warnings = findNetworkWarnings(units, unitInfo, xmlBackendIp)
  const networks = allNetworks.filter(({ addr }) => !unit || isSameAddress(addr, unit.unit_addr))
  const { xs, sm, lg } = spacingPx(theme)
  const styles = { sectionContent: { maxWidth: 750, p: `${xs} ${sm} ${lg}` } }

  return (
    <Accordion styles={{ root: { minHeight: '100%', bg: theme.palette.common.white } }}>
      <AccordionSection name={t('t3125')} defaultOpen styles={styles}>
        <InfoLine>
          <span>
            <b>{t('t3826')}</b> {t('t3523')}
          </span>
        </InfoLine>
        <ConnectedUnitInfo
          unit={loginUnit}
          unitInfo={unitInfo}
          connectedIpNotFound={warnings.connectedIpNotFound}
        />
      </AccordionSection>
      {networks.map((network) => (
        <AccordionSection
          key={network.addr}
          name={getUnitLabel(network)}
          defaultOpen
          styles={styles}
        >
          <section aria-label={getUnitLabel(network)}>
            <NetworkInformation {...{ network, loginUnit, warnings }} />
          </section>
        </AccordionSection>
      ))}
    </Accordion>
  )
}

type NetworkProps = Omit<UnitRowsProps, 'unit'>

function NetworkInformation(props: NetworkProps) {
  const { t } = useTranslation()
  const { units, failedNetworks } = useUnit()
  const { addr, error } = props.network
  const unit = error ? undefined : units.find(({ unit_addr }) => isSameAddress(unit_addr, addr))

  const failed = failedNetworks.find(({ network }) => network.addr === addr)
  if (failed) {
    const answer = describeAnswer(failed.error, t)
    return (
      <>
        {answer ? <InfoLine status="error">{answer}</InfoLine> : <FailedNetworkLink {...props} />}
        <OfflineUnitInfo {...props} />
      </>
    )
  }
  // Before the generation is looked at: a network that was never asked is not online.
  if (!unit) {
    return (
      <>
        <InfoLine status="warning">{t('t3124')}</InfoLine>
        <UnitSoftwareInfo {...props} />
      </>
    )
  }
  if (isUnitGeneration(units, [UnitGeneration.G08])) {
    return (
      <>
        <InfoLine status="success">{t('t564')}</InfoLine>
        <UnitMinimalInfo unit={unit} {...props} />
      </>
    )
  }
  return (
    <>
      <UnitUpdateStatus unit={unit} />
      <UnitSoftwareInfo unit={unit} {...props} />
    </>
  )
}

function FailedNetworkLink({ network, loginUnit }: NetworkProps) {
  const { t } = useTranslation()
  const [{ protocol }] = useApp()
  const address = getFailedNetworkAddress(network, loginUnit, protocol)
  return (
    <InfoLine status="error">
      <span>
        {t('t128')} - {t('t3324')} <OutsideLink href={address}>{address}</OutsideLink>
        {protocol !== UnitProtocol.http && !isDesktopPackage && `, ${t('t3325')}`}
      </span>
    </InfoLine>
  )
}
