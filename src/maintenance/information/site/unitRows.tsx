import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'
import { Div } from '@/design/foundation/styling/primitives'
import { findAddresses, findConnectedIp } from '@/unit/site/networkAddresses'
import type { UnitNetworkInfo } from '@/unit/site/networks'
import type { NetworkWarnings } from '@/unit/site/networkWarnings'
import type { UnitNetwork, UnitRecord } from '@/unit/site/unitRecord'
import { UnitInfoDataItem } from './UnitInfoDataItem'

export interface UnitRowsProps {
  /** None for a network that the site could not load. */
  unit?: UnitRecord
  /** Its lists tell the addresses of a network without a unit. */
  loginUnit: UnitRecord
  network: UnitNetwork
  warnings: NetworkWarnings
}

/** What a unit is called and how it is reached. */
export function UnitRows({ unit, loginUnit, network, warnings }: UnitRowsProps) {
  const { t } = useTranslation()
  const { internal, external } = findAddresses(unit ?? loginUnit, network.addr)
  return (
    <>
      <KnownItem label={t('t889')} value={unit ? unit.unit_name : network.name} />
      <KnownItem label={t('t355')} value={unit?.sys_model_name} />
      <KnownItem label={t('t883')} value={unit?.sys_model_name} />
      <KnownItem
        label={t('t887')}
        value={unit?.macAddr}
        warning={warnings.macAddrSameForMasterSlaveUnits ? t('t3311') : undefined}
      />
      <UnitInfoDataItem
        label={t('t3306')}
        value={internal?.ip}
        warning={warnings.publicIpInInternalUnit ? t('t3295') : undefined}
      />
      <UnitInfoDataItem label={t('t3323')} value={internal?.port} />
      <UnitInfoDataItem label={t('t3307')} value={external?.ip} />
      <UnitInfoDataItem label={t('t3322')} value={external?.port} />
    </>
  )
}

export function UnitMinimalInfo(props: UnitRowsProps) {
  return (
    <Div testId="individual-unit-min-info">
      <UnitRows {...props} />
    </Div>
  )
}

export function OfflineUnitInfo(props: Omit<UnitRowsProps, 'unit'>) {
  return (
    <Div testId="offline-unit-info">
      <UnitRows {...props} />
    </Div>
  )
}

interface ConnectedUnitInfoProps {
  unit: UnitRecord
  unitInfo: UnitNetworkInfo | undefined
  connectedIpNotFound: boolean
}

export function ConnectedUnitInfo({ unit, unitInfo, connectedIpNotFound }: ConnectedUnitInfoProps) {
  const { t } = useTranslation()
  return (
    <Div testId="unit-min-software-info">
      <KnownItem label={t('t3320')} value={unit.store_name} />
      <KnownItem label={t('t887')} value={unit.macAddr} />
      <UnitInfoDataItem
        label={t('t3305')}
        value={findConnectedIp(unit, unitInfo)}
        warning={connectedIpNotFound ? t('t3297') : undefined}
      />
    </Div>
  )
}

/** Left out when it has no value. */
function KnownItem(props: ComponentProps<typeof UnitInfoDataItem>) {
  return props.value ? <UnitInfoDataItem {...props} /> : null
}
