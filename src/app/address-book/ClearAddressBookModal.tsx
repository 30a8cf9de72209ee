/*
 * Asks for confirmation and then clears the address book. Confirming runs its steps in order
 * inside `attempt`, so an error in clearing leaves the dialog open and shows no success.
 */
import { useTranslation } from 'react-i18next'
import { P } from '@/design/foundation/styling/primitives'
import { useNotices } from '@/runtime/hooks/useNotices'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { QuestionDialog } from '@/runtime/modals/QuestionDialog'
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
      // Comes after the clearing, so that a caller who reads the book again finds it cleared.
      onCleared()
      showSuccess('t3512')
      modal.onClose()
    })

  return (
    <QuestionDialog
      {...modal}
      {...SMALL_DIALOG}
      confirmsOnEnter
      testId="login-confirmation-modal"
      title={t('t3499')}
      yes={{ children: t('t2215'), variant: 'strong' }}
      onConfirm={confirm}
    >
      <P mt={0} mb={2}>
        {t('t3519')}
      </P>
      <P m={0}>{t('t186')}</P>
    </QuestionDialog>
  )
}
