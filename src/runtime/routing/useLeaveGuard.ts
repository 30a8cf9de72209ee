import { useCallback, useEffect, useState } from 'react'

/** "ask" lets the user choose; "hold" keeps the screen without a word. */
export type LeaveMode = 'ask' | 'hold'

/** The router takes one blocker only, so all guards meet here and `LeaveBlocker` acts for them. */
const guards = new Map<object, LeaveMode>()

/**
 * Guards the screen against links and the browser's Back while `mode` is given. Before a reload
 * the browser asks in either mode: no page can refuse that. A logout always passes.
 *
 * Gives a function that lifts the guard at once, until `mode` changes: for a screen that is done
 * and leaves or reloads by itself.
 */
export function useLeaveGuard(mode: LeaveMode | false) {
  const [guard] = useState({})
  const release = useCallback(() => {
    guards.delete(guard)
    if (guards.size === 0) removeEventListener('beforeunload', askBeforeUnload)
  }, [guard])

  useEffect(() => {
    if (!mode) return
    guards.set(guard, mode)
    addEventListener('beforeunload', askBeforeUnload)
    return release
  }, [guard, mode, release])

  return release
}

/** The strictest of the guards that stand now. */
export function getLeaveMode(): LeaveMode | undefined {
  const modes = [...guards.values()]
  return modes.includes('hold') ? 'hold' : modes[0]
}

function askBeforeUnload(event: BeforeUnloadEvent) {
  event.preventDefault()
  // Chrome before 119 asks only for this.
  event.returnValue = true
}
