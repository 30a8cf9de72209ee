import { type RefObject, useLayoutEffect, useState } from 'react'

export function useIsInDialog(element: RefObject<Element | null>) {
  const [isInside, setIsInside] = useState(false)
  useLayoutEffect(() => setIsInside(isInDialog(element.current)), [element])
  return isInside
}

/** Whether the element stands in a dialog, whose scrolling content would cut off its pop-up. */
export function isInDialog(element: Element | null) {
  return Boolean(element?.closest('[role=dialog]'))
}
