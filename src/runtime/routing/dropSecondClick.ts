import type { MouseEvent } from 'react'

/**
 * For `onClickCapture` of what leads to another screen. It stays until that screen is ready, so a
 * double click would put the screen into the history twice, and Back would seem to do nothing.
 */
export function dropSecondClick(event: MouseEvent) {
  if (event.detail < 2) return
  event.preventDefault()
  event.stopPropagation()
}
