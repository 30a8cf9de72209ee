import { readFile } from 'node:fs/promises'
import type { Page } from 'playwright'

/** The file that the page saves in answer to `act`. */
export async function savedFile(page: Page, act: () => Promise<unknown>) {
  const [download] = await Promise.all([page.waitForEvent('download', { timeout: 45_000 }), act()])
  return { name: download.suggestedFilename(), bytes: await readFile(await download.path()) }
}
