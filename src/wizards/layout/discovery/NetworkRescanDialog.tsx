/*
 * Starts a network scan as soon as the dialog mounts, follows its progress, then has the caller
 * read the result, closes and reports success. The steps run as one command, so a failure in any
 * of them reaches the same handler. Once the signal is aborted, neither handler closes the dialog
 * or shows a notice.
 */
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { WorkProgress } from '@/design/components/progress/WorkProgress'
import { Modal } from '@/design/foundation/modal/Modal'
import { describeFailure, useNotices } from '@/runtime/hooks/useNotices'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { startNetworkRescan } from '@/unit/layout/commands'
import { NetworkScanStatus } from '@/unit/layout/enumerations'
import { type ScanProgress, UnitWorkError, waitForNetworkScan } from '@/unit/layout/waits'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { isXmlError } from '@/unit/wire/xmlError'
import { SMALL_DIALOG } from '../../window/DialogMessage'
import { ERROR_NOTICE } from '../../window/useFailureNotice'
import { useWizardSignal } from '../../window/useWizardSignal'
import { useLayoutTarget } from '../useLayoutTarget'

interface NetworkRescanDialogProps extends ModalProps {
  unit: UnitRecord
  title: string
  /** Takes the result into the wizard, unless the dialog has been closed by then. */
  readScan: (isCancelled: () => boolean) => Promise<void>
}

const STAGE_TEXTS = { scanning: 't509', verifying: 't510' }

/** Has the unit scan its networks. Escape ends the waiting; the unit scans on. */
export function NetworkRescanDialog(props: NetworkRescanDialogProps) {
  const { isOpen, onClose, title } = props
  const { t } = useTranslation()
  const { showError, showSuccess } = useNotices()
  const target = useLayoutTarget(props.unit)
  const getSignal = useWizardSignal()
  const isCancelled = () => getSignal().aborted
  // Undefined until the first progress arrives; a general text is shown up to then.
  const [progress, setProgress] = useState<ScanProgress>()

  // The job object is shared by the command and its failure handler. Its flag is how the handler
  // learns whether the error came before or after the unit accepted the scan.
  const { run } = useUserCommand(
    async (job: { hasStarted?: boolean }) => {
      const { scanning } = await startNetworkRescan(target)
      // An answer with no `scanning` value passes as accepted. Any other value must equal SCANNING
      // as a number, or the scan counts as refused.
      if (scanning && Number(scanning) !== NetworkScanStatus.SCANNING) throw new UnitWorkError()
      job.hasStarted = true
      await waitForNetworkScan(target, setProgress, isCancelled)
      // The wait may have outlasted the dialog, so the check is repeated here. The same function
      // goes along to `readScan`, which asks again after its fetch.
      if (!isCancelled()) await props.readScan(isCancelled)
    },
    {
      failureNotice: false,
      onSuccess() {
        if (isCancelled()) return
        onClose()
        showSuccess('t3350', { title: 't3123' })
      },
      onFailure(error, { hasStarted }) {
        if (isCancelled()) return
        onClose()
        // A `UnitWorkError`, or an XML error before the start, gives only the general text. Any
        // other error before the start adds a fixed reason. After the start, an XML error is
        // described like the rest: the same error thus reads differently on either side of
        // `hasStarted`.
        const hasNoReason = error instanceof UnitWorkError || (!hasStarted && isXmlError(error))
        if (hasNoReason) return showError('t3348', ERROR_NOTICE)
        const reason = hasStarted ? describeFailure(error, t) : 't4771'
        showError(reason, { ...ERROR_NOTICE, title: 't3348' })
      },
    },
  )
  // Each run gets a new object, so the flag of an earlier run cannot carry over.
  useEffect(() => void run({}), [run])

  return (
    <Modal
      {...{ isOpen, onClose }}
      shouldCloseOnOverlayClick={false}
      style={SMALL_DIALOG}
      header={<Modal.Header title={title} showCloseButton={false} />}
    >
      <WorkProgress
        isWorking
        testId="rescan-status"
        text={
          progress ? `${t(STAGE_TEXTS[progress.stage])} ${t('t963')} ${progress.node}` : t('t3345')
        }
      />
    </Modal>
  )
}
