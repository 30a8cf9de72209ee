import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { WorkProgress } from '@/design/components/progress/WorkProgress'
import { Button } from '@/design/foundation/buttons/Button'
import { Modal } from '@/design/foundation/modal/Modal'
import { styled } from '@/design/foundation/styling/styled'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { useLeaveGuard } from '@/runtime/routing/useLeaveGuard'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { useUnit } from '@/runtime/site/UnitProvider'
import {
  exportHistoryCsv,
  exportHistoryHst,
  exportHistoryPdf,
  type HistorySelection,
} from './historyExports'

interface HistoryExportModalProps extends ModalProps, HistorySelection {
  hasChart: boolean
}

const FORMS = [
  { label: 't3854', write: exportHistoryHst, needsChart: false },
  { label: 't416', write: exportHistoryCsv, needsChart: false },
  { label: 't921', write: exportHistoryPdf, needsChart: true },
]
type Form = (typeof FORMS)[number]

/** No history, too much of it, and somebody else's: they say more than that the export failed. */
const TOLD_FAILURES = ['t442', 't4404', 't5215']
const BUTTON = { block: true, height: 44, py: 0, keepsFocus: true }

export function HistoryExportModal(props: HistoryExportModalProps) {
  const { isOpen, onClose, hasChart, ...selection } = props
  const { t } = useTranslation()
  const { spacing } = useTheme()
  const { user } = useAuth()
  const { units, currentUnit } = useUnit()
  const [form, setForm] = useState<Form>()
  const closeButton = useRef<HTMLButtonElement>(null)
  const { run, isRunning, error } = useUserCommand(
    ({ write }: Form) => write({ ...selection, user, units, store: currentUnit ?? {}, t }),
    { failureNotice: false },
  )
  // Back would take the dialog away, and with it the word that the export has failed.
  useLeaveGuard(isRunning && 'hold')

  function start(form: Form) {
    setForm(form)
    closeButton.current?.focus()
    void run(form)
  }

  function drawBody() {
    if (!form) return <Choice hasChart={hasChart} onChoose={start} />
    if (error) {
      const key = TOLD_FAILURES.find((key) => error instanceof Error && error.message === key)
      return <WorkProgress hasFailed text={t(key ?? 't3890')} testId="export-failed-message" />
    }
    const text = `${t(form.label)} ${t(isRunning ? 't3852' : 't3853')}`
    return <WorkProgress isWorking={isRunning} text={text} />
  }

  const title = t('t4900')
  return (
    <Modal
      isOpen={isOpen}
      testId="history-export-modal"
      onClose={isRunning ? undefined : onClose}
      shouldCloseOnOverlayClick={false}
      style={{ content: { width: 'min(440px, 100vw - 32px)' } }}
      styles={{ actionsContainer: { padding: `${spacing.xs}px ${spacing.md}px ${spacing.md}px` } }}
      header={<Modal.Header title={title} showCloseButton={false} />}
      actions={
        <Button
          {...BUTTON}
          ref={closeButton}
          testId="export-cancel-ok-button"
          variant={form ? 'primary' : 'secondary'}
          disabled={isRunning}
          onClick={onClose}
        >
          {t(form ? 't44' : 't45')}
        </Button>
      }
    >
      <Body>{drawBody()}</Body>
    </Modal>
  )
}

function Choice({ hasChart, onChoose }: { hasChart: boolean; onChoose: (form: Form) => void }) {
  const { t } = useTranslation()
  const { palette } = useTheme()
  // The usual dark bubble would melt into the button above.
  const styles = { bubble: { bg: palette.grey[40], color: palette.text.primary } }
  return FORMS.map((form) => {
    const label = t(form.label)
    const isBarred = form.needsChart && !hasChart
    const message = (
      <>
        {t('t3866')} - <b>{label}</b>
      </>
    )
    const toolTip = { message, styles, testId: 'deviceMenu-tooltip' }
    return (
      <Button
        key={form.label}
        {...BUTTON}
        testId={`historyExport-${label}-button`}
        variant="primary"
        disabled={isBarred}
        toolTip={isBarred ? toolTip : undefined}
        onClick={() => onChoose(form)}
      >
        {label}
      </Button>
    )
  })
}

// As high in every state, so that a second click cannot land on a button that has moved there.
const Body = styled('div')`
  display: flex;
  flex-direction: column;
  justify-content: space-between;
  min-height: 156px;
`
