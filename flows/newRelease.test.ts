import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright'
import { expect, inject, onTestFinished } from 'vitest'
import { header, requestPath, requestUrl, send } from '../simulator/http/exchange'
import { listen } from '../simulator/http/listen'
import { type Pages, servePage, startPageServer } from '../simulator/http/pages'
import { olderSite } from '../simulator/sites/smallSites'
import { aboutPage } from './pages/information'
import { logIn, loginPage } from './pages/loginPage'
import { mainLayout } from './pages/mainLayout'
import { enter } from './support/enter'
import { test } from './support/fixtures'

const DAY_MS = 24 * 3600_000

test('an open page shows a new release once it is reloaded, though its host lets browsers keep files', async ({
  prepareApp,
}) => {
  const folder = mkdtempSync(join(tmpdir(), 'web-host-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  cpSync(inject('pagesFolder'), folder, { recursive: true })
  const release: Pages = {
    folder,
    releasedAt: new Date(Date.now() - 100 * DAY_MS),
    settings: { WEBSITE_NAME: 'Old name' },
  }
  const host = await startPageServer(release)
  onTestFinished(host.stop)
  const app = await prepareApp({ site: olderSite(), context: { serviceWorkers: 'allow' } })
  const { page } = app
  const seen = async () => ({
    texts: await aboutPage(page).text.getByRole('heading').first().innerText(),
    hasAlarms: (await mainLayout(page).alarmCount.count()) === 1,
    settings: await page.title(),
    page: await page.locator('html').getAttribute('data-release'),
  })

  await enter({ ...app, url: host.url('http:') }, '/information')
  await waitForWorker(page)
  // Now the worker has brought the files, and an open page keeps some in its memory.
  await page.reload()
  expect(await seen()).toMatchObject({ hasAlarms: true, settings: 'Old name', page: null })

  const change = (file: string, from: RegExp | string, to: string) =>
    writeFileSync(join(folder, file), readFileSync(join(folder, file), 'utf8').replace(from, to))
  change('index.html', '<html', '<html data-release="new"')
  change('version-updates.json', /# Version [\d.]+/, '# Version 99')
  release.releasedAt = new Date()
  release.settings = { WEBSITE_NAME: 'New name' }
  release.flags = { AlarmManagement: false }
  await page.reload()

  expect(await seen()).toEqual({
    texts: 'Version 99',
    hasAlarms: false,
    settings: 'New name',
    page: 'new',
  })
}, 120_000)

test('a visit asks the host for the page, and only once', async ({ prepareApp, allowErrors }) => {
  let asked = 0
  const folder = inject('pagesFolder')
  const html = readFileSync(join(folder, 'index.html'))
  const host = await listen((request, response) => {
    const { pathname, searchParams } = requestUrl(request)
    if (pathname !== '/') return servePage({ folder }, pathname, response)
    asked += 1
    const isKnown = header(request, 'if-none-match') === '"1"'
    const caching = searchParams.get('caching') ?? 'max-age=600'
    const headers = { 'content-type': 'text/html', 'cache-control': caching, etag: '"1"' }
    response.writeHead(isKnown ? 304 : 200, headers).end(isKnown ? undefined : html)
  })
  onTestFinished(host.stop)
  const { page } = await prepareApp({ context: { serviceWorkers: 'allow' } })
  const url = `http://localhost:${host.port}/`
  await page.goto(url)
  await waitForWorker(page)
  const browser = await page.context().newCDPSession(page)
  await browser.send('ServiceWorker.enable')

  const seen: unknown[] = []
  const VISITS = [
    ['no-store', 'link'],
    ['private, No-Cache', 'link'],
    ['private, No-Cache', 'back'],
    ['s-maxage=0, max-age=600', 'link'],
    ['max-age=600', 'reload'],
  ] as const
  for (const [caching, visit] of VISITS) {
    const address = `${url}?caching=${caching}`
    await page.goto(address)
    if (visit !== 'reload') await page.goto(`${url}env.js`)
    // As at most visits, the browser has to start the worker first.
    await browser.send('ServiceWorker.stopAllWorkers')
    asked = 0
    if (visit === 'link') await page.goto(address)
    else await (visit === 'back' ? page.goBack() : page.reload())
    seen.push([caching, visit, asked])
  }
  expect(seen).toEqual(VISITS.map((visit) => [...visit, 1]))

  // The worker has lost its copy, but the browser has one.
  await page.evaluate(() => caches.delete('documents'))
  await page.goto(`${url}env.js`)
  await host.stop()
  allowErrors(/ERR_/)
  await page.goto(url)
  await page.getByTestId('login-form').waitFor()
  await page.goto(`${url}env.js`)
  const silence = await listen(() => {}, host.port)
  onTestFinished(silence.stop)
  await page.goto(url, { waitUntil: 'commit' })
}, 120_000)

test.for([
  ['its start page', 'sendsPageFor'],
  ['half of it', 'cutsOff'],
] as const)(
  'who comes while a release is copied gets in afterwards, though for a script the host sent %s',
  { timeout: 120_000 },
  async ([, fault], { prepareApp }) => {
    const host = await startHostWithPages()
    host[fault] = /PrivateScreens/
    const app = await prepareApp({ context: { serviceWorkers: 'allow' } })
    const { page } = app
    await page.goto(host.url)
    await page.evaluate(async () => {
      const { installing } = await navigator.serviceWorker.register('service-worker.js')
      while (installing?.state === 'installing')
        await new Promise((resolve) => installing.addEventListener('statechange', resolve))
    })

    host[fault] = undefined
    await page.reload()
    await logIn(app)
    await mainLayout(page).alarmCount.waitFor()
    await waitForWorker(page)
    await page.reload()
    await logIn(app)
    await mainLayout(page).alarmCount.waitFor()
  },
)

test('a page to sign in is kept in place of no file, and one that was is replaced', async ({
  prepareApp,
  allowErrors,
}) => {
  allowErrors(/Failed to load|Unexpected token|MIME type|Content Security Policy/)
  const host = await startHostWithPages()
  const { page } = await prepareApp({ context: { serviceWorkers: 'allow' } })
  await page.goto(host.url)
  await waitForWorker(page)
  expect(await page.evaluate("caches.match('env.js').then(Boolean)")).toBe(true)

  host.sendsPageFor = /./
  for (const type of ['text/html', 'Text/HTML; charset=utf-8', undefined, 'elsewhere']) {
    host.pageType = type
    host.redirects = type === 'elsewhere'
    await page.evaluate(async (text) => {
      const load = (element: HTMLElement) =>
        new Promise((resolve) => {
          element.onload = element.onerror = resolve
          document.head.append(element)
        })
      await load(Object.assign(document.createElement('script'), { src: 'env.js' }))
      await load(Object.assign(document.createElement('img'), { src: `missing.png?${text}` }))
      await fetch('fonts/Roboto.ttf').catch(() => {})
      await fetch('assets/de-missing.json').catch(() => {})
    }, type)
    expect(await listKeptPages(page), type).toEqual([])
  }

  // As an earlier worker has left it.
  await page.evaluate(async () => {
    for (const name of await caches.keys()) {
      const cache = await caches.open(name)
      const headers = { 'content-type': 'text/html' }
      for (const request of await cache.keys())
        if (/assets/.test(request.url))
          await cache.put(request, new Response('Sign in first', { headers }))
    }
  })
  host.sendsPageFor = undefined
  host.release = 'new'
  await page.reload()
  await page.waitForFunction(
    async () => Boolean((await navigator.serviceWorker.getRegistration())?.waiting),
    null,
    { timeout: 50_000 },
  )
  await page.reload()
  await loginPage(page).form.waitFor()
}, 120_000)

/** The first one fetches every script of the build, one after the other. */
function waitForWorker(page: Page) {
  return page.waitForFunction(() => navigator.serviceWorker.controller, null, { timeout: 50_000 })
}

/** Sends its start page for what it lacks, as many do, and lets browsers keep it like the file itself. */
async function startHostWithPages() {
  const folder = inject('pagesFolder')
  const html = readFileSync(join(folder, 'index.html'))
  const worker = readFileSync(join(folder, 'service-worker.js'))
  const settings = readFileSync(join(folder, 'env.js'))
  const state: {
    sendsPageFor?: RegExp
    /** So far, only half of the file is there. */
    cutsOff?: RegExp
    pageType?: string
    /** The page lies on another host. */
    redirects?: boolean
    release?: string
  } = { pageType: 'text/html' }
  const host = await listen((request, response) => {
    const path = requestPath(request)
    if (state.sendsPageFor?.test(path)) {
      if (state.redirects && header(request, 'host') === new URL(url).host)
        return response.writeHead(302, { location: `http://127.0.0.1:${host.port}/` }).end()
      if (state.pageType) response.setHeader('content-type', state.pageType)
      return response.writeHead(200, { 'cache-control': 'max-age=31536000' }).end(html)
    }
    if (state.cutsOff?.test(path)) {
      const file = readFileSync(join(folder, path))
      const headers = { 'content-type': 'text/javascript', 'cache-control': 'max-age=31536000' }
      return response.writeHead(200, headers).end(file.subarray(0, file.length / 2))
    }
    // A host that writes the settings itself may name the wrong type. As a script they work all the same.
    if (path === '/env.js') return send(response, 200, 'text/html', settings)
    if (path !== '/service-worker.js') return servePage({ folder }, path, response)
    send(response, 200, 'text/javascript', `${worker}// ${state.release}`)
  })
  onTestFinished(host.stop)
  const url = `http://localhost:${host.port}/`
  return Object.assign(state, { url })
}

function listKeptPages(page: Page) {
  return page.evaluate(async () => {
    const kept: string[] = []
    for (const name of await caches.keys()) {
      const cache = await caches.open(name)
      for (const { url } of await cache.keys()) {
        const response = await cache.match(url)
        const isPage = (await response?.text())?.startsWith('<!doctype')
        // What another host has sent shows neither its type nor its text.
        if (response?.type === 'opaque' || (isPage && !/(\/|\.html)$/.test(new URL(url).pathname)))
          kept.push(url)
      }
    }
    return kept
  })
}
