import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useKeepRow } from './useKeepRow'

export type WriteStatus = 'idle' | 'writing' | 'succeeded' | 'failed'

/** How long the select and the fields show their mark. */
export const FIELD_MARK_MS = 3000

/** Follows an editor's write, and holds its outcome for `markMs`. */
export function useWriteStatus(markMs = 2000, onMarkEnd?: (outcome: WriteStatus) => void) {
  const [status, setStatus] = useState<WriteStatus>('idle')
  const isWriting = useRef(false)
  useKeepRow(status !== 'idle')

  // A browser takes the focus from a control that is disabled for its write.
  const control = useRef<HTMLElement>(null)
  useEffect(() => {
    if (status !== 'idle') return
    if (document.activeElement === document.body) control.current?.focus({ preventScroll: true })
    control.current = null
  }, [status])

  const endMark = useEffectEvent(() => {
    setStatus('idle')
    onMarkEnd?.(status)
  })
  useEffect(() => {
    if (status === 'idle' || status === 'writing') return
    const timer = setTimeout(() => endMark(), markMs)
    return () => clearTimeout(timer)
  }, [status, markMs])

  /** Tells whether the write succeeded, and never fails. A call during a write is dropped. */
  async function run(write: () => Promise<unknown>): Promise<boolean> {
    if (isWriting.current) return false
    isWriting.current = true
    control.current = document.querySelector<HTMLElement>(':focus-visible')
    setStatus('writing')
    const hasSucceeded = await write().then(
      () => true,
      () => false,
    )
    isWriting.current = false
    setStatus(hasSucceeded ? 'succeeded' : 'failed')
    return hasSucceeded
  }

  return { status, run }
}
