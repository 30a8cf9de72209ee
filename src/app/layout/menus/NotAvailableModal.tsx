import { useTranslation } from 'react-i18next'
import { Modal } from '@/design/foundation/modal/Modal'
import { ModalHeader } from '@/design/foundation/modal/ModalHeader'
import type { ModalProps } from '@/runtime/modals/ModalProvider'

export function NotAvailableModal({ title, ...modal }: ModalProps & { title: string }) {
  const { t } = useTranslation()
  return (
    <Modal {...modal} header={<ModalHeader title={title} />}>
      {t('t4011')}
    </Modal>
  )
}
