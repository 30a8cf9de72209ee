/*
 * Packs the desktop pages into a temporary folder, starts them through the launcher script and
 * attaches to the resulting Chromium window over its debugging port. One test then follows that
 * window from the login page to its closing, with a simulated site behind it. openWindow returns
 * the page together with a promise of the launcher's exit, which the last check awaits. Clean-up
 * is registered along the way, so that it also runs when a check fails.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { chromium } from 'playwright'
import { expect, inject, onTestFinished, test, vi } from 'vitest'
import { packagePages } from '../scripts/build/packagePages'
import { findProgram } from '../scripts/programs.mjs'
import { listen } from '../simulator/http/listen'
import { siteForTest } from '../simulator/siteForTest'
import { olderSite } from '../simulator/sites/smallSites'
import { logIn } from './pages/loginPage'
import { listenForSounds, mainLayout } from './pages/mainLayout'
import { LOOPBACK_ONLY_ARGUMENTS } from './support/problems'

test('the package runs in a Chromium window, from a folder with a blank in its name', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'desktop-'))
  onTestFinished(() => rmSync(folder, { recursive: true, maxRetries: 5 }))
  const appDirectory = join(folder, 'Quillary Web')
  await packagePages('desktop', inject('pagesFolder'), appDirectory)
  // Has to be in the package before the window opens, as the tab looked for further down depends
  // on it.
  writeFileSync(join(appDirectory, 'feature-flags.json'), '{ "DeviceIntegration": true }')
  const site = await siteForTest(olderSite())
  const url = pathToFileURL(join(appDirectory, 'index.html')).href

  const { page, exited } = await openWindow(appDirectory, join(folder, 'profile'))
  await page.waitForURL(`${url}#/login`)

  expect(await page.title()).toBe('Veltrona - Quillary Web Desktop')
  expect(await page.evaluate(() => [outerWidth, outerHeight])).toEqual([1280, 800])
  expect(await page.evaluate('window.env.QYW_APP_IS_DESKTOP_PACKAGE')).toBe('true')
  // The page may try to change a constant, but the token read back must still be the one handed
  // over in the environment.
  await page.evaluate("desktopConstants.QYW_APP_AZURE_TOKEN = 'changed'")
  expect(await page.evaluate('desktopConstants')).toMatchObject({
    QYW_APP_DESKTOP_STATIC_PATH: appDirectory,
    QYW_APP_AZURE_TOKEN: '?sig=a=',
  })

  const heard = await listenForSounds(page)
  // Installed before the reload, so that the timers of the reloaded page run on the clock that is
  // skipped below.
  await page.clock.install()
  await page.reload()
  site.units[0].raiseAlarm({ name: 'Power failure' })
  await logIn({ page, site, url })
  await mainLayout(page).muteButton.waitFor()
  await expect
    .poll(() => page.clock.fastForward(6_000).then(() => heard.count), { interval: 200 })
    .toBeGreaterThan(0)

  // Off in the built-in copy, so this tab comes from the package's own file.
  await page.evaluate(() => location.assign('#/device-integration'))
  await page.getByTestId('appLayout-header').getByText('Device integration').first().waitFor()

  // The mark for a missing picture is fetched by its bare name.
  const mark = "fetch('scada-view-image-extractor-stub-img.png').then((it) => it.blob())"
  expect(await page.evaluate(`${mark}.then(({ type }) => type)`)).toBe('image/png')

  // The reply has no header that admits other origins, so the fetch must fail just as in an
  // ordinary browser window.
  const foreign = await listen((_, response) => response.end('A page that allows no other origin'))
  onTestFinished(foreign.stop)
  const foreignUrl = `http://127.0.0.1:${foreign.port}/`
  await expect(page.evaluate((url) => fetch(url), foreignUrl)).rejects.toThrow('Failed to fetch')
  await page.goto(foreignUrl)
  // The constants belong to the package's pages and must not follow the window to another site.
  expect(await page.evaluate('window.desktopConstants')).toBeUndefined()

  await page.close()
  // Code 0 and no signal: the launcher ended by itself after its last page was closed.
  expect(await exited).toEqual([0, null])
})

async function openWindow(appDirectory: string, profile: string) {
  // Where xvfb-run is found, the window gets a virtual screen. At 1600x1000 it has room for the
  // 1280x800 that the test measures.
  const display = findProgram('xvfb-run') ? ['xvfb-run', '-a', '-s', '-screen 0 1600x1000x24'] : []
  const launcher = [process.execPath, '--import', 'tsx', 'scripts/desktop.ts', appDirectory]
  const hostArguments = [
    '--remote-debugging-port=0',
    // A newer Ubuntu allows Playwright's own Chromium no sandbox.
    '--no-sandbox',
    // As on macOS, where the browser does not end with its last window.
    '--keep-alive-for-test',
    ...LOOPBACK_ONLY_ARGUMENTS,
  ]
  const [program = '', ...rest] = [...display, ...launcher, ...hostArguments]
  const env = { DESKTOP_HOST: 'chromium', DESKTOP_PROFILE: profile, QYW_APP_AZURE_TOKEN: '?sig=a=' }
  // Being detached makes the child the leader of its own process group, so that the negative pid
  // below reaches the browser and all between.
  const child = spawn(program, rest, {
    env: { ...process.env, ...env },
    stdio: 'ignore',
    detached: true,
  })
  // Listens from the start, as an exit event that came earlier would be missed.
  const exited = once(child, 'exit')
  onTestFinished(async () => {
    if (child.pid && child.exitCode === null) process.kill(-child.pid)
    await exited
  })

  // Until the browser is up, the port file is missing or the connection is refused. Each such
  // error leads to another try after 200 ms, for at most 40 seconds.
  return vi.waitFor(
    async () => {
      const [port] = readFileSync(join(profile, 'DevToolsActivePort'), 'utf8').split('\n')
      const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`)
      const [context] = browser.contexts()
      const page = context?.pages()[0] ?? (await context?.waitForEvent('page'))
      if (!page) throw new Error('The window has no page')
      return { page, exited }
    },
    { timeout: 40_000, interval: 200 },
  )
}
