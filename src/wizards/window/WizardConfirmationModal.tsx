import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { QuestionDialog } from '@/runtime/modals/QuestionDialog'
import { DialogMessage } from './DialogMessage'

interface WizardConfirmationModalProps extends ModalProps {
  title: string
  text: string
  subText: string
  handleOnOkClick: () => void
  /** For the Cancel button only: Escape calls no handler. */
  handleOnCancelClick?: () => void
  /** The texts are two lines of equal rank. */
  isSuctionGroupScreen?: boolean
}

export function WizardConfirmationModal(props: WizardConfirmationModalProps) {
  const { isOpen, onClose, title, text, subText, isSuctionGroupScreen } = props
  const { t } = useTranslation()
  const { palette } = useTheme()

  const answerWith = (handle?: () => void) => () => {
    handle?.()
    onClose()
  }

  return (
    <QuestionDialog
      {...{ isOpen, title }}
      testId="wizard-confirmation-modal"
      showCloseButton={false}
      no={{
        testId: 'refrig-wizardModal-close-button',
        onClick: answerWith(props.handleOnCancelClick),
      }}
      yes={{ testId: 'refrig-wizardModal-ok-button', children: t('t74') }}
      onConfirm={answerWith(props.handleOnOkClick)}
      onClose={onClose}
      shouldCloseOnOverlayClick={false}
    >
      <DialogMessage>
        <Div testId="wizard-close-icon-div" color={palette.warning.main}>
          <Icon glyph={ICON.WARNING} size={64} />
        </Div>
        <Div testId="wizard-close-label">{text}</Div>
        <Div
          testId="wizard-close-subText-label"
          color={isSuctionGroupScreen ? undefined : palette.text.secondary}
        >
          {subText}
        </Div>
      </DialogMessage>
    </QuestionDialog>
  )
}
