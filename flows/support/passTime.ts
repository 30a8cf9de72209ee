import type { Locator } from 'playwright'
import { expect } from 'vitest'
import type { App } from './fixtures'

const STEP_MS = 5000

/**
 * Moves the page's clock, which must be installed, and the site's on together until something shows.
 * The steps are slow enough for a request to be answered within its time limit.
 */
export async function passTimeUntil({ page, site }: App, shown: Locator) {
  async function step() {
    if (await shown.isVisible()) return true
    site.advanceClock(STEP_MS)
    await page.clock.fastForward(STEP_MS)
    return false
  }
  await expect.poll(step, { interval: 300, timeout: 45_000, message: `${shown}` }).toBe(true)
}
