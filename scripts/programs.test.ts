import { delimiter } from 'node:path'
import { chromium } from 'playwright'
import { afterEach, expect, test, vi } from 'vitest'
import { findChromium } from './programs.mjs'

const disk = vi.hoisted(() => ({ programs: [''] }))
vi.mock('node:fs', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  accessSync(path: string) {
    if (!disk.programs.includes(withSlashes(path))) throw new Error(`There is no ${path}`)
  },
}))

/** The test itself may run on Windows. */
function withSlashes(path = '') {
  return path.replaceAll('\\', '/')
}

const playwrightChromium = withSlashes(chromium.executablePath())

afterEach(() => {
  vi.unstubAllEnvs()
  vi.unstubAllGlobals()
})

test.each([
  ['linux', '/usr/bin/chromium', [playwrightChromium]],
  ['linux', '/usr/bin/chromium-browser', []],
  // The snap, which Ubuntu also starts by the second name, cannot save where a test looks.
  ['linux', '/usr/bin/google-chrome', ['/snap/bin/chromium', '/usr/bin/chromium-browser']],
  ['linux', playwrightChromium, ['/snap/bin/chromium', '/usr/bin/chromium-browser']],
  ['darwin', '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome', [playwrightChromium]],
  ['win32', 'C:/Program Files (x86)/Microsoft/Edge/Application/msedge.exe', [playwrightChromium]],
])('on %s, %s is the browser to use, beside %j', (platform, browser, others) => {
  vi.stubGlobal('process', Object.create(process, { platform: { value: platform } }))
  vi.stubEnv('CHROMIUM_PATH', '')
  vi.stubEnv('PATH', ['/snap/bin', '/usr/bin'].join(delimiter))
  vi.stubEnv('PROGRAMFILES(X86)', 'C:/Program Files (x86)')
  disk.programs = [browser, ...others]
  expect(withSlashes(findChromium())).toBe(browser)
})
