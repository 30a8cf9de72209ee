import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useNotices } from '@/runtime/hooks/useNotices'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { downloadSystemReport } from '@/unit/reports/systemReport'
import { answersKnock } from '@/unit/site/absentUnits'
import { isNewerGeneration, unitOrSite } from '@/unit/site/generations'
import { getUnitLabelText, type UnitRecord } from '@/unit/site/unitRecord'
import { getUnitUrl } from '@/unit/site/unitUrls'
import { ReportDialog } from './ReportDialog'

export function SystemReportModal({ isOpen, onClose }: ModalProps) {
  const { t } = useTranslation()
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const { units } = useUnit()
  const { showError } = useNotices()

  async function download(unit: UnitRecord) {
    const unitUrl = getUnitUrl(url, unit)
    if (!(await answersKnock(unitUrl))) return undefined
    return downloadSystemReport(unitUrl, user, isNewerGeneration(unitOrSite(unit, units)))
  }

  const { run, isRunning } = useUserCommand(
    (units: UnitRecord[]) => Promise.all(units.map(download)),
    {
      onSuccess(replies, units) {
        for (const unit of units.filter((_, place) => !replies[place])) {
          showError(`${getUnitLabelText(unit)}: ${t('t3134')}`)
        }
      },
    },
  )

  return (
    <ReportDialog
      {...{ isOpen, onClose, isRunning }}
      testId="system-report-modal"
      glyph={ICON.COG}
      title={t('t2269')}
      onDownload={run}
    />
  )
}
