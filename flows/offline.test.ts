import { mkdtempSync, rmSync, symlinkSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { expect, onTestFinished } from 'vitest'
import { startPageServer } from '../simulator/http/pages'
import { test } from './support/fixtures'

test('after one visit to a sub-folder, the page reloads without its host', async ({
  prepareApp,
  allowErrors,
}) => {
  const folder = mkdtempSync(join(tmpdir(), 'web-host-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  symlinkSync(resolve(process.env.PAGES_DIR ?? 'dist'), join(folder, 'store'), 'junction')
  const host = await startPageServer({ folder })
  onTestFinished(host.stop)
  const { page } = await prepareApp({ context: { serviceWorkers: 'allow' } })
  const pageUrl = `${host.url('http:')}store/index.html`

  await page.goto(pageUrl)
  // The worker first fetches every script of the build, one after the other.
  await page.waitForFunction(() => navigator.serviceWorker.controller, null, { timeout: 50_000 })
  await host.stop()
  await page.reload()

  await page.getByTestId('login-form').waitFor()
  const stored = await page.evaluate(async () => {
    await document.fonts.load('16px myriad-pro')
    const read = async (name: string) =>
      (await (await caches.open(name)).keys()).map(({ url }) => url)
    return {
      documents: await read('documents'),
      scripts: await read('scripts'),
      flagsFile: Boolean(await caches.match('feature-flags.json')),
    }
  })
  expect(stored).toEqual({
    documents: [pageUrl],
    scripts: [new URL('env.js', pageUrl).href],
    flagsFile: false,
  })

  allowErrors(/ERR_FAILED|no-response/)
  await expect(page.goto(`${pageUrl}?never=visited`)).rejects.toThrow()
})
