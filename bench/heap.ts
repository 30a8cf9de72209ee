/*
 * Opens a DevTools session on the page, forces a garbage collection, then reads the used
 * JavaScript heap.
 */
import type { Page } from 'playwright'

/** In bytes, after a garbage collection. */
export async function measureHeap(page: Page) {
  const session = await page.context().newCDPSession(page)
  await session.send('HeapProfiler.collectGarbage')
  const { usedSize } = await session.send('Runtime.getHeapUsage')
  await session.detach()
  return usedSize
}
