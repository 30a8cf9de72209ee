import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useFeatureHub } from '@/runtime/flags/featureHub'
import type { FlagName } from '@/runtime/flags/flagClient'
import { useModal } from '@/runtime/modals/useModal'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import { routes } from '@/runtime/routing/routes'
import { isOlderGeneration, splitByCompatibility } from '@/unit/site/generations'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { UpdateType } from '@/unit/updates/updateTypes'
import { useUpdateWizard } from '../update/useUpdateWizard'
import { SoftwareUpdateCurrentInfo, type SystemTileEntry } from './SoftwareUpdateCurrentInfo'

const DiagnosticReportsModal = lazyComponent(
  async () => (await import('../diagnostics/DiagnosticReportsModal')).DiagnosticReportsModal,
)

interface SoftwareManagementProps {
  unit: UnitRecord
  userSystemAccess: boolean
  /** Leads to the desktop tool. */
  link?: string
}

export function SoftwareManagement({ unit, userSystemAccess, link }: SoftwareManagementProps) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { client } = useFeatureHub()
  const openWizard = useUpdateWizard()
  const [openReports] = useModal(DiagnosticReportsModal)
  const isOlder = isOlderGeneration([unit])
  const update = (updateType: UpdateType) => () => openWizard({ unit, updateType })

  const tiles = [
    { text: t('t2260'), icon: ICON.UPDATE, flag: 'SystemSWUpdate', action: update(UpdateType.SPK) },
    !isOlder && {
      text: t('t3023'),
      icon: ICON.OS_UPDATE,
      flag: 'SystemOSUpdate',
      action: update(UpdateType.LPK),
    },
    {
      text: t('t3024'),
      icon: ICON.EDF_UPDATE,
      flag: 'SystemEDFManagement',
      action: update(isOlder ? UpdateType.ED3 : UpdateType.EPK),
    },
    !isOlder && {
      text: t('t3130'),
      icon: ICON.DIAGNOSTIC,
      flag: 'SystemDiagnosticReport',
      action: openReports,
    },
    !isOlder && {
      text: t('t3133'),
      icon: ICON.DIAGNOSTIC,
      flag: 'SystemDiagnosticLog',
      action: () => navigate(`${routes.pages.diagnostics}/reports`),
    },
  ] satisfies (false | (Omit<SystemTileEntry, 'disabled'> & { flag: FlagName }))[]

  const isOutdated = splitByCompatibility([unit]).nonRecommendedUnits.length > 0
  return (
    <SoftwareUpdateCurrentInfo
      link={link}
      alertText={isOutdated ? t('t2267') : undefined}
      tiles={tiles
        .filter((tile) => tile !== false)
        .map((tile) => ({ ...tile, disabled: !userSystemAccess || !client.isEnabled(tile.flag) }))}
    />
  )
}
