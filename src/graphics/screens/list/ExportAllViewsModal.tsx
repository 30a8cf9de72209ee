/*
 * Asks before exporting all views, then calls onExport and turns at once into a message with
 * nothing but a close button. The single state, hasStarted, is not reset while the dialog is
 * mounted, so the start button does not come back until it is opened anew.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { WorkProgress } from '@/design/components/progress/WorkProgress'
import { Modal } from '@/design/foundation/modal/Modal'
import { P } from '@/design/foundation/styling/primitives'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { NARROW_DIALOG } from '../save/UnitWorkDialog'

/** Does not wait for the export, which tells its own failure. */
export function ExportAllViewsModal(props: ModalProps & { onExport: () => void }) {
  const { isOpen, onClose, onExport } = props
  const { t } = useTranslation()
  const [hasStarted, setStarted] = useState(false)
  // Shared by both states, which add their own text and variant: the secondary button beside the
  // start button before, the sole primary one after. Closing after the start does not stop the
  // export, since the dialog keeps no hold on it.
  const close = { testId: 'export-all-graphics-close-button', onClick: onClose }

  function start() {
    onExport()
    setStarted(true)
  }

  return (
    <Modal
      {...{ isOpen, onClose }}
      testId="export-allGraphics-modal"
      fillsPhone
      style={NARROW_DIALOG}
      header={<Modal.Header title={t('t2214')} testId="export-allGraphics-modal-header" />}
      actionButtons={
        hasStarted
          ? [{ ...close, children: t('t44'), variant: 'primary' }]
          : [
              { ...close, children: t('t45'), variant: 'secondary' },
              {
                children: t('t2214'),
                variant: 'primary',
                testId: 'export-all-graphics-button',
                onClick: start,
              },
            ]
      }
    >
      {hasStarted ? (
        <WorkProgress isWorking={false} text={t('t3785')} />
      ) : (
        <P textAlign="center">{t('t3521')}</P>
      )}
    </Modal>
  )
}
