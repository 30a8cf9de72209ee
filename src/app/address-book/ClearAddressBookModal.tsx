import { useTranslation } from 'react-i18next'
import { useKeyPress } from '@/design/foundation/hooks/useKeyPress'
import { Modal } from '@/design/foundation/modal/Modal'
import { P } from '@/design/foundation/styling/primitives'
import { useNotices } from '@/runtime/hooks/useNotices'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { clearAddressBook } from '@/unit/address-book/entries'
import { SMALL_DIALOG } from './dialogLook'

export function ClearAddressBookModal({
  onCleared,
  ...modal
}: ModalProps & { onCleared: () => void }) {
  const { t } = useTranslation()
  const { attempt, showSuccess } = useNotices()

  const confirm = () =>
    attempt(() => {
      clearAddressBook()
      onCleared()
      showSuccess('t3512')
      modal.onClose()
    })

  // Neither Enter on "Cancel" nor the still held Enter that opened the dialog may wipe the book.
  useKeyPress('Enter', ({ target, repeat }) => {
    if (repeat) return
    if (target instanceof HTMLButtonElement) target.click()
    else void confirm()
  })

  return (
    <Modal
      {...modal}
      {...SMALL_DIALOG}
      testId="login-confirmation-modal"
      header={<Modal.Header title={t('t3499')} testId="login-confirmation-modal-header" />}
      actionButtons={[
        { children: t('t45'), variant: 'secondary', onClick: modal.onClose },
        { children: t('t2215'), variant: 'strong', onClick: confirm },
      ]}
    >
      <P mt={0} mb={2}>
        {t('t3519')}
      </P>
      <P m={0}>{t('t186')}</P>
    </Modal>
  )
}
