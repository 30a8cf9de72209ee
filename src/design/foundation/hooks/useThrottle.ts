import { useCallback, useRef } from 'react'

/** Runs the operation at most once in `wait` milliseconds; calls in between are dropped. */
export function useThrottle<Arguments extends unknown[]>(
  operation: (...args: Arguments) => unknown,
  wait: number,
): (...args: Arguments) => void {
  const lastRun = useRef(Number.NEGATIVE_INFINITY)
  return useCallback(
    (...args) => {
      const now = Date.now()
      if (now - lastRun.current < wait) return
      lastRun.current = now
      operation(...args)
    },
    [operation, wait],
  )
}
