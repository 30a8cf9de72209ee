import type { KeyboardEvent } from 'react'

/** Properties that let the keyboard reach and click a row or cell, which is no button. */
export const keyboardClick = {
  tabIndex: 0,
  onKeyDown(event: KeyboardEvent<HTMLElement>) {
    if (event.target !== event.currentTarget || (event.key !== 'Enter' && event.key !== ' ')) return
    event.preventDefault()
    event.currentTarget.click()
  },
}
