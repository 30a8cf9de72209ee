import { useCallback, useEffect, useRef } from 'react'

/**
 * Gives the signal that is aborted when the caller goes, so that a wait ends with its wizard. Ask for
 * it after each pause: strict mode aborts the first one and makes another.
 */
export function useWizardSignal(): () => AbortSignal {
  const controller = useRef(new AbortController())
  useEffect(() => {
    if (controller.current.signal.aborted) controller.current = new AbortController()
    return () => controller.current.abort()
  }, [])
  return useCallback(() => controller.current.signal, [])
}
