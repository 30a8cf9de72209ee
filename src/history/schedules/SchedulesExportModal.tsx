/*
 * Offers the schedule rows it is handed as a CSV or a PDF file. The CSV is built and saved at once
 * on a click. The PDF is rendered asynchronously, so it runs as a user command, whose running
 * state disables its button and shows a spinner. Both files share one title, and both take their
 * columns from the same column set.
 */
import { format } from 'date-fns'
import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { chunkArray } from '@/lib/lists'
import { saveFile } from '@/lib/saveFile'
import { useNotices } from '@/runtime/hooks/useNotices'
import { ActionDialog, BUTTON_SPINNER } from '@/runtime/modals/ActionDialog'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { formatSchedulesCsv, getCellText, SCHEDULE_COLUMNS } from '@/unit/schedules/scheduleColumns'
import type { ScheduleColumnSet } from '@/unit/schedules/scheduleKinds'
import type { ScheduleRow } from '@/unit/schedules/scheduleRows'
import { renderPdf } from '../pdf/renderPdf'

interface SchedulesExportModalProps extends ModalProps {
  rows: ScheduleRow[]
  columns: ScheduleColumnSet
  storeName: string
  scheduleName: string
}

/**
 * Each PDF page takes up to this many rows: 70 rows make pages of 33, 33 and 4.
 */
const ROWS_PER_PAGE = 33

/** Saves the rows that are shown; nothing is asked of the unit. */
export function SchedulesExportModal(props: SchedulesExportModalProps) {
  const { isOpen, onClose, rows, columns, storeName, scheduleName } = props
  const { t } = useTranslation()
  const { spacing } = useTheme()
  const { user } = useAuth()
  const { showError } = useNotices()
  // Each white-space character of the schedule name becomes one underscore, so `Zone 1` gives
  // `Zone_1`, and two spaces give two underscores. The store name goes in as it is.
  const title = [
    storeName,
    scheduleName.replace(/\s/g, '_'),
    format(new Date(), 'dd-MM-yyyy'),
  ].join('_')

  function exportCsv() {
    const text = formatSchedulesCsv(rows, columns)
    saveFile(new Blob([text], { type: 'text/csv;charset=utf-8' }), `${title}.csv`)
  }

  // Cells and column titles both follow the order of `fields`, so a value stands under its own
  // title. The first part of each pair picks the cell, the second is the key of the translated
  // heading.
  async function exportPdf() {
    const fields = SCHEDULE_COLUMNS[columns]
    const cells = rows.map((row) => fields.map(([key]) => getCellText(row, key)))
    const document = {
      title,
      columns: fields.map(([, key]) => ({ title: t(key) })),
      pages: chunkArray(cells, ROWS_PER_PAGE),
      footerFont: 'Roboto' as const,
    }
    // Saving waits for the rendering: if that rejects, no file is saved and `onFailure` below
    // shows the notice.
    saveFile(await renderPdf('list', document, user?.language), `${title}.pdf`)
  }
  const pdf = useUserCommand(exportPdf, {
    failureNotice: false,
    onFailure: () => showError('t3890'),
  })

  return (
    <ActionDialog
      {...{ isOpen, onClose }}
      testId="schedules-export-modal"
      glyph={ICON.CALENDAR}
      title={t('t917')}
      description={t('t918')}
      width={420}
      isBusy={false}
      buttons={[
        {
          testId: 'schedule-closeModal-button',
          variant: 'tertiary',
          children: t('t45'),
          onClick: onClose,
        },
      ]}
    >
      <Div display="grid" style={{ gap: spacing.sm }}>
        <Button {...CHOICE} testId="schedule-exportCSV-button" onClick={exportCsv}>
          {t('t919')}
        </Button>
        <Button
          {...CHOICE}
          testId="schedule-modalSubmit-button"
          keepsFocus
          disabled={pdf.isRunning || rows.length === 0}
          frontComponent={pdf.isRunning && BUTTON_SPINNER}
          onClick={() => void pdf.run()}
        >
          {t(pdf.isRunning ? 't920' : 't921')}
        </Button>
      </Div>
    </ActionDialog>
  )
}

/**
 * Standing below the component is fine, because it is read when the component renders, after the
 * module has been evaluated.
 */
const CHOICE = { variant: 'primary', width: '100%', height: 44, m: 0, py: 0 } as const
