import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { WorkProgress } from '@/design/components/progress/WorkProgress'
import { describeFailure, useNotices } from '@/runtime/hooks/useNotices'
import { BusyDialog } from '@/runtime/modals/BusyDialog'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { useReachedUnit } from '@/runtime/site/useReachedUnit'
import type { ConfigureReply, LayoutTarget } from '@/unit/layout/commands'
import { UnitWorkError, waitForConfiguration } from '@/unit/layout/waits'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { isAtWork, isXmlError } from '@/unit/wire/xmlError'
import { SMALL_DIALOG } from '../window/DialogMessage'
import { ERROR_NOTICE } from '../window/useFailureNotice'
import { useWizardSignal } from '../window/useWizardSignal'
import { WizardConfirmationModal } from '../window/WizardConfirmationModal'
import { flowOf } from './flows'
import { useLayoutTarget } from './useLayoutTarget'

interface LayoutFinishDialogProps extends ModalProps {
  unit: UnitRecord
  isHvac: boolean
  /** Whether the layout in the unit is still the one that the user began with. */
  hasUnitChanged: () => Promise<boolean>
  /** Sends the whole layout. */
  configure: (target: LayoutTarget) => Promise<ConfigureReply>
  handleOnFinish: () => void
}

/**
 * Sends the layout once, and follows the unit. It replaces the one there, so the user is asked first
 * where that has changed meanwhile. After a failure the wizard is there again, unchanged.
 */
export function LayoutFinishDialog(props: LayoutFinishDialogProps) {
  const { t } = useTranslation()
  const { showError, showWarning } = useNotices()
  const target = useLayoutTarget(useReachedUnit(props.unit))
  const getSignal = useWizardSignal()
  const { texts, testIds } = flowOf(props.isHvac)
  const [isFinished, setFinished] = useState(false)
  const [answer, setAnswer] = useState<(goesTo?: LayoutTarget) => void>()
  // The unit can get another address before the user answers.
  const ask = () => new Promise<LayoutTarget | undefined>((resolve) => setAnswer(() => resolve))

  const { run } = useUserCommand(
    async (job: { isSent?: boolean; isTaken?: boolean }) => {
      const goesTo = (await props.hasUnitChanged()) ? await ask() : target
      if (!goesTo) return false
      job.isSent = true
      const { received } = await props.configure(goesTo)
      if (received !== '1') throw new UnitWorkError()
      job.isTaken = true
      await waitForConfiguration(goesTo, () => getSignal().aborted)
      return true
    },
    {
      failureNotice: false,
      onSuccess: (isDone) => (isDone ? setFinished(true) : props.onClose()),
      onFailure(error, { isSent, isTaken }) {
        props.onClose()
        if (error instanceof UnitWorkError) showError(error.message || 't3376', ERROR_NOTICE)
        // Its progress does not tell whose layout that is.
        else if (isSent && isAtWork(error)) showWarning('t5340', { seconds: 10 })
        else if (isXmlError(error)) showError(describeFailure(error, t) || 't3376', ERROR_NOTICE)
        else if (!isSent) showError('t3349', ERROR_NOTICE)
        // The plant may be changing all the same, which takes longer to take in.
        else showError(isTaken ? 't4774' : 't4771', { ...ERROR_NOTICE, seconds: 10 })
      },
    },
  )
  useEffect(() => void run({}), [run])

  function leave() {
    props.handleOnFinish()
    props.onClose()
  }

  if (answer) {
    return (
      <WizardConfirmationModal
        isOpen
        title={t(texts.finishTitle)}
        text={t('t5232')}
        subText={t('t5233')}
        handleOnOkClick={() => answer(target)}
        onClose={() => {
          answer()
          setAnswer(undefined)
        }}
      />
    )
  }

  return (
    <BusyDialog
      title={t(texts.finishTitle)}
      testId={testIds.finish}
      style={SMALL_DIALOG}
      actionButtons={[
        { variant: 'primary', disabled: !isFinished, onClick: leave, children: t('t108') },
      ]}
    >
      <WorkProgress isWorking={!isFinished} text={t(isFinished ? texts.finished : texts.running)} />
    </BusyDialog>
  )
}
