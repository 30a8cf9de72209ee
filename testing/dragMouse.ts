import type {} from '@vitest/browser-playwright'
import { cdp } from 'vitest/browser'

export type Point = readonly [x: number, y: number]

/**
 * Presses the real mouse at `start` inside the element, moves it through `offsets` from there and
 * releases it. The page sees the events `msPerMove` apart, however slow the machine is.
 */
export async function dragMouse(element: Element, start: Point, offsets: Point[], msPerMove = 200) {
  const placeOf = placesFrom(element, start)
  let time = Date.now()

  async function send(type: 'mouseMoved' | 'mousePressed' | 'mouseReleased', offset: Point) {
    await cdp().send('Input.dispatchMouseEvent', {
      type,
      ...placeOf(offset),
      button: 'left',
      buttons: type === 'mouseReleased' ? 0 : 1,
      clickCount: 1,
      timestamp: time / 1000,
    })
    await new Promise(requestAnimationFrame)
  }

  await send('mousePressed', [0, 0])
  for (const offset of offsets) {
    time += msPerMove
    await send('mouseMoved', offset)
  }
  await send('mouseReleased', offsets.at(-1) ?? [0, 0])
}

/** The same with a finger, which rests before it is lifted, so that nothing scrolls on afterwards. */
export async function dragFinger(element: Element, start: Point, offsets: Point[]) {
  const placeOf = placesFrom(element, start)
  let time = Date.now()

  async function send(type: 'touchStart' | 'touchMove' | 'touchEnd', offset?: Point) {
    time += 200
    const touchPoints = offset ? [placeOf(offset)] : []
    await cdp().send('Input.dispatchTouchEvent', { type, touchPoints, timestamp: time / 1000 })
    await new Promise(requestAnimationFrame)
  }

  await send('touchStart', [0, 0])
  for (const offset of offsets) await send('touchMove', offset)
  await send('touchEnd')
}

/** The tests run in a frame, and the browser wants places in the page around it. */
export function placesFrom(element: Element, [x, y]: Point) {
  const box = element.getBoundingClientRect()
  const frame = window.frameElement?.getBoundingClientRect() ?? new DOMRect(0, 0, innerWidth)
  const scale = frame.width / innerWidth
  return ([dx, dy]: Point) => ({
    x: frame.left + (box.left + x + dx) * scale,
    y: frame.top + (box.top + y + dy) * scale,
  })
}
