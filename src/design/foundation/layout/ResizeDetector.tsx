/*
 * Finds its parent by first drawing an empty marker, whose ref reports the element around it. The
 * effect then measures that parent and goes on watching it, and the first measurement replaces the
 * marker with the child. A child is therefore never drawn without a size. A function is called
 * with the measurement, an element is cloned with it as properties.
 */
import { cloneElement, type ReactElement, type ReactNode, useLayoutEffect, useState } from 'react'
import { isDeepEqual } from '@/lib/equality'

export interface Measurement extends ReturnType<typeof getDomNodeDimensions> {
  initiated: true
}

interface ResizeDetectorProps {
  children: ((measurement: Measurement) => ReactNode) | ReactElement<Partial<Measurement>>
}

/** Measures the element that contains it and hands the size to its child. */
export function ResizeDetector({ children }: ResizeDetectorProps) {
  const [parent, setParent] = useState<HTMLElement | null>(null)
  const [measurement, setMeasurement] = useState<Measurement>()

  // A layout effect, so that the first measurement is in place before the browser paints.
  useLayoutEffect(() => {
    if (!parent) return
    // Belongs to one run of the effect: a new parent starts with nothing known and is always
    // reported.
    let known: unknown
    const measure = () => {
      const dimensions = getDomNodeDimensions(parent)
      // The observer begins with a report of the size that is known already.
      if (!isDeepEqual(known, dimensions)) setMeasurement({ initiated: true, ...dimensions })
      known = dimensions
    }
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(parent)
    return () => observer.disconnect()
  }, [parent])

  if (!measurement) {
    return (
      <div
        ref={(box) => {
          // React calls the ref with null when the marker goes away. Storing that would forget the
          // parent and stop the observer.
          if (box) setParent(box.parentElement)
        }}
      />
    )
  }
  return typeof children === 'function'
    ? children(measurement)
    : cloneElement(children, measurement)
}

/**
 * Copied field by field, because a DOMRect keeps its values in getters that spreading and
 * comparing own properties would miss. The position is that of the last change in size: moving
 * alone triggers no new measurement.
 */
export function getDomNodeDimensions(element: Element) {
  const { top, right, bottom, left, width, height } = element.getBoundingClientRect()
  return { top, right, bottom, left, width, height }
}
