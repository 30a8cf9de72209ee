import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Modal } from '@/design/foundation/modal/Modal'
import { Div } from '@/design/foundation/styling/primitives'
import { pause } from '@/lib/pause'
import { useNotices } from '@/runtime/hooks/useNotices'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import type { LoginUser } from '@/unit/session/user'
import { getUnitLabelText } from '@/unit/site/unitRecord'
import { failOnRefusal } from '@/unit/updates/refusal'
import { sendUpdateCommand } from '@/unit/updates/updateCommands'
import { SwUpgradeCmd } from '@/unit/wire/vocabulary'
import { isXmlError } from '@/unit/wire/xmlError'

interface SoftwareRollbackModalProps extends ModalProps {
  user: LoginUser | null
}

const ANSWER_PATIENCE_MS = 60_000

/** Orders the rollback once: a second one would bring back the version that was just left. */
export function SoftwareRollbackModal({ isOpen, onClose, user }: SoftwareRollbackModalProps) {
  const { t } = useTranslation()
  const { url } = useXmlUrl()
  const [loginUnit] = useUnit().units
  const { showWarning } = useNotices()
  const [isSent, setSent] = useState(false)
  const { run } = useUserCommand(
    () => {
      // Never broken off, lest the unit stop halfway.
      const command = failOnRefusal(sendUpdateCommand(url, user, SwUpgradeCmd.SOFTWARE_ROLLBACK))
      return Promise.race([command, pause(ANSWER_PATIENCE_MS).then(() => false)])
    },
    {
      onSuccess(isAnswered) {
        if (!isAnswered) showWarning('t5202', { seconds: 20 })
      },
      failureNotice: (error) => (isXmlError(error) ? undefined : (error as Error).message),
    },
  )

  function send() {
    setSent(true)
    void run()
  }

  return (
    <Modal
      {...{ isOpen, onClose }}
      testId="software-rollback-modal"
      header={<Modal.Header title={t('t926')} testId="software-rollback-modal-header" />}
      actionButtons={[
        {
          children: t('t925'),
          variant: 'primary',
          testId: 'software-rollback-button',
          disabled: isSent,
          keepsFocus: true,
          onClick: send,
        },
      ]}
    >
      {/* Not the unit that was last chosen on the system page. */}
      {loginUnit && <Div fontWeight="bold">{getUnitLabelText(loginUnit)}</Div>}
      {t('t927')}
    </Modal>
  )
}
