/** From the end of a tap to the events that follow it. They are stamped when made, not when heard. */
const LONGEST_PAUSE_MS = 1000

/**
 * After a tap the browser sends the events of a mouse, too. The function that this gives knows them, if
 * it is also told of every touch. A laptop may have a touch screen and a mouse: both go on to count.
 */
export function touchEchoes() {
  let lastTouch = Number.NEGATIVE_INFINITY
  return ({ type, timeStamp }: Event) => {
    if (!type.startsWith('touch')) return timeStamp - lastTouch < LONGEST_PAUSE_MS
    lastTouch = timeStamp
    return false
  }
}
