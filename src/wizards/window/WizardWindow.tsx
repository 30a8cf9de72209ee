import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ConfigurationProvider } from '@/configuration/state/ConfigurationProvider'
import { Modal } from '@/design/foundation/modal/Modal'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { useLeaveGuard } from '@/runtime/routing/useLeaveGuard'
import { useSessionKeepAlive } from '@/runtime/session/keepAlive'
import { getUnitLabelText, type UnitRecord } from '@/unit/site/unitRecord'
import { WizardConfirmationModal } from './WizardConfirmationModal'

interface WizardWindowProps {
  unit: UnitRecord
  title: string
  description: string
  testId: string
  /** A click beside the window asks whether to close it, as Escape does. */
  closesOnOverlayClick?: boolean
  onClose: () => void
  /** Before `onClose`, when the user has confirmed that the wizard is to be given up. */
  onExit?: () => void
  actions: (askToClose: () => void) => ReactNode
  /** Stands in a column that has the height left by header and buttons. */
  children: ReactNode
}

/** The window of every wizard. It fills the page, and closes only after a question. */
export function WizardWindow(props: WizardWindowProps) {
  const { unit, title, testId, closesOnOverlayClick = false } = props
  const { t } = useTranslation()
  const { palette } = useTheme()
  const [isAsking, setAsking] = useState(false)
  const askToClose = () => setAsking(true)
  // The window covers the unit selector.
  const description = `${props.description} · ${getUnitLabelText(unit)}`
  useSessionKeepAlive()
  useSessionKeepAlive(unit)
  useLeaveGuard('hold')

  function giveUp() {
    props.onExit?.()
    props.onClose()
  }

  return (
    <ConfigurationProvider>
      <Modal
        isOpen
        fullPageSize
        testId={testId}
        onClose={askToClose}
        shouldCloseOnOverlayClick={closesOnOverlayClick}
        header={<Modal.Header {...{ title, description }} testId={`${testId}-header`} />}
        actions={props.actions(askToClose)}
        styles={{
          contentContainer: BODY,
          actionsContainer: { borderTop: `1px solid ${palette.divider}` },
        }}
      >
        {props.children}
      </Modal>
      {isAsking && (
        <WizardConfirmationModal
          isOpen
          title={t('t3382')}
          text={t('t3383')}
          subText={t('t3380')}
          handleOnOkClick={giveUp}
          onClose={() => setAsking(false)}
        />
      )}
    </ConfigurationProvider>
  )
}

const BODY = {
  position: 'relative',
  display: 'flex',
  flexDirection: 'column',
  flex: '1 1 0',
  minHeight: 0,
} as const
