import { type RefObject, useEffect, useEffectEvent } from 'react'

/** Calls `handler` when a mouse button or a finger goes down outside the element. */
export function useClickOutside(
  ref: RefObject<Element | null>,
  handler: (event: MouseEvent | TouchEvent) => void,
): void {
  const onPress = useEffectEvent((event: MouseEvent | TouchEvent) => {
    if (ref.current && event.target instanceof Node && !ref.current.contains(event.target)) {
      handler(event)
    }
  })

  useEffect(() => {
    const listener = (event: MouseEvent | TouchEvent) => onPress(event)
    document.addEventListener('mousedown', listener)
    document.addEventListener('touchstart', listener)
    return () => {
      document.removeEventListener('mousedown', listener)
      document.removeEventListener('touchstart', listener)
    }
  }, [])
}
