import { useEffect, useRef } from 'react'

/** The value at the previous render; with `skipEmpty`, the last one that was present. */
export function usePrevious<T>(value: T, skipEmpty = false): T | undefined {
  const previous = useRef<T>(undefined)
  useEffect(() => {
    if (!skipEmpty || (value !== undefined && value !== null)) previous.current = value
  })
  return previous.current
}

export function usePreviousNonNullish<T>(value: T): NonNullable<T> | undefined {
  return usePrevious(value, true) ?? undefined
}
