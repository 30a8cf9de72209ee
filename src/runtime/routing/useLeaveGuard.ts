import { useCallback, useEffect, useState } from 'react'

/** "ask" lets the user choose; "hold" keeps the screen without a word. */
export type LeaveMode = 'ask' | 'hold'

/** The router takes one blocker only, so all guards meet here and `LeaveBlocker` acts for them. */
const guards = new Map<object, LeaveMode>()

/** What goes on without its screen, but not without the window. */
const works = new Set<object>()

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
    stopAsking()
  }, [guard])

  useEffect(() => {
    if (!mode) return
    guards.set(guard, mode)
    addEventListener('beforeunload', askBeforeUnload)
    return release
  }, [guard, mode, release])

  return release
}

/**
 * For a write that goes on in the background, which the user may take for done: other pages open as
 * ever, but before the window closes or reloads the browser asks.
 */
export async function askBeforeClosing<Result>(work: Promise<Result>): Promise<Result> {
  works.add(work)
  addEventListener('beforeunload', askBeforeUnload)
  try {
    return await work
  } finally {
    works.delete(work)
    stopAsking()
  }
}

/** The strictest of the guards that stand now. */
export function getLeaveMode(): LeaveMode | undefined {
  const modes = [...guards.values()]
  return modes.includes('hold') ? 'hold' : modes[0]
}

function stopAsking() {
  if (guards.size + works.size === 0) removeEventListener('beforeunload', askBeforeUnload)
}

function askBeforeUnload(event: BeforeUnloadEvent) {
  event.preventDefault()
  // Chrome before 119 asks only for this.
  event.returnValue = true
}
