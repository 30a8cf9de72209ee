/*
 * Holds the two dialogs of a node download: one asks a yes-or-no question before, the other shows
 * progress. Neither keeps state; the caller opens them through isOpen and hears back through
 * onAnswer or onDismiss. Both ignore clicks on the overlay, so a stray click cannot end them, and
 * they share one width and one centred body.
 */
import { useTranslation } from 'react-i18next'
import { Spinner } from '@/design/foundation/feedback/Spinner'
import { Modal } from '@/design/foundation/modal/Modal'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { SpinnerSize } from '@/design/foundation/theme/spinnerSize'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { QuestionDialog } from '@/runtime/modals/QuestionDialog'
import { StaleWarning } from '@/runtime/page/PollDisplay'

/** It can be closed only with `onDismiss`, which says that the unit has stopped answering. */
export function DownloadProgressModal({
  isOpen,
  lines,
  onDismiss,
}: ModalProps & { lines: readonly string[]; onDismiss?: () => void }) {
  const { t } = useTranslation()
  // Whether onDismiss is given switches the whole dialog. Without it there is no close button and
  // the spinner turns; with it the warning and the button appear and the spinner stops. The first
  // line stands above the spinner and the second below it, and a missing one leaves an empty
  // paragraph.
  return (
    <Modal
      testId="download-progress-modal"
      isOpen={isOpen}
      onClose={onDismiss}
      shouldCloseOnOverlayClick={false}
      style={WIDTH}
      header={
        <Modal.Header
          testId="download-progress-modal-header"
          title={t('t4909')}
          showCloseButton={Boolean(onDismiss)}
        />
      }
    >
      {onDismiss && <StaleWarning>{t('t4100')}</StaleWarning>}
      <Body role="status" minHeight={168}>
        <p>{lines[0]}</p>
        <Spinner size={SpinnerSize.small} stopAnimation={Boolean(onDismiss)} />
        <p>{lines[1]}</p>
      </Body>
    </Modal>
  )
}

export function PollingSuspensionModal({
  isOpen,
  onAnswer,
}: ModalProps & { onAnswer: (shallUpload: boolean) => void }) {
  const { t } = useTranslation()
  // Closing the dialog answers false, so the caller gets an answer that way too and need not treat
  // closing as a third case.
  return (
    <QuestionDialog
      confirmsOnEnter
      testId="polling-suspension-modal"
      isOpen={isOpen}
      title={t('t3778')}
      no={{ children: t('t299') }}
      yes={{ children: t('t298') }}
      onConfirm={() => onAnswer(true)}
      onClose={() => onAnswer(false)}
      shouldCloseOnOverlayClick={false}
      style={WIDTH}
    >
      <Body minHeight={78}>
        <p>{t('t3779')}</p>
        <p>{t('t3780')}</p>
      </Body>
    </QuestionDialog>
  )
}

const WIDTH = { content: { width: 500 } }

const Body = styled(Div)`
  display: flex;
  flex-direction: column;
  justify-content: center;
  gap: ${({ theme }) => theme.spacing.sm}px;
  font-size: ${({ theme }) => theme.typography.fontSizeLarge};
  text-align: center;

  p {
    margin: 0;
  }
`
