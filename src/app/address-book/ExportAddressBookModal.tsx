/*
 * Confirms an export of the address book and then saves it as a JSON file. The password from the
 * caller goes to buildAddressBookExport, whose result is serialised and handed to saveFile.
 */
import { useTranslation } from 'react-i18next'
import { saveFile } from '@/lib/saveFile'
import { useNotices } from '@/runtime/hooks/useNotices'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { QuestionDialog } from '@/runtime/modals/QuestionDialog'
import { buildAddressBookExport, buildAddressBookFileName } from '@/unit/address-book/exportFile'
import { SMALL_DIALOG } from './dialogLook'

export function ExportAddressBookModal({
  addressBookPassword,
  ...modal
}: ModalProps & { addressBookPassword: string }) {
  const { t } = useTranslation()
  const { attempt, showSuccess } = useNotices()

  // The export is built before anything is reported, so if building throws there is no file and no
  // success message, and the dialog stays open.
  const exportBook = () =>
    attempt(() => {
      saveAddressBookFile(JSON.stringify(buildAddressBookExport(addressBookPassword)))
      showSuccess('t3651')
      modal.onClose()
    })

  return (
    <QuestionDialog
      {...modal}
      {...SMALL_DIALOG}
      testId="login-export-modal"
      title={t('t3463')}
      no={{ testId: 'cancel-addressbook-passwords-export' }}
      yes={{ testId: 'export-addressbook-passwords-btn', children: t('t2214') }}
      onConfirm={exportBook}
    >
      {t('t3503')}
    </QuestionDialog>
  )
}

/**
 * Wraps the text in a Blob typed as JSON; the file name is made at the moment of saving.
 */
function saveAddressBookFile(content: string) {
  saveFile(new Blob([content], { type: 'application/json' }), buildAddressBookFileName())
}
