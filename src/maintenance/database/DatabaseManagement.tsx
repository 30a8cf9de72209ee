/*
 * Offers two tiles for a unit's database: one opens the export dialog, the other the update
 * wizard, with an update type that is worked out here from the unit. Neither does any work on the
 * database itself.
 */
import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useBusyDialog } from '@/runtime/modals/BusyDialog'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { isUpdateForUnit, UpdateType } from '@/unit/updates/updateTypes'
import { SoftwareUpdateCurrentInfo } from '../system/SoftwareUpdateCurrentInfo'
import { useUpdateWizard } from '../update/useUpdateWizard'
import { ExportDatabaseModal } from './ExportDatabaseModal'

interface DatabaseManagementProps {
  /** The unit that the system page shows. Both dialogs start with it. */
  unit: UnitRecord
  /**
   * Bears on the import tile alone. Without it the export can still be opened, unless disabled is
   * set.
   */
  userSystemAccess: boolean
  disabled: boolean
  link?: string
}

export function DatabaseManagement(props: DatabaseManagementProps) {
  const { unit, userSystemAccess, disabled, link } = props
  const { t } = useTranslation()
  // A narrowed window takes this pane away, and must not take a running export along.
  const [openExport] = useBusyDialog(ExportDatabaseModal)
  const openWizard = useUpdateWizard()
  // One test decides both the update type and the flag that the wizard gets, so the two cannot
  // disagree: Q47 goes with true, DPK with false.
  const isHM60 = isUpdateForUnit(UpdateType.Q47, unit)
  const updateType = isHM60 ? UpdateType.Q47 : UpdateType.DPK

  return (
    <SoftwareUpdateCurrentInfo
      link={link}
      tiles={[
        { text: t('t2268'), icon: ICON.DB_EXPORT, action: () => openExport({ unit }), disabled },
        {
          text: t('t3037'),
          icon: ICON.DB_IMPORT,
          action: () => openWizard({ unit, updateType, isHM60 }),
          disabled: disabled || !userSystemAccess,
        },
      ]}
    />
  )
}
