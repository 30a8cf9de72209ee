import type {} from '@vitest/browser-playwright'
import { onTestFinished } from 'vitest'
import { cdp } from 'vitest/browser'
import { pause } from '@/lib/pause'
import { type Point, placesFrom } from './dragMouse'

/** Short touches of a real finger at places in the window, 150 ms apart however slow the machine is. */
export async function tap(...places: Point[]) {
  const placeOf = placesFrom(document.documentElement, [0, 0])
  let timestamp = Date.now() / 1000
  for (const place of places) {
    const touchPoints = [placeOf(place)]
    const clicked = new Promise((resolve) => {
      addEventListener('click', () => setTimeout(resolve), { capture: true, once: true })
    })
    await cdp().send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints, timestamp })
    await cdp().send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp })
    // None comes where the page keeps the tap to itself.
    await Promise.race([clicked, pause(1000)])
    timestamp += 0.15
  }
}

/** On iPhones and iPads each tap is a first press; other browsers count the second half of a double tap. */
export function countPressesAsSafari() {
  const own = Object.getOwnPropertyDescriptor(UIEvent.prototype, 'detail') ?? {}
  const get = function (this: UIEvent) {
    return Math.min(own.get?.call(this), 1)
  }
  Object.defineProperty(UIEvent.prototype, 'detail', { ...own, get })
  onTestFinished(() => void Object.defineProperty(UIEvent.prototype, 'detail', own))
}
