import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { SkeletonBar } from '@/design/components/page-state/Skeleton'
import { A, Div } from '@/design/foundation/styling/primitives'
import { routes } from '@/runtime/routing/routes'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUnit } from '@/runtime/site/UnitProvider'
import { useSoftwareVersions } from '@/runtime/updates/useSoftwareVersions'
import { hasAuthBit, SYSTEM_ACCESS_BIT } from '@/unit/session/accessLevel'
import { isOlderGeneration } from '@/unit/site/generations'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { UpdateType } from '@/unit/updates/updateTypes'
import { InfoLine, type Status, UnitInfoDataItem } from './UnitInfoDataItem'
import { UnitRows, type UnitRowsProps } from './unitRows'

export function UnitUpdateStatus({ unit }: { unit: UnitRecord }) {
  const { t } = useTranslation()
  const { hasAccess, isOutdated, status, isFetchingCurrent, currentFetchError } = useSoftware(unit)

  // The unit may have gone away since the login, and is then not to be called online.
  if (currentFetchError) {
    return (
      <InfoLine testId="unit-status-info" status="error">
        {t('t4580')}
      </InfoLine>
    )
  }
  const text = t(hasAccess && !isOutdated ? 't564' : 't3124')
  return (
    <InfoLine
      testId="unit-status-info"
      status={status}
      warning={hasAccess ? undefined : t('t3483')}
    >
      {isFetchingCurrent ? <SkeletonBar height={20} width={160} /> : text}
    </InfoLine>
  )
}

export function UnitSoftwareInfo(props: UnitRowsProps) {
  const { t } = useTranslation()
  const { hasAccess, isOutdated, status, isFetchingCurrent, latestVersion, currentVersions } =
    useSoftware(props.unit)
  const label = t('t3077', { updateType: 'SW' })
  const version = hasAccess && (currentVersions.softwareVersion || props.unit?.software)
  const updateWarning = isOutdated ? t('t3321', { latestVersion }) : undefined

  return (
    <Div testId="individual-unit-info">
      <UnitInfoDataItem
        label={isOutdated ? `${label} (${t('t3072')})` : label}
        value={version || t('t520')}
        isLoading={isFetchingCurrent}
        status={status}
        warning={hasAccess ? updateWarning : t('t3483')}
      />
      <UnitInfoDataItem
        label={t('t886')}
        value={currentVersions.orbosVersion}
        isLoading={isFetchingCurrent}
      />
      <UnitRows {...props} />
      {isOutdated && (
        <InfoLine>
          <span>
            {t('t3114')}{' '}
            <A
              as={Link}
              to={routes.pages.system.softwareManagement}
              color="inherit"
              fontWeight="bold"
              textDecoration="underline"
            >
              {t('t3115')}
            </A>
          </span>
        </InfoLine>
      )}
    </Div>
  )
}

function useSoftware(unit: UnitRecord | undefined) {
  const { user } = useAuth()
  const { getFirstValidUrl } = useUnit()
  // The older generations export no versions, and the server's packages are not for them.
  const type = isOlderGeneration([unit]) ? UpdateType.Q47 : UpdateType.SPK
  const versions = useSoftwareVersions(type, getFirstValidUrl(unit), user)

  const isOutdated = versions.latestComparison === 'larger'
  const status: Status | undefined =
    versions.latestComparison && (isOutdated ? 'warning' : 'success')
  const hasAccess = hasAuthBit(user?.authtype, SYSTEM_ACCESS_BIT)
  return { ...versions, hasAccess, isOutdated, status }
}
