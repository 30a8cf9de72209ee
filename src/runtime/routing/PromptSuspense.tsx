import { Suspense, type SuspenseProps, useEffect, useReducer } from 'react'
import { onComponentLoaded } from './lazyComponent'

/**
 * Shows a `lazyComponent` as soon as its code has come. Left to itself React keeps a fallback up
 * for 300 ms, and a screen's first read would wait as long; a redraw from above is not held back.
 */
export function PromptSuspense(props: SuspenseProps) {
  useArrivals()
  return <Suspense {...props} />
}

/** Counts each `lazyComponent` whose code has come, and draws anew with it. */
export function useArrivals(): number {
  const [arrivals, countArrival] = useReducer((count: number) => count + 1, 0)
  useEffect(() => onComponentLoaded(countArrival), [])
  return arrivals
}
