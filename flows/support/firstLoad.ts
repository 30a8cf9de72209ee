import { gzipSync } from 'node:zlib'
import type { Response } from 'playwright'
import { loginPage } from '../pages/loginPage'
import type { App } from './fixtures'

/** Compressed. A unit serves the pages itself, often over a store's thin line. */
export const SCRIPT_LIMIT_KB = 250

/** Opens the login page, and gives the scripts that it took. */
export async function loadLoginScripts({ page, url }: App) {
  const scripts: Response[] = []
  page.on('response', (response) => {
    if (response.request().resourceType() === 'script') scripts.push(response)
  })
  await page.goto(url)
  await loginPage(page).button.waitFor()

  const bodies = await Promise.all(scripts.map((script) => script.body()))
  return {
    urls: scripts.map((script) => script.url()),
    kilobytes: bodies.reduce((bytes, body) => bytes + gzipSync(body).length, 0) / 1000,
  }
}
