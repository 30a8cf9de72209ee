import { useEffect, useMemo, useState } from 'react'
import { useTheme } from '../theme/ThemeProvider'
import { breakpointWidths } from '../theme/theme'

export type Orientation = 'landscape' | 'portrait'

const SETTLING_TIME = 500

/** The window's size class among `leastWidths`, once the window has stopped changing. */
export function useScreenSize<Size extends string>(leastWidths: Record<Size, number>) {
  const [width, setWidth] = useState(window.innerWidth)
  const [orientation, setOrientation] = useState(currentOrientation)

  useEffect(() => {
    let timer: number | undefined
    const settle = () => {
      clearTimeout(timer)
      timer = window.setTimeout(() => {
        setWidth(window.innerWidth)
        setOrientation(currentOrientation())
      }, SETTLING_TIME)
    }
    const listening = new AbortController()
    for (const type of ['resize', 'orientationchange'])
      window.addEventListener(type, settle, { signal: listening.signal })
    return () => {
      clearTimeout(timer)
      listening.abort()
    }
  }, [])

  // Callers write the map in place: its content, not its identity, says when it has changed.
  const classes = JSON.stringify(leastWidths)
  return useMemo(
    () => describeScreen<Size>(JSON.parse(classes), width, orientation),
    [classes, width, orientation],
  )
}

/** Whether the window is a phone's: at most as wide as the theme's first breakpoint. */
export function useIsExtraSmall() {
  return useScreenSize({ xs: breakpointWidths(useTheme()).xs }).screenIsAtMost('xs')
}

/** Whether the window is at most as wide as the theme's second breakpoint. */
export function useIsSmallScreen() {
  return useScreenSize({ sm: breakpointWidths(useTheme()).sm }).screenIsAtMost('sm')
}

function describeScreen<Size extends string>(
  leastWidths: Record<Size, number>,
  width: number,
  orientation: Orientation,
) {
  const widestFirst = (Object.keys(leastWidths) as Size[]).sort(
    (a, b) => leastWidths[b] - leastWidths[a],
  )
  const isOriented = (orientations?: Orientation[]) => orientations?.includes(orientation) ?? true
  return {
    width,
    orientation,
    size: widestFirst.find((size) => leastWidths[size] < width) ?? widestFirst.at(-1),
    screenIsAtLeast: (size: Size, orientations?: Orientation[]) =>
      width >= leastWidths[size] && isOriented(orientations),
    screenIsAtMost: (size: Size, orientations?: Orientation[]) =>
      width <= leastWidths[size] && isOriented(orientations),
  }
}

function currentOrientation(): Orientation {
  return window.innerWidth > window.innerHeight ? 'landscape' : 'portrait'
}
