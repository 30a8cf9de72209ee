import { mkdtempSync, readdirSync, readFileSync, rmSync, symlinkSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from 'playwright'
import { expect, inject, onTestFinished } from 'vitest'
import { findChromium, TEST_CHROMIUM_ARGUMENTS } from '../scripts/programs.mjs'
import { listen } from '../simulator/http/listen'
import { startPageServer } from '../simulator/http/pages'
import { test } from './support/fixtures'

test('after one visit to a sub-folder, the page reloads without its host', async ({
  prepareApp,
  allowErrors,
}) => {
  const folder = mkdtempSync(join(tmpdir(), 'web-host-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  symlinkSync(inject('pagesFolder'), join(folder, 'store'), 'junction')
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

  // As behind an access point that is itself cut off: nothing is refused, and nothing answers.
  const silence = await listen(() => {}, host.port)
  await page.goto(pageUrl, { waitUntil: 'commit' })
  await silence.stop()

  allowErrors(/ERR_FAILED|no-response/)
  await expect(page.goto(`${pageUrl}?never=visited`)).rejects.toThrow()
})

// Only the files show it: a script is told a stored response's address without the fragment.
test('the worker writes no fragment of a link to disk', async ({ prepareApp }) => {
  const url = (await prepareApp()).url.replace('https:', 'http:')
  const profile = mkdtempSync(join(tmpdir(), 'profile-'))
  const context = await chromium.launchPersistentContext(profile, {
    executablePath: findChromium(),
    args: TEST_CHROMIUM_ARGUMENTS,
  })
  onTestFinished(async () => {
    await context.close()
    rmSync(profile, { recursive: true, maxRetries: 5 })
  })
  const page = await context.newPage()
  await page.goto(url)
  await page.waitForFunction(() => navigator.serviceWorker.controller, null, { timeout: 50_000 })

  await page.goto(`${url}?second-visit#/?proxy=bearer-token`)
  await expect.poll(() => page.evaluate("caches.match('?second-visit').then(Boolean)")).toBe(true)
  await context.close()

  const written = readdirSync(join(profile, 'Default', 'Service Worker'), {
    recursive: true,
    withFileTypes: true,
  })
    .filter((entry) => entry.isFile())
    .map(({ parentPath, name }) => readFileSync(join(parentPath, name)))
  const isWritten = (text: string) => written.some((bytes) => bytes.includes(text))
  expect(isWritten('second-visit')).toBe(true)
  expect(isWritten('bearer-token')).toBe(false)
})
