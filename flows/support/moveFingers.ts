import type { Page } from 'playwright'

type Place = readonly [x: number, y: number]

const STEPS = 20

/**
 * Puts down a finger for each path, moves each to the end of its path, and lifts them. One that
 * lands later is put down on its path when the others have gone that share of theirs.
 */
export async function moveFingers(
  page: Page,
  ...paths: [from: Place, to: Place, landsAt?: number][]
) {
  const devTools = await page.context().newCDPSession(page)
  const placesAt = (share: number) =>
    paths.flatMap(([[x, y], [toX, toY], landsAt = 0], id) =>
      share < landsAt ? [] : [{ id, x: x + share * (toX - x), y: y + share * (toY - y) }],
    )
  const send = (
    type: 'touchStart' | 'touchMove' | 'touchEnd',
    touchPoints: ReturnType<typeof placesAt>,
  ) => devTools.send('Input.dispatchTouchEvent', { type, touchPoints })

  await send('touchStart', placesAt(0))
  for (let step = 1; step <= STEPS; step++) {
    await send('touchMove', placesAt(step / STEPS))
    await page.waitForTimeout(16)
  }
  // They rest first, so that nothing scrolls on afterwards.
  await page.waitForTimeout(100)
  await send('touchEnd', [])
  await devTools.detach()
}
