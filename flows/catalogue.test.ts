// No screen asks for a table yet, so these tests call the built loader from inside the built page.
import { readdirSync, readFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { chromium, type Page } from 'playwright'
import { expect, inject, onTestFinished } from 'vitest'
import { findChromium, TEST_CHROMIUM_ARGUMENTS } from '../scripts/programs.mjs'
import { test } from './support/fixtures'
import { LOOPBACK_ONLY_ARGUMENTS } from './support/problems'

const FOLDER = inject('pagesFolder')
const CATALOGUE_FILE = /^(catalogue|\d{3}[A-Z]\d{4}_\w+)-.*\.js$/
const FILES = readdirSync(join(FOLDER, 'assets')).filter((file) => CATALOGUE_FILE.test(file))
const LOADER = FILES.find((file) => file.startsWith('catalogue-'))

test('from a web host, a table costs one request at its first use', async ({ prepareApp }) => {
  const { page, url } = await prepareApp()
  await expectOneRequestAtFirstUse(page, url)
})

test('and so it does from a file address', async () => {
  const browser = await chromium.launch({
    executablePath: findChromium(),
    // As the desktop window does.
    args: [
      ...TEST_CHROMIUM_ARGUMENTS,
      ...LOOPBACK_ONLY_ARGUMENTS,
      '--allow-file-access-from-files',
    ],
  })
  onTestFinished(() => browser.close())
  const url = pathToFileURL(join(FOLDER, 'index.html')).href
  await expectOneRequestAtFirstUse(await browser.newPage(), url)
})

test('a table that failed to arrive can be asked for again', async ({ openApp, allowErrors }) => {
  const { page } = await openApp()
  allowErrors(/990Q0001_012x/)
  const cutShort = { contentType: 'text/javascript', body: 'export default JSON.parse("[{' }

  await page.route(/990Q0001_012x/, (route) => route.abort(), { times: 1 })
  await expect(load(page, './990Q0001_012x')).rejects.toThrow('Failed to fetch')
  await page.route(/990Q0001_012x/, (route) => route.fulfill(cutShort), { times: 1 })
  await expect(load(page, './990Q0001_012x')).rejects.toThrow('SyntaxError')

  expect(await load(page, './990Q0001_012x', './990Q0001_012x.json')).toEqual([30])
})

test('the service worker lists every table, and equal ones keep files of their own', async ({
  openApp,
}) => {
  const { page } = await openApp()
  const keys = await page.evaluate<string[]>(`${importLoader()}.then((load) => load.keys())`)
  const worker = readFileSync(join(FOLDER, 'service-worker.js'), 'utf8')

  expect(FILES).toHaveLength(keys.length / 2 + 1)
  expect(FILES.filter((file) => !worker.includes(`assets/${file}`))).toEqual([])
})

async function expectOneRequestAtFirstUse(page: Page, url: string) {
  const requested: string[] = []
  page.on('request', (request) => {
    const [, name] = basename(request.url()).match(CATALOGUE_FILE) ?? []
    if (name) requested.push(name)
  })
  await page.goto(url)
  await page.waitForURL(/#\/login/)
  await page.waitForLoadState('networkidle')
  expect(requested).toEqual([])

  expect(await load(page, './990Q0001_012x', './990Q0001_012x.json')).toEqual([30])
  expect(await load(page, './990Q0001_012x')).toEqual([30])
  await expect(load(page, './990Q0001_013x')).rejects.toThrow('Cannot find module')
  expect(requested).toEqual(['catalogue', '990Q0001_012x'])
}

/** Asks for the keys at once, and gives the row count of each distinct array that came back. */
function load(page: Page, ...keys: string[]) {
  return page.evaluate(`${importLoader()}
    .then((load) => Promise.all(${JSON.stringify(keys)}.map((key) => load(key))))
    .then((tables) => [...new Set(tables)].map((table) => table.length))`)
}

/** As text, since the test runner would rewrite an `import()` in a function. */
function importLoader() {
  return `import('./assets/${LOADER}').then((loader) => loader.loadDeviceParameterTable)`
}
