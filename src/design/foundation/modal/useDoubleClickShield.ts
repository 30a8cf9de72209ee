import { useLayoutEffect } from 'react'
import { touchEchoes } from '../layout/touchEchoes'

/** As most systems have it for a mouse. */
const LONGEST_PAUSE_MS = 500
/** Fingers are not as exact. */
const SAME_PLACE_PX = 30

let isRaised = false
/** What a second press may reach all the same. */
let spared: string | undefined

/**
 * When a dialog comes or goes on the first half of a double click, the second half lands on what
 * the user has not seen yet, and would tick a box or press a button there. It is dropped.
 */
export function useDoubleClickShield(isOpen: boolean) {
  useLayoutEffect(() => {
    if (!isOpen) return
    raiseShield()
    return () => raiseShield()
  }, [isOpen])
}

/** It outlasts its dialog, and falls with the next press that is a first one. */
export function raiseShield(sparedElements?: string) {
  isRaised = true
  spared = sparedElements
}

const isTouchEcho = touchEchoes()
let lastTouch = { at: Number.NEGATIVE_INFINITY, x: 0, y: 0 }
let isSecondTap = false

/** Safari counts each tap as a first press. Touches are only looked at, so that all scrolls go on. */
function countTap(event: TouchEvent) {
  isTouchEcho(event)
  const { clientX: x = 0, clientY: y = 0 } = event.changedTouches[0] ?? {}
  const at = event.timeStamp
  isSecondTap =
    at - lastTouch.at < LONGEST_PAUSE_MS &&
    Math.hypot(x - lastTouch.x, y - lastTouch.y) < SAME_PLACE_PX
  lastTouch = { at, x, y }
}

function shield(event: MouseEvent) {
  const { type, detail, target } = event
  // The keyboard's clicks have the count 0.
  const isSecondHalf = detail > 1 || (detail === 1 && isSecondTap && isTouchEcho(event))
  // Nothing follows a tap after its click: what comes next may be a mouse.
  if (type === 'click') isSecondTap = false
  if (!isRaised) return

  if (isSecondHalf) {
    if (spared && target instanceof Element && target.closest(spared)) return
    event.preventDefault()
    event.stopPropagation()
  } else if (type === 'mousedown') {
    isRaised = false
  }
}

// From the start, since the first half comes before the shield is raised.
addEventListener('touchstart', countTap, { capture: true, passive: true })
addEventListener('mousedown', shield, true)
addEventListener('click', shield, true)
