import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Radio } from '@/design/components/fields/Radio'
import { RadioGroup } from '@/design/components/fields/RadioGroup'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { saveFile } from '@/lib/saveFile'
import { useNotices } from '@/runtime/hooks/useNotices'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { readDevicesByKind } from '@/unit/devices/deviceLists'
import { DeviceKind } from '@/unit/devices/enumerations'
import {
  exportRefrigerationCsv,
  getRefrigerationReportName,
  REFRIGERATION_COLUMNS,
  toRefrigerationPages,
  toRefrigerationRows,
} from '@/unit/reports/refrigerationReport'
import { askEveryUnit, throwIfSessionLost } from '@/unit/site/askEveryUnit'
import { getUnitLabelText, type UnitRecord } from '@/unit/site/unitRecord'
import { renderPdf } from '../pdf/renderPdf'
import { printTable } from './printTable'
import { ReportDialog, ReportSection } from './ReportDialog'

const OUTPUTS = { PDF: 't921', CSV: 't919', Print: 't4422' }
const NO_DEVICES = 't3656'

export function RefrigerationReportModal({ isOpen, onClose }: ModalProps) {
  const { t } = useTranslation()
  const theme = useTheme()
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const { showError } = useNotices()
  const [output, setOutput] = useState<string>()

  /** Gives the last step, which hands the report out or tells why not: that is not for a later login. */
  async function prepareReport(units: UnitRecord[]) {
    const name = getRefrigerationReportName()
    const site = await askEveryUnit(units, (unit) =>
      readDevicesByKind([url, [unit], DeviceKind.REFRIG, user]),
    )
    throwIfSessionLost(site)
    // A report that lacked a unit would pass for whole.
    if (site.failures.size > 0) {
      const unread = [...site.failures.keys()].map(getUnitLabelText).join(', ')
      return () => showError(`${t('t4110', { units: unread })} ${t('t3890')}`)
    }
    const devices = [...site.answers.values()].flat()
    if (devices.length === 0) throw new Error(NO_DEVICES)

    const rows = toRefrigerationRows(devices, t)
    const columns = REFRIGERATION_COLUMNS.map(({ title, width }) => ({ title: t(title), width }))
    if (output === 'CSV') return () => exportRefrigerationCsv(rows, name)
    if (output === 'Print') return () => printTable(name, columns, rows)
    const pages = toRefrigerationPages(rows)
    const pdf = await renderPdf('list', { columns, pages }, user?.language)
    return () => saveFile(pdf, `${name}.pdf`)
  }
  const { run, isRunning } = useUserCommand(prepareReport, {
    onSuccess: (handOut) => handOut(),
    failureNotice: (error) =>
      error instanceof Error && error.message === NO_DEVICES ? NO_DEVICES : 't3890',
  })

  const radioLook = {
    boxSizing: 'border-box',
    minHeight: 40,
    px: spacingPx(theme).sm,
    color: theme.palette.text.primary,
  }
  return (
    <ReportDialog
      {...{ isOpen, onClose, isRunning }}
      testId="refrigeration-report-modal"
      glyph={ICON.REFRIGERATION}
      title={t('t230')}
      isIncomplete={!output}
      onDownload={run}
    >
      <ReportSection title={t('t3832')}>
        <RadioGroup
          horizontal
          name="report-export-options"
          onChange={({ target }) => setOutput(target.value)}
        >
          {Object.entries(OUTPUTS).map(([value, label]) => (
            <Radio key={value} value={value} label={t(label)} styles={{ root: radioLook }} />
          ))}
        </RadioGroup>
      </ReportSection>
    </ReportDialog>
  )
}
