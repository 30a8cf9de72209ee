import { useState } from 'react'
import { useKeepRow } from '../rows/useKeepRow'
import { useWriteStatus } from '../rows/useWriteStatus'

export type DialogEditor = ReturnType<typeof useDialogEditor>

/** The life of a dialog that edits a copy of its row: only a write that succeeds closes it. */
export function useDialogEditor() {
  const [isOpen, setOpen] = useState(false)
  const { status, run } = useWriteStatus()
  useKeepRow(isOpen)

  return {
    isOpen,
    status,
    open: () => setOpen(true),
    close: () => setOpen(false),
    /** Tells whether the write succeeded, and never fails. */
    async save(write: () => Promise<unknown>) {
      const hasSucceeded = await run(() =>
        write().catch((error) => {
          console.warn('ERROR: ', error)
          throw error
        }),
      )
      if (hasSucceeded) setOpen(false)
      return hasSucceeded
    },
  }
}
