/*
 * Turns one day's HACCP report into a PDF on request and hands it to the browser as a download.
 * The click runs a command that renders the data from toHaccpPdfData, and its result lands in
 * state. An effect watching that state saves the file and then starts the timer that closes the
 * dialog. If the command fails, an alert takes the place of the button, while the dialog's own
 * button still closes it.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { Alert } from '@/design/foundation/feedback/Alert'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { saveFile } from '@/lib/saveFile'
import { ActionDialog, BUTTON_SPINNER } from '@/runtime/modals/ActionDialog'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { getHaccpPdfName, getHaccpStoreName } from '@/unit/reports/haccpRows'
import { renderPdf } from '../../pdf/renderPdf'
import { type HaccpDay, toHaccpPdfData } from './toHaccpPdfData'

/** Long enough to see the browser take the file. */
const CLOSING_DELAY_MS = 3000

export function HaccpExportModal({ isOpen, onClose, ...report }: ModalProps & HaccpDay) {
  const { t } = useTranslation()
  const { user } = useAuth()
  const theme = useTheme()
  const [pdf, setPdf] = useState<Blob>()
  const { run, isRunning, error } = useUserCommand(
    () => renderPdf('haccp', toHaccpPdfData(report, t), user?.language),
    { onSuccess: setPdf, failureNotice: false },
  )

  // In an effect, so that nothing is saved after "Cancel".
  const save = useEffectEvent((content: Blob) => {
    // As an effect event this sees the current report and onClose, yet neither has to be a
    // dependency of the effect. Otherwise a re-render of the parent with a new onClose would save
    // the file again.
    saveFile(content, getHaccpPdfName(getHaccpStoreName(report.records), report.day))
    return setTimeout(onClose, CLOSING_DELAY_MS)
  })
  useEffect(() => {
    const timer = pdf && save(pdf)
    // Closing the dialog by hand within the delay drops the timer, so onClose is not called a
    // second time. Before there is a PDF the timer is undefined, which clearTimeout ignores.
    return () => clearTimeout(timer)
  }, [pdf])

  // A finished PDF still counts as work: the button stays disabled from the click until the dialog
  // closes, so one opening cannot save the file twice.
  const isWorking = isRunning || pdf !== undefined
  return (
    <ActionDialog
      {...{ isOpen, onClose }}
      testId="haccp-export-modal"
      glyph={ICON.HACCP}
      title={t('t2214')}
      width={440}
      isBusy={false}
      buttons={[{ variant: 'tertiary', children: t('t45'), onClick: onClose }]}
    >
      {error ? (
        <Alert type="error" message={t('t3118')} />
      ) : (
        <Div display="grid" style={{ gap: spacingPx(theme).md }}>
          <Button
            testId="haccp-pdf-export"
            variant="primary"
            block
            height={44}
            py={0}
            keepsFocus
            disabled={isWorking}
            frontComponent={isWorking && BUTTON_SPINNER}
            onClick={() => void run()}
          >
            {t(isWorking ? 't920' : 't921')}
          </Button>
          {isWorking && <Alert type="info" message={t('t3120')} />}
        </Div>
      )}
    </ActionDialog>
  )
}
