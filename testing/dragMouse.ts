import type {} from '@vitest/browser-playwright'
import { cdp } from 'vitest/browser'

type Point = readonly [x: number, y: number]

/**
 * Presses the real mouse at `start` inside the element, moves it through `offsets` from there and
 * releases it. The page sees the events `msPerMove` apart, however slow the machine is.
 */
export async function dragMouse(element: Element, start: Point, offsets: Point[], msPerMove = 200) {
  const box = element.getBoundingClientRect()
  const frame = window.frameElement?.getBoundingClientRect() ?? new DOMRect(0, 0, innerWidth)
  const scale = frame.width / innerWidth
  let time = Date.now()

  async function send(type: 'mouseMoved' | 'mousePressed' | 'mouseReleased', [dx, dy]: Point) {
    await cdp().send('Input.dispatchMouseEvent', {
      type,
      x: frame.left + (box.left + start[0] + dx) * scale,
      y: frame.top + (box.top + start[1] + dy) * scale,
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
