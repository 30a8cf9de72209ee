import { useTranslation } from 'react-i18next'
import { useNotices } from '@/runtime/hooks/useNotices'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { useUnit } from '@/runtime/site/UnitProvider'
import { requireAnswer } from '@/unit/site/absentUnits'
import { getUnitLabelText, type UnitRecord } from '@/unit/site/unitRecord'
import { exportDebugLogs } from '@/unit/updates/updateCommands'

/** Saves the debug logs of units side by side. One that fails is named at once, and stops no other. */
export function useDebugLogExport() {
  const { t } = useTranslation()
  const { user } = useAuth()
  const { getFirstValidUrl } = useUnit()
  const { showError } = useNotices()
  const { run, isRunning } = useUserCommand(
    async (unit: UnitRecord, isOneOfMany: boolean) => {
      const url = getFirstValidUrl(unit)
      if (!url) throw new Error('The unit has no valid address')
      await requireAnswer(url)
      // Units may all give the same name, and the files arrive in any order.
      await exportDebugLogs(url, user, isOneOfMany ? `Unit${unit.unit_addr}_` : '')
    },
    {
      allowsOverlap: true,
      declinesLogout: true,
      failureNotice: false,
      onFailure: (_, unit) =>
        showError(`${getUnitLabelText(unit)}: ${t('t3134')}`, {
          testId: 'diagnosticsReport-notification',
        }),
    },
  )
  return {
    isExporting: isRunning,
    exportFrom: (units: readonly UnitRecord[]) =>
      Promise.all(units.map((unit) => run(unit, units.length > 1))),
  }
}
