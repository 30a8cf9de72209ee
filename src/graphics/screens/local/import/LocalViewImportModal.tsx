/*
 * Frames the import as one dialog whose content follows the provider's modalContentState. The
 * steps share their state through that provider and also hand it their buttons, which the frame
 * then draws. Closing from the frame or from a step goes through one close function, which reports
 * a possibly changed unit before it calls cancelCallBack.
 */
import type { ComponentType } from 'react'
import { useTranslation } from 'react-i18next'
import { Modal } from '@/design/foundation/modal/Modal'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import {
  GraphicLocalViewModalProvider,
  useLocalViewModal,
} from '../../../core/migration/GraphicLocalViewModalProvider'
import { toActionButtons } from '../../../core/migration/useDialogButtons'
import type { ModalContentState } from '../../../core/migration/useImportSteps'
import { LocalImportSelection } from './LocalImportSelection'
import { LocalImportStorage } from './LocalImportStorage'
import {
  LocalImportError,
  LocalImportFileStep,
  LocalImportIntro,
  LocalImportLoading,
  type StepProps,
} from './steps'

interface ImportProps extends Omit<StepProps, 'close'> {
  /** Called on closing, if anything was sent to the unit. */
  onUnitChanged: () => void
}

/**
 * Partial, so the compiler does not ask for an entry per state. A state without one leaves the
 * dialog's body empty.
 */
const STEPS: Partial<Record<ModalContentState, ComponentType<StepProps>>> = {
  initial: LocalImportIntro,
  import: LocalImportFileStep,
  loading: LocalImportLoading,
  importComplete: LocalImportSelection,
  storage: LocalImportStorage,
  error: LocalImportError,
}

/** Brings the local graphics of an archive into the free places of the login unit. */
export function LocalViewImportModal({ isOpen, onClose, ...step }: ModalProps & ImportProps) {
  // Closing unmounts the provider, so React state held in it does not carry over to the next
  // opening.
  if (!isOpen) return null
  return (
    <GraphicLocalViewModalProvider cancelCallBack={onClose}>
      <LocalImportContent {...step} />
    </GraphicLocalViewModalProvider>
  )
}

/**
 * A component of its own, because useLocalViewModal has to be called below the provider that
 * LocalViewImportModal renders.
 */
function LocalImportContent({ onUnitChanged, ...step }: ImportProps) {
  const { t } = useTranslation()
  const { modalContentState: state, buttonProps, cancelCallBack, fileList } = useLocalViewModal()
  const Step = STEPS[state]
  // While files are written and the unit restarts, the frame offers no way to close. The storage
  // step calls close through its own button once it is done.
  const isClosable = state !== 'storage'

  // Until a selection is confirmed fileList is empty, so cancelling earlier does not cause another
  // read of the list.
  function close() {
    // Also a failed import may have left files on the unit.
    if (fileList.length > 0) onUnitChanged()
    cancelCallBack()
  }

  return (
    <Modal
      isOpen
      testId="local-import-modal"
      onClose={isClosable ? close : undefined}
      header={<Modal.Header title={t('t3027')} showCloseButton={isClosable} />}
      fillsPhone
      style={{ content: { width: 400 } }}
      styles={{ contentContainer: { minHeight: 180, maxHeight: ['none', 400] } }}
      actionButtons={toActionButtons(buttonProps)}
    >
      {Step && <Step {...step} close={close} />}
    </Modal>
  )
}
