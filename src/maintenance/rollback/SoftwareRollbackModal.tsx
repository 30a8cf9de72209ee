import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Modal } from '@/design/foundation/modal/Modal'
import { Div } from '@/design/foundation/styling/primitives'
import { useNotices } from '@/runtime/hooks/useNotices'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import type { LoginUser } from '@/unit/session/user'
import { getUnitLabelText } from '@/unit/site/unitRecord'
import { rollBackSoftware } from '@/unit/updates/rollback'
import { isXmlError } from '@/unit/wire/xmlError'

interface SoftwareRollbackModalProps extends ModalProps {
  user: LoginUser | null
}

export function SoftwareRollbackModal({ isOpen, onClose, user }: SoftwareRollbackModalProps) {
  const { t } = useTranslation()
  const { url } = useXmlUrl()
  const [loginUnit] = useUnit().units
  const { showWarning } = useNotices()
  const [isSent, setSent] = useState(false)
  const { run } = useUserCommand(() => rollBackSoftware({ url, user }), {
    onSuccess(isAnswered) {
      if (!isAnswered) showWarning('t5202', { seconds: 20 })
    },
    failureNotice: (error) => (isXmlError(error) ? undefined : (error as Error).message),
  })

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
