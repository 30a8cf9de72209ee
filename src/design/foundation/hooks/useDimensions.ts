import { type RefObject, useCallback, useEffect, useEffectEvent, useRef, useState } from 'react'

export interface Dimensions {
  width: number
  height: number
  /** The empty text when no breakpoint fits. */
  currentBreakpoint: string
  entry?: ResizeObserverEntry
  observe: () => void
  unobserve: () => void
}

export interface DimensionsOptions<Target> {
  ref?: RefObject<Target | null>
  useBorderBoxSize?: boolean
  /** Minimum widths by name. With them, `onResize` hears only changes of the breakpoint. */
  breakpoints?: Record<string, number>
  onResize?: (dimensions: Dimensions) => void
}

/** The size of an element: the one of `ref`, or the one that the returned `ref` is put on. */
export function useDimensions<Target extends Element = HTMLDivElement>({
  ref: givenRef,
  useBorderBoxSize = false,
  breakpoints,
  onResize,
}: DimensionsOptions<Target> = {}): Dimensions & { ref: RefObject<Target | null> } {
  const ownRef = useRef<Target>(null)
  const ref = givenRef ?? ownRef
  const [element, setElement] = useState<Target | null>(null)
  const [isObserving, setObserving] = useState(true)
  const [size, setSize] = useState<Size>(NO_SIZE)
  const lastSize = useRef(size)
  const observe = useCallback(() => setObserving(true), [])
  const unobserve = useCallback(() => setObserving(false), [])

  // A ref tells nobody when its element comes or goes, so look after every render.
  useEffect(() => setElement(ref.current))

  const onReport = useEffectEvent((entry: ResizeObserverEntry) => {
    const [box] = useBorderBoxSize ? entry.borderBoxSize : entry.contentBoxSize
    const width = box?.inlineSize ?? entry.contentRect.width
    const height = box?.blockSize ?? entry.contentRect.height
    const next = { width, height, currentBreakpoint: findBreakpoint(breakpoints, width), entry }
    const last = lastSize.current
    const isNewBreakpoint = next.currentBreakpoint !== last.currentBreakpoint
    if (width === last.width && height === last.height && !isNewBreakpoint) return
    lastSize.current = next
    setSize(next)
    if (!breakpoints || isNewBreakpoint) onResize?.({ ...next, observe, unobserve })
  })

  const breakpointsKey = JSON.stringify(breakpoints)
  // biome-ignore lint/correctness/useExhaustiveDependencies: other breakpoints need a fresh report
  useEffect(() => {
    if (!element || !isObserving) return
    const observer = new ResizeObserver(([entry]) => entry && onReport(entry))
    observer.observe(element, { box: useBorderBoxSize ? 'border-box' : 'content-box' })
    return () => observer.disconnect()
  }, [element, isObserving, useBorderBoxSize, breakpointsKey])

  return { ...size, ref, observe, unobserve }
}

type Size = Omit<Dimensions, 'observe' | 'unobserve'>

const NO_SIZE: Size = { width: 0, height: 0, currentBreakpoint: '' }

function findBreakpoint(breakpoints: Record<string, number> | undefined, width: number): string {
  const fitting = Object.entries(breakpoints ?? {}).filter(([, minimum]) => minimum <= width)
  return fitting.sort(([, a], [, b]) => b - a)[0]?.[0] ?? ''
}
