import { useTranslation } from 'react-i18next'
import { Modal } from '@/design/foundation/modal/Modal'
import { saveFile } from '@/lib/saveFile'
import { useNotices } from '@/runtime/hooks/useNotices'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { buildAddressBookExport, buildAddressBookFileName } from '@/unit/address-book/exportFile'
import { SMALL_DIALOG } from './dialogLook'

export function ExportAddressBookModal({
  addressBookPassword,
  ...modal
}: ModalProps & { addressBookPassword: string }) {
  const { t } = useTranslation()
  const { attempt, showSuccess } = useNotices()

  const exportBook = () =>
    attempt(() => {
      saveAddressBookFile(JSON.stringify(buildAddressBookExport(addressBookPassword)))
      showSuccess('t3651')
      modal.onClose()
    })

  return (
    <Modal
      {...modal}
      {...SMALL_DIALOG}
      testId="login-export-modal"
      header={<Modal.Header title={t('t3463')} testId="login-export-modal-header" />}
      actionButtons={[
        {
          children: t('t45'),
          variant: 'secondary',
          testId: 'cancel-addressbook-passwords-export',
          onClick: modal.onClose,
        },
        {
          children: t('t2214'),
          variant: 'primary',
          testId: 'export-addressbook-passwords-btn',
          onClick: exportBook,
        },
      ]}
    >
      {t('t3503')}
    </Modal>
  )
}

function saveAddressBookFile(content: string) {
  saveFile(new Blob([content], { type: 'application/json' }), buildAddressBookFileName())
}
