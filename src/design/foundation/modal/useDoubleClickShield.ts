import { useLayoutEffect } from 'react'

const EVENTS = ['mousedown', 'click'] as const

/**
 * When a dialog comes or goes on the first half of a double click, the second half lands on what
 * the user has not seen yet, and would tick a box or press a button there. It is dropped.
 */
export function useDoubleClickShield(isOpen: boolean) {
  useLayoutEffect(() => {
    if (!isOpen) return
    raiseShield()
    return raiseShield
  }, [isOpen])
}

/** It outlasts its dialog, and falls with the next press that is a first one. */
export function raiseShield() {
  for (const type of EVENTS) window.addEventListener(type, shield, true)
}

function shield(event: MouseEvent) {
  if (event.detail > 1) {
    event.preventDefault()
    event.stopPropagation()
  } else if (event.type === 'mousedown') {
    for (const type of EVENTS) window.removeEventListener(type, shield, true)
  }
}
