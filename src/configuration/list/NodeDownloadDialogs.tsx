import { useTranslation } from 'react-i18next'
import { Spinner } from '@/design/foundation/feedback/Spinner'
import { useKeyPress } from '@/design/foundation/hooks/useKeyPress'
import { Modal } from '@/design/foundation/modal/Modal'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { SpinnerSize } from '@/design/foundation/theme/spinnerSize'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { StaleWarning } from '@/runtime/page/PollDisplay'

/** It can be closed only with `onDismiss`, which says that the unit has stopped answering. */
export function DownloadProgressModal({
  isOpen,
  lines,
  onDismiss,
}: ModalProps & { lines: readonly string[]; onDismiss?: () => void }) {
  const { t } = useTranslation()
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
  useKeyPress('Enter', ({ target, repeat }) => {
    if (repeat) return
    const button = target instanceof Element && target.closest<HTMLElement>('[role=dialog] button')
    if (button) button.click()
    else onAnswer(true)
  })
  return (
    <Modal
      testId="polling-suspension-modal"
      isOpen={isOpen}
      onClose={() => onAnswer(false)}
      shouldCloseOnOverlayClick={false}
      style={WIDTH}
      header={<Modal.Header testId="polling-suspension-modal-header" title={t('t3778')} />}
      actionButtons={[
        { variant: 'secondary', children: t('t299'), onClick: () => onAnswer(false) },
        { variant: 'primary', children: t('t298'), onClick: () => onAnswer(true) },
      ]}
    >
      <Body minHeight={78}>
        <p>{t('t3779')}</p>
        <p>{t('t3780')}</p>
      </Body>
    </Modal>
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
