import { touchEchoes } from '../../foundation/layout/touchEchoes'

export interface Point {
  x: number
  y: number
}

/** The answers to one press. Exactly one of `click`, `complete` and `discard` ends it. */
export interface Gesture {
  /** `isDrag` once the pointer has been further from the press than a click allows. */
  move: (point: Point, isDrag: boolean) => void
  click: () => void
  complete: () => void
  discard: () => void
}

interface SlotSelectorOptions {
  pressThreshold: number
  followsMoves: boolean
  beforeSelect: (point: Point, target: Element) => Gesture
}

const CLICK_TOLERANCE = 5
const RIGHT_BUTTON = 2

/** Turns mouse presses and long touches on a column into gestures, until the result is called. */
export function attachSlotSelector(column: HTMLElement, options: SlotSelectorOptions) {
  const { pressThreshold, followsMoves, beforeSelect } = options
  const attached = new AbortController()
  const isTouchEcho = touchEchoes()
  let press: { listening: AbortController; gesture?: Gesture; timer?: number } | undefined

  function endPress(outcome = press?.gesture?.discard) {
    press?.listening.abort()
    clearTimeout(press?.timer)
    press = undefined
    outcome?.()
  }

  function release(gesture: Gesture | undefined, { x, y }: Point) {
    const isInside = column.contains(document.elementFromPoint(x, y))
    endPress(isInside ? gesture?.complete : gesture?.discard)
  }

  function discardOnKey(event: KeyboardEvent) {
    // A dialog around the calendar stays open.
    if (event.key === 'Escape') event.stopPropagation()
    endPress()
  }

  function followMouse(start: Point, target: Element, listening: AbortController) {
    const gesture = beforeSelect(start, target)
    press = { listening, gesture }
    const during = { signal: listening.signal }
    const isNear = ({ x, y }: Point) =>
      Math.max(Math.abs(x - start.x), Math.abs(y - start.y)) <= CLICK_TOLERANCE
    let isDrag = false

    function onMove(event: MouseEvent) {
      const point = pointOf(event)
      isDrag ||= !isNear(point)
      if (point.x !== start.x || point.y !== start.y || isDrag) gesture.move(point, isDrag)
    }
    function onRelease(event: MouseEvent) {
      const point = pointOf(event)
      if (isNear(point)) endPress(gesture.click)
      else release(gesture, point)
    }
    if (followsMoves) document.addEventListener('mousemove', onMove, during)
    document.addEventListener('mouseup', onRelease, during)
  }

  function followTouch(start: Point, target: Element, listening: AbortController) {
    const timer = window.setTimeout(() => {
      press = { listening, gesture: beforeSelect(start, target) }
      press.gesture?.move(start, true)
    }, pressThreshold)
    press = { listening, timer }
    const during = { signal: listening.signal }
    document.addEventListener(
      'touchend',
      (event) => release(press?.gesture, pointOf(event)),
      during,
    )
    document.addEventListener('touchcancel', () => endPress(), during)
  }

  function onTouchMove(event: TouchEvent) {
    // A finger that moves before it has rested is scrolling.
    if (!press?.gesture) return endPress()
    if (event.cancelable) event.preventDefault()
    if (followsMoves) press.gesture.move(pointOf(event), true)
  }

  function onStart(event: MouseEvent | TouchEvent) {
    const { target, type } = event
    if (isTouchEcho(event) || ('button' in event && event.button === RIGHT_BUTTON)) return
    if (!(target instanceof Element) || !column.contains(target)) return
    endPress()
    const listening = new AbortController()
    document.addEventListener('keydown', discardOnKey, { capture: true, signal: listening.signal })
    const follow = type === 'mousedown' ? followMouse : followTouch
    follow(pointOf(event), target, listening)
  }

  const { signal } = attached
  // On the document, so that the event blocks have heard of the press first.
  document.addEventListener('mousedown', onStart, { signal })
  document.addEventListener('touchstart', onStart, { signal })
  document.addEventListener('touchend', isTouchEcho, { signal })
  // Only a listener that was there before the touch began can keep the page from scrolling.
  column.addEventListener('touchmove', onTouchMove, { signal, passive: false })

  return () => {
    attached.abort()
    endPress()
  }
}

function pointOf(event: MouseEvent | TouchEvent): Point {
  const pointer = 'changedTouches' in event ? event.changedTouches[0] : event
  return { x: pointer?.clientX ?? 0, y: pointer?.clientY ?? 0 }
}
