import { useCallback, useEffect } from 'react'
import { useBusyDialog } from '@/runtime/modals/BusyDialog'
import { UnitChangeConfirmModal } from './UnitChangeConfirmModal'

/** Gives a call that asks before something is written, for as long as the calling screen lives. */
export function useConfirmation() {
  const [openQuestion, closeQuestion] = useBusyDialog(UnitChangeConfirmModal)
  useEffect(() => closeQuestion, [closeQuestion])

  return useCallback(
    (question: string, restartsUnit = false) =>
      new Promise<boolean>((answer) => {
        const onClose = () => {
          closeQuestion()
          // "Yes" closes first, and confirms in the same turn.
          queueMicrotask(() => answer(false))
        }
        openQuestion({ question, restartsUnit, onClose, onConfirm: () => answer(true) })
      }),
    [openQuestion, closeQuestion],
  )
}
