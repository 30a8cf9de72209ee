import type { KeyboardEvent } from 'react'

/** Properties that let the keyboard reach and click an element that is no button or link. */
export const keyboardClick = {
  tabIndex: 0,
  onKeyDown(event: KeyboardEvent<HTMLElement>) {
    if (event.target !== event.currentTarget || !isClickKey(event)) return
    event.preventDefault()
    event.currentTarget.click()
  },
}

/** The keys that press a native button. */
export function isClickKey({ key }: KeyboardEvent) {
  return key === 'Enter' || key === ' '
}
