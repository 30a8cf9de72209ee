import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useAuth } from '@/runtime/session/AuthProvider'
import { isUnit } from '@/runtime/site/siteEntries'
import { useUnit } from '@/runtime/site/UnitProvider'
import { useSoftwareVersions } from '@/runtime/updates/useSoftwareVersions'
import { hasAuthBit, SYSTEM_ACCESS_BIT } from '@/unit/session/accessLevel'
import type { getCurrentVersions } from '@/unit/updates/installedSoftware'
import { UpdateType } from '@/unit/updates/updateTypes'
import { VersionPanelFrame, type VersionPanelProps } from './VersionPanelFrame'

export interface SystemSoftwareUnitInfoProps extends VersionPanelProps {
  displayLatestVersion?: boolean
  overrideCurrentValue?: string
  /** Told the system software's version, for `SPK`, once it is known. */
  handleCurrentUnitSoftwareVersion?: (version: string) => void
}

type Part = { word?: string; field: keyof ReturnType<typeof getCurrentVersions> }

const PARTS: Partial<Record<UpdateType, Part>> = {
  SPK: { field: 'softwareVersion' },
  LPK: { word: 'Orbos', field: 'orbosVersion' },
  EPK: { word: 'Edf', field: 'edfVersion' },
}

/** The version panel of every unit that is not of generation G08, and of a failed network. */
export function SystemSoftwareUnitInfo(props: SystemSoftwareUnitInfoProps) {
  const { unit, updateType, overrideCurrentValue, handleCurrentUnitSoftwareVersion: report } = props
  const { displayLatestVersion = true, showUnitInfo = true } = props
  const { t } = useTranslation()
  const { user } = useAuth()
  const { getFirstValidUrl } = useUnit()
  const hasAccess = hasAuthBit(user?.authtype, SYSTEM_ACCESS_BIT)
  const part = PARTS[updateType]

  // A unit that has just restarted knows no session: it is asked only for what is shown.
  const isAsked = isUnit(unit) && part && !overrideCurrentValue
  const versions = useSoftwareVersions(
    updateType,
    isAsked ? getFirstValidUrl(unit) : undefined,
    user,
  )
  const installed = part && versions.currentVersions[part.field]

  useEffect(() => {
    if (updateType === UpdateType.SPK && installed) report?.(installed)
  }, [updateType, installed, report])

  const latest = {
    value: versions.latestFetchError ? t('t3044') : versions.latestVersion,
    isLoading: hasAccess && versions.isFetchingLatest,
  }
  return (
    <VersionPanelFrame
      {...props}
      showUnitInfo={showUnitInfo}
      word={part?.word}
      comparison={versions.latestComparison}
      current={{
        value: overrideCurrentValue || installed,
        isLoading: versions.isFetchingCurrent,
        toolTipMessage: !hasAccess && t('t3483'),
      }}
      latest={displayLatestVersion && (isUnit(unit) ? latest : {})}
      testIds={{ lines: 'system-software-unit-info' }}
    />
  )
}
